/*
 * Gives the views what the rows show, and takes typed names, ticks and drops back to the items.
 * When an item changes, signals of the ModelContext lead to refreshRows(). In a drag, mimeData()
 * writes the addresses of the rows, and dropMimeData() looks them up among those given to
 * setDraggedItems() before it calls the drop handler.
 */
#include "levelcomposer/tree/core/TreeModel.h"

#include "project/model/ModelEdit.h"

#include <QDataStream>
#include <QMimeData>
#include <QRegularExpression>

#include <algorithm>
#include <vector>

namespace tessarine::level {
namespace {

bool isValidName(const QString& name) {
    static const QRegularExpression rule(QRegularExpression::anchoredPattern(kNameRule));
    // The pattern is anchored, so the whole name has to fit: "Lamp_2" does, "Lamp 2" and an empty
    // name do not.
    return rule.match(name).hasMatch();
}

qint64 addressOf(const QModelIndex& index) {
    return static_cast<qint64>(index.internalId());
}

/// The addresses are only ever compared with those of the rows that are being dragged.
QList<qint64> addressesIn(const QByteArray& payload) {
    QList<qint64> addresses;
    QDataStream stream(payload);
    while (!stream.atEnd() && stream.status() == QDataStream::Ok) {
        qint64 address = 0;
        qint32 row = 0;
        qint32 column = 0;
        QString name;
        // Must read the fields in the order in which mimeData() writes them. The address stands
        // there twice, and the second reading overwrites the first.
        stream >> address >> row >> column >> name >> address;
        addresses << address;
    }
    return addresses;
}

/// The rows that lead to it from the top, so that rows compare as they stand in the tree.
std::vector<int> placeInTree(QModelIndex row) {
    // The climb goes upwards, so each number is put in front. The third child of the first top row
    // gives {0, 2}, which sorts behind {0} and before {1}.
    std::vector<int> place;
    for (; row.isValid(); row = row.parent())
        place.insert(place.begin(), row.row());
    return place;
}

} // namespace

TreeModel::TreeModel(ProjectStructure& structure, const EditorOptions& options, Rights mayEdit)
    : TreeRows(structure), m_options(options), m_mayEdit(std::move(mayEdit)) {
    const ModelContext& context = structure.document().context();
    // With `this` as the receiver, the connections end with the model.
    for (const auto signal : {&ModelContext::itemChanged, &ModelContext::nameChanged})
        connect(&context, signal, this, [this](const PropertyOwner* item) { refreshRows(item); });
}

QVariant TreeModel::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return {};
    return QVariantList{"Title", "V", "L"}.value(section);
}

QVariant TreeModel::data(const QModelIndex& index, int role) const {
    const PropertyOwner* owner = ownerOf(index);
    if (!owner)
        return {};
    const TreeItem& item = *itemOf(index);
    // The only role that is answered in all columns; the others belong to the name.
    if (role == Qt::DecorationRole)
        return decoration(item, index.column());
    if (index.column() != NameColumn)
        return {};
    if (role == Qt::DisplayRole || role == Qt::EditRole)
        return owner->getName();
    if (role == Qt::CheckStateRole && item.sceneOrObject())
        return item.isChecked() ? Qt::Checked : Qt::Unchecked;
    return {};
}

QVariant TreeModel::decoration(const TreeItem& item, int column) const {
    // Without windows no icons are set, and calling an empty function would throw.
    if (!m_icons.ofItem || !m_icons.named)
        return {};
    if (column == NameColumn)
        return m_icons.ofItem(*item.getPropertyOwner());
    if (column == EyeColumn)
        return m_icons.named(item.isHidden() ? "eye-closed" : "eye-open");
    if (item.lockState() == LockState::None)
        return {};
    return m_icons.named(item.lockState() == LockState::OtherUser ? "lock" : "edit");
}

Qt::ItemFlags TreeModel::flags(const QModelIndex& index) const {
    if (!index.isValid())
        return Qt::NoItemFlags;
    if (index.column() != NameColumn)
        return index.column() == EyeColumn ? Qt::ItemIsEnabled | Qt::ItemIsUserCheckable : Qt::ItemIsEnabled;

    const TreeItem& item = *itemOf(index);
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    // Names can be typed in single-user work only; rename() keeps to the same rule.
    flags.setFlag(Qt::ItemIsEditable, !m_options.isMultiUser() && item.m_owner && m_mayEdit(*item.m_owner));
    // While rows are dragged, only a row that accepts them all gets the drop flag.
    if (isDragging())
        return acceptsDraggedItems(item) ? flags | Qt::ItemIsDragEnabled | Qt::ItemIsDropEnabled : flags;
    return flags.setFlag(Qt::ItemIsUserCheckable, item.sceneOrObject() != nullptr) | Qt::ItemIsDragEnabled;
}

