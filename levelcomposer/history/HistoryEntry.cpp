/*
 * Plays recorded edits forwards and backwards, and compares them so that a history can merge,
 * cancel or skip them. An entry holds either a change inside an object or a change of the tree.
 * Comparisons reduce the former to one value with its start and end, and treat what cannot be so
 * reduced as unlike anything. A tree edit is an insertion, a removal or a move, depending on which
 * of its two places has a parent, and the item passes between the tree and `detached` on the way.
 */
#include "levelcomposer/history/HistoryEntry.h"

#include "project/model/scans/ReferenceRemap.h"

namespace tessarine::level {
namespace {

HistoryAction actionFor(ItemKind kind, bool added) {
    switch (kind) {
    case ItemKind::Folder:
        return added ? HistoryAction::AddFolder : HistoryAction::DeleteFolder;
    case ItemKind::Screen:
        return added ? HistoryAction::AddScreen : HistoryAction::DeleteScreen;
    case ItemKind::Scene:
        return added ? HistoryAction::AddScene : HistoryAction::DeleteScene;
    default:
        return added ? HistoryAction::AddObject : HistoryAction::DeleteObject;
    }
}

// Undo needs the map the other way round: where 5 was exchanged for 12, going back turns 12 into
// 5. Scenes that were destroyed are skipped, and those for which `updateNearLinks` returns false
// are not marked as modified.
void repoint(const TreeEdit& edit, bool forwards) {
    if (edit.repointed.isEmpty())
        return;
    IdMap backwards;
    for (auto entry = edit.copiedIds.begin(); entry != edit.copiedIds.end(); ++entry)
        backwards.insert(entry.value(), entry.key());
    for (Scene* scene : edit.repointed) {
        if (scene && updateNearLinks(*scene, forwards ? edit.copiedIds : backwards))
            scene->setProjectModified();
    }
}

/// An edit that takes one value from here to there.
struct ValueChange {
    const PropertyOwner* object = nullptr;
    HistoryAction action = HistoryAction::ChangeFocus;
    /// The index of an added pair, or the key of a special block.
    qint64 place = -1;
    QString propertyId;
    // One text for a plain value, two for a position: x, then y.
    QStringList from;
    QStringList to;

