/*
 * Builds one line of a property browser and answers questions about its value. The constructor
 * copies a definition and sets up the name column; the value and the `write` callback start out
 * empty and have to be filled in afterwards. Lookups of neighbours go through the tree, so they
 * work only once the row has been added to one.
 */
#include "levelcomposer/properties/browser/PropertyRow.h"

#include "common/environment/Translation.h"
#include "common/ui/PlainTexts.h"

namespace tessarine::level {

PropertyRow::PropertyRow(const PropertyDef& definition, RowKind rowKind) : def(definition), kind(rowKind) {
    def.children = {};
    setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsEditable | Qt::ItemIsDropEnabled);
    const QString caption = def.name.isEmpty() ? def.id : localised(def.name);
    const QString hint = localised(def.hint);
    setText(kNameColumn, caption);
    // Both parts are escaped because the tip is rich text: a caption such as "a<b" would otherwise
    // be read as markup.
    setToolTip(kNameColumn, hint.isEmpty()
                                ? plainToolTip(caption)
                                : QString("<b>%1</b><br>%2").arg(caption.toHtmlEscaped(), hint.toHtmlEscaped()));
    setStatusTip(kNameColumn, hint);
}

const PropertyRow* PropertyRow::sibling(const QString& id) const {
    // A top-level row has no parent item, so its neighbours are found under the tree's invisible
    // root.
    const QTreeWidgetItem* above = parent() ? parent() : treeWidget()->invisibleRootItem();
    for (int i = 0; i < above->childCount(); ++i) {
        if (const auto* row = static_cast<const PropertyRow*>(above->child(i)); row->def.id == id)
            return row;
    }
    return nullptr;
}

QString PropertyRow::siblingValue(const QString& id) const {
    const PropertyRow* row = sibling(id);
    return row ? row->value : QString();
}

QString PropertyRow::withEntry(const QString& id) const {
    // With the value "3,5", adding "5" gives "3,5" unchanged, but "3,5,5" for a list of duplicate
    // texts.
    if (def.code != PropertyTypeCode::StrDuplicateIds && entries().contains(id))
        return value;
    return (entries() << id).join(',');
}

bool PropertyRow::opensEditor() const {
    return write && kind != RowKind::Label && kind != RowKind::CheckBox && kind != RowKind::Button &&
           kind != RowKind::ListEntry;
}

void PropertyRow::makeHeading() {
    QFont bold = font(kNameColumn);
    bold.setBold(true);
    setFont(kNameColumn, bold);
    // Translucent, so that it suits light and dark style sheets alike.
    const QColor shade(128, 144, 160, 48);
    setBackground(kNameColumn, shade);
    setBackground(kValueColumn, shade);
}

} // namespace tessarine::level
