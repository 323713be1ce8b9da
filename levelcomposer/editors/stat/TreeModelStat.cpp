/*
 * Adapts the grouped events and their params to Qt's item model without keeping a node for each
 * item: an index carries its kind and its parent's number, and itemAt and indexOf convert between
 * the two forms. Changes of the data arrive through follow, which answers a new value with
 * dataChanged and a new structure with a model reset. Changes that start in the model go through
 * reshape or rename, which set m_reshaping so that follow does not answer them as well.
 */
#include "levelcomposer/editors/stat/TreeModelStat.h"

#include "common/ui/Icons.h"
#include "project/model/Messages.h"

#include <QMimeData>
#include <QScopedValueRollback>

namespace tessarine::level {
namespace {

using Item = StatEvents::Item;
using Kind = Item::Kind;

constexpr auto kDragFormat = "application/events_data";

// The id of an index holds its kind and its parent: for an event the row of its group, for a param its event.
constexpr quintptr kKindCount = 4;

quintptr idOf(const Item& item) {
    // An event in the group at row 2 gets 2 * 4 = 8 plus the number of its kind. Dividing by 4
    // gives the row back and the remainder gives the kind, which holds only while the kinds are
    // numbered below kKindCount.
    const int parent = item.kind() == Kind::Param ? item.event : item.kind() == Kind::Event ? item.group : 0;
    return static_cast<quintptr>(parent) * kKindCount + static_cast<quintptr>(item.kind());
}

QIcon iconOf(Kind kind) {
    // Indexed by the number of the kind, so the order has to follow the enumerators of Kind.
    constexpr const char* kNames[] = {"database", "folder", "scene-shared", "scene"};
    return icon(kNames[static_cast<int>(kind)]);
}

} // namespace

TreeModelStat::TreeModelStat(SpecialData& specialData, Prompts& prompts, QObject* parent)
    : QAbstractItemModel(parent), m_data(specialData), m_prompts(prompts), m_events(specialData) {
    connect(&specialData, &SpecialData::changed, this, &TreeModelStat::follow);
}

void TreeModelStat::release() {
    // First, since the data may be gone already, and those who hear of the reset look at the model.
    m_events.reset();
    beginResetModel();
    endResetModel();
}

QModelIndex TreeModelStat::reshape(const std::function<Item(StatEvents&)>& change) {
    // follow returns at once while this is set, so a signal that the change raises cannot start a
    // second reset inside this one.
    const QScopedValueRollback reshaping(m_reshaping, true);
    beginResetModel();
    const Item item = change(*m_events);
    // The dragged items point into the old shape and mean nothing in the new one.
    m_dragged.clear();
    endResetModel();
    // Made after the reset, which invalidates the indexes given out before it.
    return indexOf(item);
}

void TreeModelStat::follow(const SpecialChange& change) {
    if (!m_events || m_reshaping)
        return;
    if (change.isOfValue()) {
        const QModelIndex changed = indexOf(m_events->itemAt(change.address));
        emit dataChanged(changed, changed);
    } else if (change.address.isEmpty() || change.address.first().kind == kStatEventKind) {
        // A param's address begins with its event, so the test of the first step covers both
        // levels. Structural changes under other kinds leave the tree alone.
        reshape([](StatEvents& events) {
            events.regroup();
            return Item();
        });
    }
}

Item TreeModelStat::itemAt(const QModelIndex& index) const {
    if (!m_events || !index.isValid())
        return {};
    const auto parent = static_cast<int>(index.internalId() / kKindCount);
    switch (static_cast<Kind>(index.internalId() % kKindCount)) {
    case Kind::Group:
        return {index.row()};
    // The parent number is read differently by kind: for an event it is a group's row, and the
    // index's row counts within that group. For a param it is the event's index in the data, from
    // which the whole item is looked up.
    case Kind::Event:
        return m_events->child({parent}, index.row());
    case Kind::Param:
        return m_events->itemAt({{kStatEventKind, parent}, {kStatParamKind, index.row()}});
    default:
        return {};
    }
}

QModelIndex TreeModelStat::indexOf(const Item& item) const {
    return m_events ? createIndex(m_events->rowOf(item), 0, idOf(item)) : QModelIndex();
}

qint64 TreeModelStat::keyOf(const QModelIndex& index) const {
    const Item item = itemAt(index);
    // The sign keeps groups apart from events as long as ids and key numbers are positive: a group
    // with id 12 gives -12, an event with key number 12 gives 12. The root, and an item whose
    // block is not found, give 0.
    if (item.kind() == Kind::Group)
        return -m_events->groups()[item.group].id;
    const SpecialBlock* block = item.kind() == Kind::Root ? nullptr : m_data.block(item.address());
    return block ? block->key.number() : 0;
}

QString TreeModelStat::nameTakenText() {
    return tr("object with this name is already exist");
}

bool TreeModelStat::rename(const Item& item, const QString& name) {
    // A malformed name is refused without a message, and so is any name after release. The other
    // refusals are reported as a name that is taken.
    const StatEvents::NameCheck check = m_events ? m_events->checkName(item, name) : StatEvents::NameCheck::Malformed;
    if (check != StatEvents::NameCheck::Fine) {
        if (check != StatEvents::NameCheck::Malformed)
            showError(m_prompts, nameTakenText());
        return false;
    }
    {
        // A group's new number changes many blocks, but not the shape of the tree.
        const QScopedValueRollback reshaping(m_reshaping, true);
        m_events->rename(item, name);
    }
    emit dataChanged(indexOf(item), indexOf(item));
    return true;
}

QModelIndex TreeModelStat::index(int row, int column, const QModelIndex& parent) const {
    // hasIndex asks rowCount, which is 0 after release, so a released model returns here before
    // m_events is used.
    if (!hasIndex(row, column, parent))
        return {};
    return createIndex(row, 0, idOf(parent.isValid() ? m_events->child(itemAt(parent), row) : Item()));
}

QModelIndex TreeModelStat::parent(const QModelIndex& index) const {
    const Item item = itemAt(index);
    switch (item.kind()) {
    case Kind::Group:
        return indexOf({});
    case Kind::Event:
        return indexOf({item.group});
    case Kind::Param:
        return indexOf({item.group, item.event});
    default:
        return {};
    }
}

int TreeModelStat::rowCount(const QModelIndex& parent) const {
    if (!m_events)
        return 0;
    return parent.isValid() ? m_events->childCount(itemAt(parent)) : 1;
}

QVariant TreeModelStat::data(const QModelIndex& index, int role) const {
    if (!m_events || !index.isValid())
        return {};
    const Item item = itemAt(index);
    if (role == Qt::DecorationRole)
        return iconOf(item.kind());
    if (role == Qt::DisplayRole || role == Qt::EditRole)
        return item.kind() == Kind::Root ? tr("events") : m_events->name(item);
    return {};
}

bool TreeModelStat::setData(const QModelIndex& index, const QVariant& value, int role) {
    // An unchanged text counts as success and skips rename, so closing the editor without an edit
    // runs no name check.
    return role == Qt::EditRole && (value == data(index, role) || rename(itemAt(index), value.toString()));
}

Qt::ItemFlags TreeModelStat::flags(const QModelIndex& index) const {
    if (!index.isValid())
        return {};
    const Item item = itemAt(index);
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    flags.setFlag(Qt::ItemIsEditable, item.kind() != Kind::Root);
    flags.setFlag(Qt::ItemIsDragEnabled, item.kind() >= Kind::Event);
    // Judged by the first dragged item alone. With no drag under way the list is empty and nothing
    // takes a drop.
    flags.setFlag(Qt::ItemIsDropEnabled, !m_dragged.isEmpty() && StatEvents::accepts(item, m_dragged.first()));
    return flags;
}

QStringList TreeModelStat::mimeTypes() const {
    return {kDragFormat};
}

QMimeData* TreeModelStat::mimeData(const QModelIndexList&) const {
    // A drag never leaves its view, so there is nothing to carry.
    auto* marker = new QMimeData;
    // The format is needed even without content, since Qt's default drop check compares it with
    // mimeTypes.
    marker->setData(kDragFormat, {});
    return marker;
}

} // namespace tessarine::level
