/*
 * Shows a list of ticks for one of two jobs: choosing which parameters an added block holds, or
 * which blocks to delete. Either preparation takes a copy of the owner's added list and fills rows
 * that run parallel to m_parameters or m_blockStarts. Accepting compares the copy with the owner's
 * list first, because the stored indexes are valid only while both are equal, and then writes the
 * block content or deletes the ticked blocks.
 */
#include "levelcomposer/properties/dialogs/EnablePropertiesDialog.h"

#include "common/ui/PlainTexts.h"
#include "project/model/ModelEdit.h"

#include <QBoxLayout>
#include <QDialogButtonBox>
#include <QLabel>
#include <QListWidget>

namespace tessarine::level {

namespace {

constexpr QSize kFirstSize(380, 420);

/// The pairs between the markers of a block.
PropertyList contentOf(const PropertyList& added, int start) {
    // The block comes with its opening pair and, if it is closed, its end marker. So open, a=1,
    // b=2, end gives a=1, b=2, while an unclosed block loses just its first pair.
    PropertyList content = added.getPropertyBlock(start);
    if (added.findBlockEnd(start) > start)
        content.removeLast();
    if (!content.isEmpty())
        content.removeFirst();
    return content;
}

} // namespace

EnablePropertiesDialog::EnablePropertiesDialog(QWidget* parent)
    : QDialog(parent), m_explanation(new QLabel), m_list(new QListWidget) {
    resize(kFirstSize);
    m_explanation->setWordWrap(true);
    m_explanation->setTextFormat(Qt::PlainText);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_explanation);
    layout->addWidget(m_list);
    layout->addWidget(buttons);
    connect(buttons, &QDialogButtonBox::accepted, this, &EnablePropertiesDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
}

void EnablePropertiesDialog::prepare(PropertyOwner& owner, const QString& title, const QString& explanation) {
    setWindowTitle(title);
    m_explanation->setText(explanation);
    m_owner = &owner;
    m_addedProperties = owner.addedProperties();
    // Resetting the data of both jobs matters, since accept runs through both parts: -1 and the
    // empty list switch off the one that is not prepared.
    m_block = -1;
    m_parameters.clear();
    m_nestedBlocks.clear();
    m_blockStarts.clear();
    m_list->clear();
}

void EnablePropertiesDialog::prepareForEnabling(PropertyOwner& owner, int propertyIndex) {
    const PropertyDef* known = owner.definitions().find(owner.addedProperties()[propertyIndex].id);
    const PropertyDef& def = known ? *known : undefinedDef();
    prepare(owner, tr("Parameters of \"%1\"").arg(def.name), def.hint);
    m_block = propertyIndex;

    const PropertyList present = contentOf(m_addedProperties, propertyIndex);
    // Defined parameters come first, then whatever else the block holds. With a and b defined and
    // b=5, x=1 present, the rows are a unticked, b ticked with 5, and x ticked.
    addParameters(def.children, present);
    for (int index = 0; index < present.size(); ++index) {
        const Property& pair = present[index];
        if (const PropertyList nested = present.getPropertyBlock(index); !nested.isEmpty()) {
            m_nestedBlocks += nested;
            // Skips the nested block; the loop itself adds the last step. One of 4 pairs at index
            // 2 sets the index to 5, and the loop goes on at 6.
            index += nested.size() - 1;
        } else if (!m_parameters.containsProperty(pair.id)) {
            m_parameters << pair;
            addEntry(pair.id, {}, true);
        }
    }
}

void EnablePropertiesDialog::addParameters(const PropertyDefList& definitions, const PropertyList& present) {
    for (const PropertyDef& def : definitions) {
        if (def.code == PropertyTypeCode::Group) {
            // Groups are flattened: their parameters get rows, the group itself none.
            addParameters(def.children, present);
        } else if (def.code != PropertyTypeCode::Add) {
            const bool enabled = present.containsProperty(def.id);
            // A parameter that is present keeps its value; any other gets its default, to be
            // written if the user ticks it. Each pair needs its own row, added in the same order,
            // because accept matches them by position.
            m_parameters << Property{def.id, enabled ? present.value(def.id) : def.value};
            addEntry(def.name == def.id ? def.id : QString("%1 (%2)").arg(def.name, def.id), def.hint, enabled);
        }
    }
}

// The starts must be in ascending order, as accept deletes from the last one backwards.
void EnablePropertiesDialog::prepareForDeleting(PropertyOwner& owner, const QList<int>& blockStarts) {
    prepare(owner, tr("Delete properties"), tr("Tick what is to be deleted."));
    m_blockStarts = blockStarts;
    for (const int start : blockStarts) {
        const QString kind = m_addedProperties[start].id;
        const PropertyDef* def = owner.definitions().find(kind);
        QStringList words = {def ? def->name : kind};
        for (const Property& pair : contentOf(m_addedProperties, start))
            words << pair.id + '=' + pair.value;
        addEntry(words.join("  "), {}, false);
    }
}

void EnablePropertiesDialog::addEntry(const QString& text, const QString& hint, bool checked) {
    auto* item = new QListWidgetItem(text, m_list);
    item->setToolTip(wrappedToolTip(hint));
    item->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
}

bool EnablePropertiesDialog::isChecked(int row) const {
    return m_list->item(row)->checkState() == Qt::Checked;
}

void EnablePropertiesDialog::accept() {
    // The owner is gone or its list has changed since the preparation, so the indexes may point at
    // other pairs. Nothing is written then.
    if (!m_owner || m_owner->addedProperties() != m_addedProperties) {
        reject();
        return;
    }
    PropertyList enabled;
    for (int row = 0; row < m_parameters.size(); ++row) {
        if (isChecked(row))
            enabled << m_parameters[row];
    }
    // Nested blocks have no row to untick, so they are put back behind the parameters. Content
    // that equals the present one causes no edit.
    enabled += m_nestedBlocks;
    if (m_block >= 0 && enabled != contentOf(m_addedProperties, m_block))
        m_owner->setBlockContent(m_block, enabled);

    ModelEdit::asOneStep(m_owner->context(), [this] {
        // From the last, so that the earlier blocks stay where they are.
        for (int row = m_blockStarts.size() - 1; row >= 0; --row) {
            if (isChecked(row))
                m_owner->deleteAddedProperty(m_blockStarts[row]);
        }
    });
    QDialog::accept();
}

} // namespace tessarine::level