bool TreeModel::setData(const QModelIndex& index, const QVariant& value, int role) {
    PropertyOwner* owner = ownerOf(index);
    if (!owner)
        return false;
    bool changed = false;
    if (index.column() == EyeColumn && role == Qt::CheckStateRole) {
        // The value is ignored and the eye simply turned over. Unlike the name column, it does not
        // ask m_mayEdit.
        setHidden(*itemOf(index), !itemOf(index)->isHidden());
        refreshRows(owner, true);
        changed = true;
    } else if (index.column() == NameColumn && m_mayEdit(*owner)) {
        changed = role == Qt::CheckStateRole ? toggleChecked(index)
                                             : role == Qt::EditRole && rename(*owner, value.toString());
    }
    if (changed)
        emit treeModelChangedSignal();
    return changed;
}

bool TreeModel::rename(PropertyOwner& owner, const QString& name) {
    if (m_options.isMultiUser() || !isValidName(name) || !owner.setName(name))
        return false;
    // For an item whose name is not among its properties the signal is sent here; the constructor
    // has tied it to refreshRows().
    if (!owner.containsProperty(kNameProperty))
        emit owner.context().nameChanged(&owner);
    return true;
}

bool TreeModel::toggleChecked(const QModelIndex& index) {
    const TreeItem& item = *itemOf(index);
    if (!item.sceneOrObject() || item.isLocked())
        return false;
    setChecked(*item.sceneOrObject(), !item.isChecked());
    // Read after the switch, so this is the new state: the signal is sent when a scene has just
    // been switched off.
    if (item.scene() && !item.isChecked())
        emit sceneUnchecked(index);
    return true;
}

void TreeModel::setChecked(SceneObject& object, bool checked) {
    object.switchInGame(checked);
}

void TreeModel::setHidden(TreeItem& item, bool hidden) {
    // Kept for each row, but isHidden() reads it only for layouts, folders and screens; scenes and
    // objects have a flag of their own. All rows below take the same state, whatever they had
    // before.
    item.m_hidden = hidden;
    if (SceneObject* object = item.sceneOrObject())
        object->setHiddenInEditor(hidden);
    for (const auto& child : item.m_children)
        setHidden(*child, hidden);
}

QMimeData* TreeModel::mimeData(const QModelIndexList& indexes) const {
    QByteArray rows;
    QDataStream stream(&rows, QIODevice::WriteOnly);
    for (const QModelIndex& index : indexes) {
        if (index.isValid())
            stream << addressOf(index) << qint32{index.row()} << qint32{index.column()} << index.data().toString()
                   << addressOf(index);
    }
    const ObjectsDrag objects = m_objectsToDrag ? m_objectsToDrag() : ObjectsDrag();
    std::unique_ptr<QMimeData> data = dragMimeData(encodeDrag(objects, kProjectTreeDragMarker));
    // One drag carries two payloads: the objects for the panels, and the rows for a drop within
    // the tree.
    data->setData(kTreeMimeType, rows);
    return data.release();
}

bool TreeModel::dropMimeData(const QMimeData* data, Qt::DropAction action, int row, int, const QModelIndex& parent) {
    if (action == Qt::IgnoreAction)
        return true;
    if (!m_dropHandler || !data || !parent.isValid() || !acceptsDraggedItems(*itemOf(parent)))
        return false;
    QModelIndexList rows;
    for (const qint64 address : addressesIn(data->data(kTreeMimeType))) {
        // An address that has no row in m_dragged, or whose row has gone since, is passed over.
        const auto dragged = std::ranges::find(m_dragged, address, addressOf);
        if (dragged != m_dragged.end() && dragged->isValid())
            rows << *dragged;
    }
    // They are selected in any order.
    std::sort(rows.begin(), rows.end(), [](const QModelIndex& first, const QModelIndex& second) {
        return placeInTree(first) < placeInTree(second);
    });
    // When no row is left the drop is refused without calling the handler.
    return !rows.isEmpty() && m_dropHandler(rows, parent, row);
}

void TreeModel::setDraggedItems(const QModelIndexList& rows) {
    // An empty list ends the drag, as isDragging() asks only whether there are rows.
    m_dragged = {rows.begin(), rows.end()};
}

// One dragged row that has gone makes all targets refuse.
bool TreeModel::acceptsDraggedItems(const TreeItem& item) const {
    return std::ranges::all_of(
        m_dragged, [&](const QModelIndex& row) { return row.isValid() && item.canAcceptItem(*itemOf(row)); });
}

} // namespace tessarine::level
