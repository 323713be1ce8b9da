/*
 * Turns property definitions into rows, shows their values as text, icon and colour, and takes
 * changes by menu, key, dialog and drop. updatePropertyBrowser() rebuilds the rows through
 * fillProperties(), and createProperty() enters each row in m_readers with the function that reads
 * its value. refreshValues() reads the model again through these, whereas showValue() merely draws
 * what the row already holds. Changes made here end in commitValue(). A commit, a dialog or a call
 * to the host may rebuild the rows, so a row must not be used afterwards; it is looked up again
 * and compared by property id.
 */
#include "levelcomposer/properties/browser/BasePropertyBrowser.h"

#include "common/environment/Translation.h"
#include "common/ui/Icons.h"
#include "common/ui/PlainTexts.h"
#include "levelcomposer/properties/Drops.h"
#include "levelcomposer/properties/browser/ColorText.h"
#include "levelcomposer/properties/dialogs/ChooseObjectDialog.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"

#include <QColorDialog>
#include <QContextMenuEvent>
#include <QMenu>

namespace tessarine::level {

namespace {

constexpr int kValue = PropertyRow::kValueColumn;
const QColor kMissingColor(0xe5, 0x39, 0x35);
/// What the catalogue relates an object to that may lie on any screen.
const QString kAnyScreen = "*";

ReferenceKind referenceKindOf(const PropertyRow& row) {
    return referenceTypeOf(row.def.code).kind;
}

// A writer is given only to rows of an editable panel, so testing it also tells whether the row
// may be changed.
bool takesObjectId(const PropertyRow* row) {
    return row && row->write && row->def.code == PropertyTypeCode::ObjId;
}

// Covers single references chosen from a list, apart from objects, screens and fonts. Entries of a
// list are not cleared but removed, which deletePropertyValue() handles before it asks this.
bool isClearable(const PropertyRow& row) {
    const ReferenceKind kind = referenceKindOf(row);
    return row.write && row.kind == RowKind::Choice && kind != ReferenceKind::None && kind != ReferenceKind::Object &&
           kind != ReferenceKind::Screen && kind != ReferenceKind::Font;
}

/// For an object on any screen, or on that which another property of its block names: the values as seen from there.
std::optional<PropertyValues> relatedValues(const PropertyRow& row, const PanelContext& context,
                                            PropertyOwner* subject) {
    // Without a value, the caller falls back on m_values, which sees from the panel's own subject.
    // If rel is "*", the values reach all screens. If rel names a sibling property whose value is
    // "12", they are seen from screen 12, and if there is no such screen, the fallback applies.
    const Layout* layout = context.document.currentLayout();
    if (!row.def.leadsToAnyScreen() || !layout)
        return std::nullopt;
    PropertyValues values(context);
    values.setSubject(subject);
    if (row.def.rel == kAnyScreen)
        values.reachAllScreens();
    else if (Screen* screen = layout->getScreenById(row.siblingValue(row.def.rel).toInt()))
        values.setContextObject(screen);
    else
        return std::nullopt;
    return values;
}

} // namespace

// Builds no rows, because fillProperties() and subject() are supplied by a derived class that is
// not constructed yet. They come with the first updatePropertyBrowser().
BasePropertyBrowser::BasePropertyBrowser(const PanelContext& context, QWidget* parent)
    : CommonPropertyBrowser(parent), m_context(context), m_values(context) {
    setAcceptDrops(true);
    // In a scroll area the drag events arrive at the viewport, so it has to accept them as well.
    viewport()->setAcceptDrops(true);
    // For a list entry, deletePropertyValue() does not look for a writer, so this check is what
    // stops a deletion in a read-only panel.
    connect(this, &CommonPropertyBrowser::deleteItemValue, this, [this](PropertyRow* row) {
        if (m_editable)
            deletePropertyValue(*row);
    });
    // The ids in the rows stay the same, but the names and pictures they lead to may differ.
    // Drawing the rows again is enough; nothing is read from the model.
    connect(&context.resources, &LoadedResources::changed, this, [this] {
        for (const auto& [row, read] : m_readers)
            showValue(*row);
    });
    for (const auto signal : {&ModelContext::nameChanged, &ModelContext::statesChanged}) {
        connect(&context.document.context(), signal, this, [this] {
            // Those that name a state of a script: it may be there now, or no longer.
            for (const auto& [row, read] : m_readers) {
                if (row->kind == RowKind::Suggestions || row->kind == RowKind::Text)
                    showValue(*row);
            }
        });
    }
}

void BasePropertyBrowser::setEditable(bool editable) {
    // Writers are handed out when a row is made, so a change of mode takes effect only by building
    // the rows again.
    if (std::exchange(m_editable, editable) != editable)
        updatePropertyBrowser();
}

void BasePropertyBrowser::updatePropertyBrowser() {
    // The readers point to rows that the rebuild deletes, so they go first. The subject is set
    // before the rows are filled, since createProperty() already looks up names through m_values.
    m_readers.clear();
    m_values.setSubject(subject());
    rebuildRows([this] { fillProperties(); });
}

const PropertyDef* BasePropertyBrowser::currentPropertyDef() const {
    return currentRow() ? &currentRow()->def : nullptr;
}

QString BasePropertyBrowser::currentPropertyValue() const {
    return currentRow() ? currentRow()->value : QString();
}

QList<PropertyChoice> BasePropertyBrowser::choicesFor(const PropertyRow& row) const {
    const std::optional<PropertyValues> related = relatedValues(row, m_context, subject());
    return (related ? *related : m_values).choices(row);
}

PropertyRow* BasePropertyBrowser::createProperty(const PropertyDef& def, Reader read, PropertyRow::Writer write,
                                                 PropertyRow* parent) {
    // A code without a row kind is reported to the user and gives null, so callers must be ready
    // for no row.
    const std::optional<RowKind> kind = rowKindOf(def.code);
    if (!kind) {
        showError(m_context.prompts(), message(Message::PropertyTypeNotFound) + def.name);
        return nullptr;
    }
    PropertyRow* row = addRow(def, *kind, parent);
    // In a read-only panel the writer stays empty. takesObjectId(), isClearable() and takesDrop()
    // take that as a sign that the row must not be changed.
    if (m_editable)
        row->write = std::move(write);
    if (*kind == RowKind::Color) {
        row->press = [this] { chooseColor(); };
        row->pressIcon = "palette";
    }
    // The value comes after the writer, because showEntries() offers "Add..." only on a list that
    // has one. The reader is called here before the next line moves it away.
    setRowValue(*row, read());
    m_readers.emplace_back(row, std::move(read));
    return row;
}

PropertyRow* BasePropertyBrowser::createGroupProperty(const PropertyDef& def, PropertyRow* parent) {
    PropertyRow* row = addRow(def, RowKind::Label, parent);
    row->makeHeading();
    row->setFirstColumnSpanned(true);
    return row;
}

PropertyRow* BasePropertyBrowser::createButtonProperty(const PropertyDef& def, const QString& caption,
                                                       const QIcon& picture, std::function<void()> press,
                                                       PropertyRow* parent) {
    // No reader is entered for a button, so refreshValues() passes it by and its caption changes
    // only with a rebuild. The tooltip is rich text, hence the escaping: a caption such as "A<B"
    // would otherwise be read as markup.
    PropertyRow* row = addRow(def, RowKind::Button, parent);
    row->setText(kValue, caption);
    // A narrow panel may not show the whole caption.
    row->setToolTip(kValue,
                    QString("<b>%1</b><br>%2").arg(caption.toHtmlEscaped(), localised(def.hint).toHtmlEscaped()));
    row->setIcon(kValue, picture);
    row->press = std::move(press);
    return row;
}

PropertyRow* BasePropertyBrowser::createAddButtonProperty(const PropertyDef& def, std::function<void()> add,
                                                          PropertyRow* parent) {
    // In a read-only panel the button remains as the heading of its blocks, but without an action.
    return createButtonProperty(def, def.label.isEmpty() ? def.name : def.label, icon("add"),
                                m_editable ? std::move(add) : nullptr, parent);
}

void BasePropertyBrowser::refreshValues() {
    for (const auto& [row, read] : m_readers) {
        // Such a row may look different though its own value is the same. If it holds object 5 and
        // rel names the row of a screen, choosing another screen there leaves the "5" as it is,
        // yet it must now be looked up from the new screen.
        const bool dependsOnOthers = !row->def.rel.isEmpty() || row->def.code == PropertyTypeCode::StateName;
        if (const QString value = read(); value != row->value || dependsOnOthers)
            setRowValue(*row, value);
    }
}

void BasePropertyBrowser::showValue(PropertyRow& row) {
    if (row.kind == RowKind::CheckBox) {
        // Only the exact text of cTrue counts as checked. Anything else, an empty value included,
        // shows an unchecked box.
        row.setCheckState(kValue, row.value == row.def.cTrue ? Qt::Checked : Qt::Unchecked);
    } else if (row.kind == RowKind::List) {
        showEntries(row);
    } else {
        const std::optional<PropertyValues> related = relatedValues(row, m_context, subject());
        const PropertyValues& values = related ? *related : m_values;
        const PropertyValues::Shown shown = values.show(row.def, row.value);
        row.setText(kValue, shown.text);
        row.setToolTip(kValue, plainToolTip(shown.text));
        row.setIcon(kValue, shown.icon);
        // An empty QVariant gives the row its default colour back. Without it, a row that was once
        // marked as missing would stay red after its value was put right.
        row.setData(kValue, Qt::ForegroundRole,
                    shown.missing || values.namesLostState(row) ? QVariant(kMissingColor) : QVariant());
    }
}

void BasePropertyBrowser::showEntries(PropertyRow& list) {
    // Entries are not in m_readers, so they can be deleted and made anew even while a loop over
    // m_readers is showing this list.
    qDeleteAll(list.takeChildren());
    for (const QString& id : list.entries()) {
        PropertyRow* entry = addRow(list.def, RowKind::ListEntry, &list);
        // The entry is already a child when it is counted, so the numbers begin at 1: the value
        // "7,9" gives the entries 1 and 2.
        entry->setText(PropertyRow::kNameColumn, QString::number(list.childCount()));
        setRowValue(*entry, id);
    }
    list.setText(kValue, list.write ? tr("Add...") : QString());
    list.setIcon(kValue, list.write ? icon("add") : QIcon());
    list.setExpanded(true);
}

void BasePropertyBrowser::deletePropertyValue(PropertyRow& row) {
    if (row.kind == RowKind::ListEntry) {
        PropertyRow& list = *row.parentRow();
        QStringList entries = list.entries();
        // Removes by position and not by id, so of equal ids only the chosen one goes: taking the
        // third entry from "7,9,7" leaves "7,9".
        entries.removeAt(list.indexOfChild(&row));
        // The commit makes the entries anew and deletes this row, so the list becomes current
        // first. The row must not be touched after the commit.
        setCurrentItem(&list, kValue);
        commitValue(list, entries.join(','));
    } else if (isClearable(row)) {
        commitValue(row, {});
    }
}

bool BasePropertyBrowser::confirmDeletion() const {
    return m_context.prompts().confirm(message(Message::Deletion), message(Message::ConfirmDeleteProperty));
}

void BasePropertyBrowser::execBelowCurrentRow(QMenu& menu) {
    menu.setToolTipsVisible(true);
    // The current cell may be in the name column, so the menu is placed by the value cell of the
    // same row.
    menu.exec(viewport()->mapToGlobal(visualRect(currentIndex().siblingAtColumn(kValue)).bottomLeft()));
}

void BasePropertyBrowser::commitToCurrentRow(const QString& propertyId, const QString& value) {
    // While a dialog was open, the rows may have been rebuilt or another one become current. If
    // the property is no longer the current one, the value is dropped rather than written to the
    // wrong row.
    if (currentRow() && currentRow()->def.id == propertyId)
        commitValue(*currentRow(), value);
}

void BasePropertyBrowser::commitToEveryRow(PropertyTypeCode code, const QString& value) {
    // The writes are grouped, so a single undo takes them all back.
    ModelEdit::asOneStep(m_context.document.context(), [&] {
        // By index, because a write may rebuild the rows.
        for (int index = 0; index < rows().size(); ++index) {
            if (PropertyRow* row = rows()[index]; row->def.code == code)
                commitValue(*row, value);
        }
    });
}

void BasePropertyBrowser::chooseColor() {
    // A copy, because the row may be gone by the time the dialog returns.
    const PropertyDef def = currentRow()->def;
    const bool withAlpha = def.code == PropertyTypeCode::ColorA;
    // A text that gives no valid colour, such as that of a property not set yet, lets the dialog
    // start at white.
    const QColor before = colorFromText(currentRow()->value, withAlpha);
    const QColor chosen =
        QColorDialog::getColor(before.isValid() ? before : QColor(Qt::white), this, def.name,
                               withAlpha ? QColorDialog::ShowAlphaChannel : QColorDialog::ColorDialogOptions());
    // A cancelled dialog gives an invalid colour, and the property keeps its value.
    if (chosen.isValid())
        commitToCurrentRow(def.id, colorToText(chosen, withAlpha));
}

void BasePropertyBrowser::chooseObject() {
    if (!takesObjectId(currentRow()))
        return;
    // Kept by value for the commit after the dialog, when the row itself may no longer exist.
    const QString propertyId = currentRow()->def.id;
    ChooseObjectDialog dialog(this);
    const std::optional<PropertyValues> related = relatedValues(*currentRow(), m_context, subject());
    dialog.load((related ? *related : m_values).screens(),
                currentRow()->value.isEmpty() ? kNoId : currentRow()->value.toInt());
    // Accepting the dialog without a chosen object changes nothing.
    if (dialog.exec() == QDialog::Accepted && !dialog.chosenName().isEmpty())
        commitToCurrentRow(propertyId, QString::number(dialog.chosenId()));
}

void BasePropertyBrowser::keyPressEvent(QKeyEvent* event) {
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    // Qt sets KeypadModifier for the Enter key of the number pad, so it does not count here. Plain
    // Enter on either part of the keyboard goes on to the base class, while Ctrl+Enter opens the
    // dialog.
    if (enter && (event->modifiers() & ~Qt::KeypadModifier) && takesObjectId(currentRow())) {
        // Text still being typed is stored first, so the dialog starts from it. This may rebuild
        // the rows, which is why chooseObject() tests the current row again.
        commitPendingEdit();
        chooseObject();
    } else {
        CommonPropertyBrowser::keyPressEvent(event);
    }
}

void BasePropertyBrowser::fillContextMenu(QMenu& menu) {
    const PropertyRow* row = currentRow();
    if (!row)
        return;
    if (takesObjectId(row))
        menu.addAction(icon("find"), tr("Choose object...\tCtrl+Return"), this, &BasePropertyBrowser::chooseObject);

    // An empty value is no number and offers no jump. A list is left out below by its kind,
    // because one with the single id "7" would pass as a number; its entries offer the jump
    // themselves.
    bool isNumber = false;
    const int id = row->value.toInt(&isNumber);
    // What opens beside a modal editor takes no click.
    if (isNumber && id >= 0 && row->kind != RowKind::List && referenceKindOf(*row) == ReferenceKind::Object &&
        !window()->isModal())
        menu.addAction(icon("go-to"), tr("Go to object"), this, [this, id] { m_context.host.navigateToObject(id); });

    // A mixed row shows nothing because its items differ, so it can be cleared although its value
    // is empty.
    const bool isEntry = row->kind == RowKind::ListEntry && m_editable;
    if (isEntry || (isClearable(*row) && (!row->value.isEmpty() || row->isMixed()))) {
        menu.addAction(icon("remove"), isEntry ? tr("Remove from the list\tDel") : tr("Clear\tDel"), this, [this] {
            if (currentRow())
                BasePropertyBrowser::deletePropertyValue(*currentRow());
        });
    }
}

void BasePropertyBrowser::contextMenuEvent(QContextMenuEvent* event) {
    QMenu menu;
    fillContextMenu(menu);
    if (!menu.isEmpty())
        menu.exec(event->globalPos());
}

PropertyRow* BasePropertyBrowser::dropTargetAt(QPoint position) const {
    // Null where no row lies under the position. An entry stands for its list, so that dropping on
    // it adds to the list.
    PropertyRow* row = rowAt(indexAt(position));
    return row && row->kind == RowKind::ListEntry ? row->parentRow() : row;
}

bool BasePropertyBrowser::takesDrop(const PropertyRow* row, const QMimeData* data) const {
    // Without a row there is no writer to test, so the mode of the panel is tested too. Headings
    // have no writer and take nothing.
    if (!m_editable || (row && !row->write))
        return false;
    if (!carriesObjects(data))
        return row && draggedKinds(data).contains(referenceKindOf(*row));
    // Objects may also be dropped on the empty space below the rows, provided that some row can
    // take an object id. dropEvent() then offers to change all of these.
    return row ? referenceKindOf(*row) == ReferenceKind::Object : std::ranges::any_of(rows(), takesObjectId);
}

void BasePropertyBrowser::dragEnterEvent(QDragEnterEvent* event) {
    // The row is not tested yet. If the entry were refused over an unsuitable row, no move events
    // would follow and the rows further on could not be reached.
    if (m_editable && !dragMarker(event->mimeData()).isEmpty())
        acceptAsCopy(*event);
}

void BasePropertyBrowser::dragMoveEvent(QDragMoveEvent* event) {
    PropertyRow* row = dropTargetAt(event->pos());
    if (takesDrop(row, event->mimeData())) {
        // Marks the row that would take the drop. Over empty space the row is null, so none stays
        // marked.
        setCurrentItem(row, kValue);
        acceptAsCopy(*event);
    } else {
        event->ignore();
    }
}

void BasePropertyBrowser::dropEvent(QDropEvent* event) {
    const PropertyRow* target = dropTargetAt(event->pos());
    if (!takesDrop(target, event->mimeData())) {
        event->ignore();
        return;
    }
    acceptAsCopy(*event);
    if (!target) {
        // One value goes to all rows, so of several dropped objects the first is used.
        if (const QList<int> ids = takeDroppedObjects(m_context, event->mimeData()); !ids.isEmpty())
            dropOnAllObjectIds(ids.first());
        return;
    }

    // A warning, or reading the bases again, may rebuild the rows, so the target is looked up anew afterwards.
    const QString propertyId = target->def.id;
    // Copied together with the property id while the target is still valid; the calls below may
    // delete it.
    const bool isList = target->kind == RowKind::List;
    const ReferenceKind kind = referenceKindOf(*target);
    QList<int> ids = takeDroppedObjects(m_context, event->mimeData());
    for (const DroppedItem& item : takeDroppedItems(m_context, event->mimeData(), {kind})) {
        ids << item.id;
        if (item.isAnimation)
            m_context.host.sendUpdateAlwaysOneFlag(QString::number(item.id));
        // A row with a single value takes one item, so the others are not even announced as
        // animations. A list takes them all.
        if (!isList)
            break;
    }
    // If a different property lies under the position by now, the drop is given up rather than
    // written to it.
    if (PropertyRow* row = dropTargetAt(event->pos()); row && row->def.id == propertyId && !ids.isEmpty())
        dropIds(*row, ids);
}

// Needs at least one id, because a row that is no list takes the first.
void BasePropertyBrowser::dropIds(PropertyRow& row, const QList<int>& ids) {
    if (row.kind != RowKind::List) {
        commitValue(row, QString::number(ids.first()));
        return;
    }
    // A row outside the panel, used to gather the ids with withEntry(). If the list holds 7 and
    // objects 8 and 9 are dropped, the result is committed once, whereas a commit after each id
    // could delete the row between them.
    PropertyRow grown(row.def, row.kind);
    grown.value = row.value;
    for (const int id : ids)
        grown.value = grown.withEntry(QString::number(id));
    commitValue(row, grown.value);
}

void BasePropertyBrowser::dropOnAllObjectIds(int objectId) {
    const QString question = tr("All object ids would be changed.") + '\n' + tr("Do you want to continue?");
    if (m_context.prompts().ask({Severity::Question, message(Message::Warning), question, Answer::Ok | Answer::Cancel,
                                 Answer::Cancel}) != Answer::Ok)
        return;
    // Reaches the rows whose code is ObjId; lists and other references keep their values.
    commitToEveryRow(PropertyTypeCode::ObjId, QString::number(objectId));
}

} // namespace tessarine::level
