/*
 * Presents a flat list of event blocks as a tree of groups, events and parameters, and edits it in
 * that form. A group is no block: events carry its number, and `regroup` derives the tree from
 * them, while a group without events lives in `m_groups` alone. Items hold indices, which go stale
 * when blocks are added, removed or sorted, so a block that must be found after an edit is looked
 * up by its key. Adding, moving and pasting blocks go through `place`, which also settles names
 * and order.
 */
#include "levelcomposer/editors/core/StatEvents.h"

#include <QRegularExpression>
#include <QSet>

#include <algorithm>

namespace tessarine::level {
namespace {

using Blocks = SpecialData::Blocks;
using Item = StatEvents::Item;
using Kind = Item::Kind;

const QString& nameKeyOf(const SpecialBlock& block) {
    return block.kind == kStatEventKind ? kStatEventNameKey : kStatParamNameKey;
}

/// Also where the catalogue does not define the pair.
void store(SpecialBlock& block, const QString& id, const QString& value) {
    if (!block.pairs.setValue(id, value))
        block.pairs.append({id, value});
}

std::vector<SpecialBlock*> blocksOfKind(Blocks& blocks, const QString& kind) {
    std::vector<SpecialBlock*> found;
    for (SpecialBlock& block : blocks) {
        if (block.kind == kind)
            found.push_back(&block);
    }
    return found;
}

/// Leaves a block without a kind behind, so that all others keep their places until `sweep`.
SpecialBlock takeOut(SpecialBlock& block) {
    return std::exchange(block, {});
}

void sweep(Blocks& blocks) {
    std::erase_if(blocks, [](const SpecialBlock& block) { return block.kind.isEmpty(); });
}

/// Gives each newcomer whose name one of the siblings has the first free one of "name_1", "name_2"...
void giveFreeNames(Blocks& newcomers, const Blocks& siblings) {
    // Expects at least one newcomer. With "jump" and "jump_1" taken, "jump" becomes "jump_2",
    // which then counts as taken for the newcomers that follow. An empty name stays empty. Blocks
    // taken out have no kind, so one that moves among its own siblings does not clash with itself.
    QSet<QString> taken;
    for (const SpecialBlock& sibling : siblings) {
        if (sibling.kind == newcomers.front().kind)
            taken.insert(sibling.pairs.value(nameKeyOf(sibling)));
    }
    for (SpecialBlock& block : newcomers) {
        const QString wanted = block.pairs.value(nameKeyOf(block));
        QString name = wanted;
        for (int number = 1; !wanted.isEmpty() && taken.contains(name); ++number)
            name = wanted + '_' + QString::number(number);
        store(block, nameKeyOf(block), name);
        taken.insert(name);
    }
}

/// Before `next`, or last when that is null.
void insertBefore(Blocks& siblings, const SpecialBlock* next, Blocks newcomers) {
    // `next` must point into `siblings`. It is turned into an iterator before the insertion, which
    // may move the blocks and leave it dangling.
    const auto place = next ? siblings.begin() + (next - siblings.data()) : siblings.end();
    siblings.insert(place, std::make_move_iterator(newcomers.begin()), std::make_move_iterator(newcomers.end()));
}

Blocks onlyBlock(SpecialBlock block) {
    Blocks blocks;
    blocks.push_back(std::move(block));
    return blocks;
}

} // namespace

Kind Item::kind() const {
    if (event != kNone)
        return param != kNone ? Kind::Param : Kind::Event;
    return group != kNone ? Kind::Group : Kind::Root;
}

// A group adds no step, so its address is as empty as the root's. `rename` takes the lack of a
// block as the sign of a group.
SpecialAddress Item::address() const {
    SpecialAddress steps;
    if (event != kNone)
        steps.append({kStatEventKind, event});
    if (param != kNone)
        steps.append({kStatParamKind, param});
    return steps;
}

StatEvents::StatEvents(SpecialData& data) : m_data(data) {
    regroup();
}

// Known groups keep their rows and are only emptied, so one without events survives; new numbers
// are appended as they turn up. With group 3 known and events of groups 5, 3 and 5, group 3 gets
// event 1, group 5 gets events 0 and 2, and `m_groupRows` is 1, 0, 1. The event lists come out
// ascending, which `rowOf` needs.
void StatEvents::regroup() {
    QHash<int, int> rows;
    for (Group& group : m_groups) {
        rows.insert(group.id, rows.size());
        group.events.clear();
    }
    m_groupRows.clear();
    for (const SpecialBlock* event : m_data.children({}, kStatEventKind)) {
        const int id = ObjectStat::groupOf(*event);
        if (!rows.contains(id)) {
            rows.insert(id, rows.size());
            m_groups.push_back({id});
        }
        m_groups[rows[id]].events.push_back(static_cast<int>(m_groupRows.size()));
        m_groupRows.push_back(rows[id]);
    }
}

// Deals the blocks into one bucket per group, in tree order, and a last one for those that are no
// events. Order within a bucket is kept.
void StatEvents::sortBlocks(Blocks& blocks) const {
    QHash<int, std::size_t> rows;
    for (std::size_t row = 0; row < m_groups.size(); ++row)
        rows.insert(m_groups[row].id, row);
    std::vector<Blocks> byGroup(m_groups.size() + 1);
    for (SpecialBlock& block : blocks) {
        const bool isEvent = block.kind == kStatEventKind;
        byGroup[isEvent ? rows.value(ObjectStat::groupOf(block)) : m_groups.size()].push_back(std::move(block));
    }
    blocks.clear();
    for (Blocks& group : byGroup)
        insertBefore(blocks, nullptr, std::move(group));
}

void StatEvents::storeInTreeOrder() {
    const auto isEvent = [](const SpecialBlock& block) { return block.kind == kStatEventKind; };
    // Blocks already in tree order, with the events ahead of all others, are left without an edit.
    if (std::ranges::is_sorted(m_groupRows) && std::ranges::is_partitioned(m_data.blocks(), isEvent))
        return;
    m_data.editBlocks([this](Blocks& blocks) { sortBlocks(blocks); });
    regroup();
}

int StatEvents::childCount(const Item& parent) const {
    switch (parent.kind()) {
    case Kind::Root:
        return static_cast<int>(m_groups.size());
    case Kind::Group:
        return static_cast<int>(m_groups[parent.group].events.size());
    case Kind::Event:
        return static_cast<int>(m_data.children(parent.address(), kStatParamKind).size());
    default:
        return 0;
    }
}

// The row is not checked. One past the last works for the root and for an event, as `checkNewName`
// needs, but a group looks its row up in a list and must have it.
Item StatEvents::child(const Item& parent, int row) const {
    if (parent.kind() == Kind::Root)
        return {row};
    if (parent.kind() == Kind::Group)
        return {parent.group, m_groups[parent.group].events[row]};
    return {parent.group, parent.event, row};
}

int StatEvents::rowOf(const Item& item) const {
    if (item.kind() != Kind::Event)
        return item.kind() == Kind::Param ? item.param : std::max(item.group, 0);
    // An event's index counts through all groups, so its row has to be searched for: among events
    // 1, 4 and 7, event 4 is in row 1.
    const std::vector<int>& events = m_groups[item.group].events;
    return static_cast<int>(std::ranges::lower_bound(events, item.event) - events.begin());
}

Item StatEvents::itemAt(const SpecialAddress& address) const {
    const SpecialStep top = address.value(0);
    if (top.kind != kStatEventKind || top.index >= std::ssize(m_groupRows))
        return {};
    const Item item{m_groupRows[top.index], top.index, address.size() > 1 ? address[1].index : kNone};
    // The way back to an address rejects one that has more than two steps or whose second step is
    // no parameter.
    return item.address() == address ? item : Item();
}

QString StatEvents::name(const Item& item) const {
    if (item.kind() == Kind::Group)
        return QString::number(m_groups[item.group].id);
    const SpecialBlock* block = m_data.block(item.address());
    if (!block)
        return {};
    const QString stored = block->pairs.value(nameKeyOf(*block));
    return stored.isEmpty() ? block->kind : stored;
}

StatEvents::NameCheck StatEvents::checkName(const Item& item, const QString& name) const {
    return item.kind() == Kind::Root ? NameCheck::Malformed : check(item, name);
}

StatEvents::NameCheck StatEvents::checkNewName(const Item& parent, const QString& name) const {
    // An item that is not there yet stands one past the last.
    if (parent.kind() == Kind::Group)
        return check({parent.group, static_cast<int>(m_groupRows.size())}, name);
    return check(child(parent, childCount(parent)), name);
}

StatEvents::NameCheck StatEvents::check(const Item& item, const QString& name) const {
    static const QRegularExpression pattern(QRegularExpression::anchoredPattern("[A-Za-z0-9_+-]+"));
    if (!pattern.match(name).hasMatch())
        return NameCheck::Malformed;

    bool isFree = false;
    if (item.kind() == Kind::Group) {
        // The pattern has ruled out an empty name, so there is a first character. It must be a
        // digit because `toInt` would take "+5"; "5a" and numbers too large give 0 and fail as
        // well. Groups are compared by number, so "007" is taken if there is a group 7.
        if (!name.front().isDigit() || name.toInt() < 1)
            return NameCheck::NotPositive;
        const auto holder = std::ranges::find(m_groups, name.toInt(), &Group::id);
        isFree = holder == m_groups.end() || holder - m_groups.begin() == item.group;
    } else if (item.kind() == Kind::Event) {
        isFree = ObjectStat(m_data).isEventNameUnique(name, item.event);
    } else {
        isFree = ObjectStat(m_data).isParamNameValid(name, item.event, item.param);
    }
    return isFree ? NameCheck::Fine : NameCheck::Taken;
}

void StatEvents::rename(const Item& item, const QString& name) {
    if (const SpecialBlock* block = m_data.block(item.address())) {
        m_data.setValueUndoably(item.address(), nameKeyOf(*block), name);
        return;
    }
    Group& group = m_groups[item.group];
    group.id = name.toInt();
    // An empty group has no block to change. Otherwise each of its events needs the new number, or
    // the next `regroup` would bring the old group back.
    if (group.events.empty())
        return;
    m_data.editBlocks([&](Blocks& blocks) {
        const std::vector<SpecialBlock*> events = blocksOfKind(blocks, kStatEventKind);
        for (const int event : group.events)
            store(*events[event], kStatGroupKey, QString::number(group.id));
    });
}

Item StatEvents::add(const Item& parent, const QString& name) {
    if (parent.kind() == Kind::Root) {
        // A new group leaves `m_data` as it is; its number gets there with the first event placed
        // in it.
        m_groups.push_back({name.toInt()});
        return {childCount(parent) - 1};
    }
    SpecialBlock block =
        m_data.createBlock(parent.address(), parent.kind() == Kind::Group ? kStatEventKind : kStatParamKind);
    store(block, nameKeyOf(block), name);
    return place(parent, childCount(parent), {}, onlyBlock(std::move(block)));
}

void StatEvents::remove(const Item& item) {
    if (item.kind() == Kind::Group) {
        // A copy, as its number and events are still needed after the erasure. The group has to
        // leave `m_groups` itself, or `regroup` would keep it as an empty one.
        const Group group = m_groups[item.group];
        m_groups.erase(m_groups.begin() + item.group);
        const auto isInGroup = [&](const SpecialBlock& block) {
            return block.kind == kStatEventKind && ObjectStat::groupOf(block) == group.id;
        };
        if (!group.events.empty())
            m_data.editBlocks([&](Blocks& blocks) { std::erase_if(blocks, isInGroup); });
    } else {
        m_data.remove(item.address());
    }
    regroup();
}

bool StatEvents::accepts(const Item& parent, const Item& item) {
    return (parent.kind() == Kind::Group && item.kind() == Kind::Event) ||
           (parent.kind() == Kind::Event && item.kind() == Kind::Param);
}

Item StatEvents::move(const QList<Item>& items, const Item& parent, int row) {
    // `place` reads the first newcomer, so an empty list must not reach it.
    return items.isEmpty() ? parent : place(parent, row, items, {});
}

Item StatEvents::place(const Item& parent, int row, const QList<Item>& items, Blocks fresh) {
    const bool ofEvents = parent.kind() == Kind::Group;
    // A row past the last gives the root item, for which `blockOf` finds no block, and the
    // newcomers go to the end.
    const Item next = row < childCount(parent) ? child(parent, row) : Item();
    qint64 firstKey = 0;
    m_data.editBlocks([&](Blocks& blocks) {
        const std::vector<SpecialBlock*> events = blocksOfKind(blocks, kStatEventKind);
        const auto blockOf = [&](const Item& item) -> SpecialBlock* {
            if (item.kind() == Kind::Param)
                return blocksOfKind(events[item.event]->children, kStatParamKind)[item.param];
            return item.kind() == Kind::Event ? events[item.event] : nullptr;
        };
        // All pointers are looked up before a block is taken out, since an emptied block no longer
        // counts for its kind and would shift the indices. If `next` is itself being moved, its
        // emptied block still marks the place.
        const SpecialBlock* nextBlock = blockOf(next);
        std::vector<SpecialBlock*> sources;
        std::ranges::transform(items, std::back_inserter(sources), blockOf);

        Blocks newcomers = std::move(fresh);
        for (SpecialBlock* source : sources)
            newcomers.push_back(takeOut(*source));
        firstKey = newcomers.front().key.number();
        // The events of all groups are siblings here, so an event's name is made unique across
        // groups, a parameter's only within its event.
        Blocks& siblings = ofEvents ? blocks : events[parent.event]->children;
        giveFreeNames(newcomers, siblings);
        for (SpecialBlock& block : newcomers) {
            if (ofEvents)
                store(block, kStatGroupKey, name(parent));
        }
        insertBefore(siblings, nextBlock, std::move(newcomers));

        // Emptied blocks can go only now that no pointer is needed any more. A moved parameter may
        // have left any event, so each one is swept.
        for (SpecialBlock& block : blocks)
            sweep(block.children);
        sweep(blocks);
        sortBlocks(blocks);
    });
    // Sorting may have changed the indices, so `itemAt` needs the fresh `m_groupRows`, and the
    // first newcomer is found by its key.
    regroup();
    return itemAt(m_data.addressOf(firstKey));
}

void StatEvents::copy(const Item& item) {
    const SpecialBlock* block = m_data.block(item.address());
    // Only the key is remembered, so `paste` duplicates the block as it is by then. A group has no
    // block and cannot be copied.
    m_copiedKey = block ? block->key.number() : 0;
}

Item StatEvents::copiedItem() const {
    return itemAt(m_data.addressOf(m_copiedKey));
}

bool StatEvents::canPaste(const Item& parent) const {
    return accepts(parent, copiedItem());
}

Item StatEvents::paste(const Item& parent) {
    const Item copied = copiedItem();
    if (!accepts(parent, copied))
        return parent;
    // The block is copied before `place` edits the list, and gets a free name there: "jump" pasted
    // beside itself becomes "jump_1" if that is free.
    return place(parent, childCount(parent), {}, onlyBlock(*m_data.block(copied.address())));
}

} // namespace tessarine::level