    [[nodiscard]] bool isOfSameValue(const ValueChange& other) const {
        return object == other.object && action == other.action && place == other.place &&
               propertyId == other.propertyId;
    }
};

// Nothing for tree edits and for changes such as a new type or block, which have no single value
// to compare. Such entries are therefore never merged or taken for repeats.
std::optional<ValueChange> valueChangeOf(const HistoryEntry::Edit& anyEdit) {
    const auto* edit = std::get_if<ModelEdit>(&anyEdit);
    if (!edit)
        return std::nullopt;
    const auto change = [&](qint64 place, const QString& id, const QStringList& from, const QStringList& to) {
        return ValueChange{edit->object, edit->action(), place, id, from, to};
    };
    if (const auto* move = std::get_if<ObjectMoved>(&edit->change))
        return change(-1, {}, {move->from.x, move->from.y}, {move->to.x, move->to.y});
    if (const auto* param = std::get_if<ParamChanged>(&edit->change))
        return change(-1, param->param, {param->oldValue}, {param->newValue});
    if (const auto* added = std::get_if<AddedValueChanged>(&edit->change))
        return change(added->propertyIndex, added->propertyId, {added->oldValue}, {added->newValue});
    if (const auto* comment = std::get_if<CommentChanged>(&edit->change))
        return change(-1, {}, {comment->oldComment}, {comment->newComment});
    if (const auto* level = std::get_if<SpecialValueChanged>(&edit->change))
        return change(level->blockKey, level->value.param, {level->value.oldValue}, {level->value.newValue});
    return std::nullopt;
}

QList<QPointer<PropertyOwner>> itemsOf(const ModelEdit& edit) {
    if (const auto* added = std::get_if<StateAdded>(&edit.change))
        return {edit.object, added->state};
    if (const auto* deleted = std::get_if<StateDeleted>(&edit.change))
        return {edit.object, deleted->state};
    return {edit.object};
}

QList<QPointer<PropertyOwner>> itemsOf(const TreeEdit& edit) {
    QList<QPointer<PropertyOwner>> items{edit.object, edit.from.parent, edit.to.parent};
    // A place without a parent is left out here, so a null found in the list later means an item
    // that was destroyed.
    items.removeAll(nullptr);
    return items;
}

} // namespace

TreeEdit TreeEdit::added(PropertyOwner& item, const TreePlace& place, PropertyOwner* chosen) {
    return {.action = actionFor(item.kind(), true), .object = &item, .to = place, .chosen = chosen};
}

TreeEdit TreeEdit::deleted(DetachedItem item, const TreePlace& place) {
    // The members are set in the order written, so `item` is read for the action and the object
    // before it is moved into `detached`.
    return {
        .action = actionFor(item.item->kind(), false), .object = item.item, .from = place, .detached = std::move(item)};
}

// Going back swaps the two places. Undoing an addition thus finds no target parent and takes the
// item out, while redoing it finds no source parent and inserts it from `detached`. Each return of
// false comes before the position and the references are touched.
bool TreeEdit::play(ProjectStructure& structure, bool forwards) {
    const TreePlace& source = forwards ? from : to;
    const TreePlace& target = forwards ? to : from;
    if (!object)
        return false;
    if (!source.parent) {
        if (structure.insert(detached, target) < 0)
            return false;
    } else if (!target.parent) {
        if (structure.rowOf(*object, *source.parent) < 0)
            return false;
        detached = structure.take(*object, *source.parent);
    } else if (structure.move(*object, *source.parent, target) < 0) {
        return false;
    }
    if (shift) {
        // A shift from 10 to 4 is played back as 4 to 10, and the children are then given the
        // position that the object had before this step. The cast is unchecked, so `shift` may be
        // set for scene objects only.
        ModelEdit{object, forwards ? *shift : ObjectMoved{shift->to, shift->from}}.redo();
        static_cast<SceneObject&>(*object).bringLooseChildren(forwards ? shift->from : shift->to);
    }
    repoint(*this, forwards);
    return true;
}

// The items are read from `m_edit`, so that member must be declared before `m_items`.
HistoryEntry::HistoryEntry(Edit edit)
    : m_edit(std::move(edit)), m_items(std::visit([](const auto& held) { return itemsOf(held); }, m_edit)) {}

HistoryAction HistoryEntry::action() const {
    const auto* edit = std::get_if<ModelEdit>(&m_edit);
    return edit ? edit->action() : std::get<TreeEdit>(m_edit).action;
}

bool HistoryEntry::isShownWith(const PropertyOwner& shown) const {
    const auto* edit = std::get_if<ModelEdit>(&m_edit);
    if (!edit)
        return false;
    if (shown.kind() == ItemKind::SpecialData)
        return edit->object == shown.ownerObject() && std::holds_alternative<SpecialValueChanged>(edit->change);
    // Relies on the order of the action numbers: the actions on states must come from `SmAddState`
    // on.
    return action() >= HistoryAction::SmAddState && (edit->object == &shown || edit->object->ownerObject() == &shown);
}

bool HistoryEntry::matches(const HistoryEntry& other, bool reversed) const {
    const std::optional<ValueChange> own = valueChangeOf(m_edit);
    const std::optional<ValueChange> theirs = valueChangeOf(other.m_edit);
    return own && theirs && own->isOfSameValue(*theirs) && own->from == (reversed ? theirs->to : theirs->from) &&
           own->to == (reversed ? theirs->from : theirs->to);
}

bool HistoryEntry::isOfSameValue(const HistoryEntry& other) const {
    const std::optional<ValueChange> own = valueChangeOf(m_edit);
    const std::optional<ValueChange> theirs = valueChangeOf(other.m_edit);
    return own && theirs && own->isOfSameValue(*theirs);
}

bool HistoryEntry::continues(const HistoryEntry& other) const {
    // The first check also guards the two dereferences, as it fails when either entry has no
    // single value.
    return isOfSameValue(other) && valueChangeOf(m_edit)->from == valueChangeOf(other.m_edit)->to;
}

// Keeps this entry's start and takes the later end: 1 to 2 followed by 2 to 3 becomes 1 to 3.
// `stateBefore` stays and `stateAfter` moves on. The items need no update, as both entries have
// the same object.
bool HistoryEntry::merge(const HistoryEntry& next) {
    const std::optional<ValueChange> own = valueChangeOf(m_edit);
    const std::optional<ValueChange> later = valueChangeOf(next.m_edit);
    if (!own || !later || !own->isOfSameValue(*later))
        return false;
    auto& change = std::get<ModelEdit>(m_edit).change;
    if (auto* move = std::get_if<ObjectMoved>(&change))
        move->to = {later->to.first(), later->to.last()};
    else if (auto* param = std::get_if<ParamChanged>(&change))
        param->newValue = later->to.first();
    else if (auto* comment = std::get_if<CommentChanged>(&change))
        comment->newComment = later->to.first();
    else if (auto* level = std::get_if<SpecialValueChanged>(&change))
        level->value.newValue = later->to.first();
    else
        std::get<AddedValueChanged>(change).newValue = later->to.first();
    stateAfter = next.stateAfter;
    return true;
}

bool HistoryEntry::play(ProjectStructure& structure, bool forwards) {
    auto* edit = std::get_if<ModelEdit>(&m_edit);
    if (!edit)
        return std::get<TreeEdit>(m_edit).play(structure, forwards);
    if (forwards)
        edit->redo();
    else
        edit->undo();
    return true;
}

} // namespace tessarine::level
