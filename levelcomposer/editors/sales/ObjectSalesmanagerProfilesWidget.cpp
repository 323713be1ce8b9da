/*
 * Edits a campaign with two lists: the declared events on one side, the chosen ones on the other.
 * The block keeps the campaign as ids joined by commas, and refreshCampaign() turns them into
 * clones of the declared items. Each button changes only the list of the campaign, after which
 * storeCampaign() writes all its ids back to the block at m_address. The declared events must
 * therefore be listed before a campaign is read.
 */
#include "levelcomposer/editors/sales/ObjectSalesmanagerProfilesWidget.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QListWidget>

namespace tessarine::level {
namespace {

const QString kDeclarationKind = QStringLiteral("event_declaration");
const QString kEventIdKey = QStringLiteral("ev_id");
const QString kCampaignKey = QStringLiteral("ev_evs");
// Holds the id of an event on the items of both lists. clone() copies it along, which is how
// storeCampaign() finds it again.
constexpr int kIdRole = Qt::UserRole + 1;

} // namespace

ObjectSalesmanagerProfilesWidget::ObjectSalesmanagerProfilesWidget(const Binding& binding)
    : EditorPage(binding), m_events(named<QListWidget>("screensList")),
      m_campaign(named<QListWidget>("preloadTreeWidget")), m_buttons(createButtons()) {
    setObjectName("ObjectSalesmanagerProfilesDialog");
    m_events->setSelectionMode(QAbstractItemView::ExtendedSelection);
    setLayout(row({group("groupBox_3", tr("Events"),
                         row({group("groupBox_2", tr("All Events"), column({m_events})), m_buttons,
                              group("groupBox_4", tr("Events in campaign"), column({m_campaign}))}))}));
    layout()->setContentsMargins({});
    fillAllEvents();
}

QWidget* ObjectSalesmanagerProfilesWidget::createButtons() {
    const auto addSelected = [this] { addEvents(m_events->selectionModel()->selectedRows()); };
    const auto addAll = [this, addSelected] {
        m_events->selectAll();
        addSelected();
    };
    const std::tuple<const char*, const char*, std::function<void()>> edits[] = {
        {"moveUp", "^", [this] { moveSelectedEvent(-1); }},
        {"moveDown", "v", [this] { moveSelectedEvent(1); }},
        {"moveRight", ">", addSelected},
        {"moveLeft", "<", [this] { qDeleteAll(m_campaign->selectedItems()); }},
        {"moveAllRight", ">>", addAll},
        {"moveAllLeft", "<<", [this] { m_campaign->clear(); }},
    };
    QWidget* buttons = columnWidget({});
    buttons->layout()->setContentsMargins({});
    buttons->layout()->setAlignment(Qt::AlignVCenter);
    for (const auto& [name, text, edit] : edits) {
        // The edit is copied into the handler because the array ends with this method. Storing
        // comes second, as it reads the list that the edit has changed.
        QToolButton* button = actionButton(name, {}, text, [this, edit = edit] {
            edit();
            storeCampaign();
        });
        button->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
        buttons->layout()->addWidget(button);
    }
    return buttons;
}

void ObjectSalesmanagerProfilesWidget::setCampaign(const SpecialAddress& address) {
    const SpecialBlock* block = specialData() ? specialData()->block(address) : nullptr;
    const qint64 key = block ? block->key.number() : 0;
    // The address is taken even if the key is the same, as the block may now stand elsewhere. The
    // list is read again only for another key; 0 stands for no block.
    m_address = address;
    if (std::exchange(m_blockKey, key) != key)
        refreshCampaign();
}

void ObjectSalesmanagerProfilesWidget::fillAllEvents() {
    m_events->clear();
    if (!specialData())
        return;
    for (const SpecialBlock* event : specialData()->children({}, kDeclarationKind))
        (new QListWidgetItem(event->pairs.value(kEditorNameKey), m_events))
            ->setData(kIdRole, event->pairs.value(kEventIdKey));
    refreshCampaign();
}

void ObjectSalesmanagerProfilesWidget::refreshCampaign() {
    m_campaign->clear();
    const SpecialBlock* block = specialData() ? specialData()->block(m_address) : nullptr;
    m_buttons->setEnabled(isEditable() && block && block->pairs.containsProperty(kCampaignKey));
    const QString ids = block ? block->pairs.value(kCampaignKey) : QString();
    // Splitting an empty string would give one empty id to look up, not none.
    if (ids.isEmpty())
        return;

    QHash<QString, const QListWidgetItem*> declared;
    // Going from the last row to the first lets the first of several events with the same id win,
    // since insert() replaces: with one id in rows 0 and 2, row 0 is entered last and stays.
    for (int row = m_events->count() - 1; row >= 0; --row)
        declared.insert(m_events->item(row)->data(kIdRole).toString(), m_events->item(row));
    QStringList missing;
    for (const QString& id : ids.split(',')) {
        if (const QListWidgetItem* event = declared.value(id))
            m_campaign->addItem(event->clone());
        else
            missing << id;
    }
    // The warnings come after the list is filled. With "3,9,5" and no event 9, the list shows 3
    // and 5, and the next edit stores "3,5".
    for (const QString& id : missing)
        showError(prompts(), message(Message::EventNotFound).arg(id));
}

void ObjectSalesmanagerProfilesWidget::storeCampaign() {
    QStringList ids;
    for (int row = 0; row < m_campaign->count(); ++row)
        ids << m_campaign->item(row)->data(kIdRole).toString();
    if (isEditable())
        specialData()->setValue(m_address, kCampaignKey, ids.join(','));
}

// Nothing looks for events that are already there, so a campaign can hold the same one more than
// once.
void ObjectSalesmanagerProfilesWidget::addEvents(const QModelIndexList& rows) {
    for (const QModelIndex& index : rows)
        m_campaign->addItem(m_events->item(index.row())->clone());
}

void ObjectSalesmanagerProfilesWidget::moveSelectedEvent(int step) {
    // With nothing selected, row() gets null and gives -1. item() is null beyond either end, which
    // stops the first event from moving up and the last from moving down.
    const int from = m_campaign->row(m_campaign->selectedItems().value(0));
    if (from < 0 || !m_campaign->item(from + step))
        return;
    // The item is taken out before it is inserted, so the target row counts in the shortened list:
    // from row 2 with step 1, the old row 3 slides to 2 and the item lands at 3.
    m_campaign->insertItem(from + step, m_campaign->takeItem(from));
    // Makes the moved event current again, so that the button can be pressed repeatedly for the
    // same one.
    m_campaign->setCurrentRow(from + step);
}

} // namespace tessarine::level
