/*
 * Keeps special data as a tree of blocks and addresses a block by steps of kind and index, where
 * the index counts the siblings of that kind. Look-ups go through `block`, which finds the first
 * level by the cached `m_positions` and walks the deeper ones. Edits by address change the tree
 * and end in `finishEdit`, which drops the caches that no longer hold and emits `changed`. The
 * flat pair list `m_flat` is built from the tree when it is first read, and `setAddedProperties`
 * goes the other way, from pairs to blocks.
 */
#include "project/model/levels/LevelData.h"

#include "project/model/ModelEdit.h"

#include <algorithm>

namespace tessarine::level {
namespace {

using Blocks = LevelData::Blocks;

/// The end of the list when there is no such block.
template <typename List>
auto findStep(List& blocks, const LevelStep& step) {
    // Counts blocks of the wanted kind alone, since `&&` skips the increment for the others. In A,
    // B, A the step {A, 1} finds the third block, and an index of -1 matches none and gives the
    // end.
    int seen = 0;
    return std::ranges::find_if(
        blocks, [&](const LevelBlock& block) { return block.kind == step.kind && seen++ == step.index; });
}

LevelAddress parentOf(const LevelAddress& address) {
    return address.mid(0, address.size() - 1);
}

int countKind(Blocks::const_iterator first, Blocks::const_iterator last, const QString& kind) {
    return static_cast<int>(std::ranges::count(first, last, kind, &LevelBlock::kind));
}

LevelAddress addressIn(const Blocks& blocks, qint64 key) {
    for (auto block = blocks.begin(); block != blocks.end(); ++block) {
        // Children are searched first, and a hit at any depth gets this block's step put in front.
        // A key that no block has gives an empty address.
        const LevelAddress below = addressIn(block->children, key);
        if (block->key.number() == key || !below.isEmpty())
            return LevelAddress{{block->kind, countKind(blocks.begin(), block, block->kind)}} + below;
    }
    return {};
}

void collectKinds(const PropertyDefList& definitions, std::vector<const PropertyDef*>& kinds) {
    for (const PropertyDef& def : definitions) {
        // A group's definitions belong to the same level, so it is opened up in place. The
        // children of an `Add` definition lie one level deeper and are left out.
        if (def.code == PropertyTypeCode::Add)
            kinds.push_back(&def);
        else if (def.code == PropertyTypeCode::Group)
            collectKinds(def.children, kinds);
    }
}

void handKeysOver(Blocks& from, Blocks& to) {
    // Pairs the blocks by position, whatever their kinds. Blocks beyond the shorter list keep the
    // keys that they have.
    for (std::size_t index = 0; index < std::min(from.size(), to.size()); ++index) {
        to[index].key = std::move(from[index].key);
        handKeysOver(from[index].children, to[index].children);
    }
}

} // namespace

LevelData::LevelData(ModelContext& context, const SetupTraits& traits)
    : PropertyOwner(context, ItemKind::SpecialData, 0, traits.setupId, traits.name), m_traits(traits) {}

std::unique_ptr<LevelData> LevelData::clone() const {
    auto copy = std::make_unique<LevelData>(context(), m_traits);
    copy->copyDataFrom(*this);
    copy->m_blocks = m_blocks;
    return copy;
}

const LevelBlock* LevelData::block(const LevelAddress& address) const {
    if (address.isEmpty())
        return nullptr;
    // Filled by the first look-up after the first level has changed. For the kinds A, B, A it
    // holds 0 and 2 for A and 1 for B, so {A, 1} leads straight to position 2.
    if (m_positions.isEmpty()) {
        for (int position = 0; position < std::ssize(m_blocks); ++position)
            m_positions[m_blocks[position].kind].push_back(position);
    }
    const LevelStep& top = address.first();
    const auto positions = m_positions.constFind(top.kind);
    if (positions == m_positions.cend() || top.index < 0 || top.index >= std::ssize(*positions))
        return nullptr;

    const LevelBlock* found = &m_blocks[(*positions)[top.index]];
    for (int depth = 1; found && depth < address.size(); ++depth) {
        const auto child = findStep(found->children, address[depth]);
        found = child == found->children.end() ? nullptr : &*child;
    }
    return found;
}

LevelBlock* LevelData::changeableBlock(const LevelAddress& address) {
    // This method is not const, so `m_blocks` may be changed through the pointer that the const
    // look-up gives.
    return const_cast<LevelBlock*>(block(address));
}

Blocks* LevelData::blocksBelow(const LevelAddress& parent) {
    if (parent.isEmpty())
        return &m_blocks;
    LevelBlock* found = changeableBlock(parent);
    return found ? &found->children : nullptr;
}

std::vector<const LevelBlock*> LevelData::children(const LevelAddress& parent, const QString& kind) const {
    const LevelBlock* outer = block(parent);
    // An empty address has no block either but stands for the first level, so it must not end
    // here.
    if (!outer && !parent.isEmpty())
        return {};
    std::vector<const LevelBlock*> found;
    for (const LevelBlock& child : outer ? outer->children : m_blocks) {
        if (child.kind == kind)
            found.push_back(&child);
    }
    return found;
}

LevelAddress LevelData::addressOf(qint64 key) const {
    return addressIn(m_blocks, key);
}

QString LevelData::value(const LevelAddress& address, const QString& id) const {
    const LevelBlock* found = block(address);
    return found ? found->pairs.value(id) : QString();
}

const PropertyDef& LevelData::definition(const QStringList& kinds) const {
    const PropertyDef* def = nullptr;
    for (const QString& kind : kinds) {
        def = (def ? def->children : definitions()).find(kind);
        if (!def)
            break;
    }
    return def ? *def : undefinedDef();
}

const PropertyDef& LevelData::definition(const LevelAddress& address) const {
    QStringList kinds;
    for (const LevelStep& step : address)
        kinds.append(step.kind);
    return definition(kinds);
}

std::vector<const PropertyDef*> LevelData::kindsBelow(const LevelAddress& parent) const {
    std::vector<const PropertyDef*> kinds;
    collectKinds(parent.isEmpty() ? definitions() : definition(parent).children, kinds);
    return kinds;
}

LevelBlock LevelData::createBlock(const LevelAddress& parent, const QString& kind) const {
    return LevelBlock::fromDefinition(kind, definition(parent + LevelAddress{{kind}}),
                                      m_traits.nameKeyBelow(parent.size()));
}

std::optional<LevelAddress> LevelData::add(const LevelAddress& parent, const QString& kind, int position) {
    return insert(parent, createBlock(parent, kind), position);
}

std::optional<LevelAddress> LevelData::insert(const LevelAddress& parent, LevelBlock block, int position) {
    Blocks* siblings = blocksBelow(parent);
    if (!siblings)
        return std::nullopt;
    // With position 1 among A, B, A the place is the second A, and the one A before it makes the
    // new index 1. With -1 or too high a number the place is the end, and the index is the count
    // of that kind. The address has to be ready before the insertion, which moves `block` away and
    // invalidates `place`.
    const auto place = findStep(*siblings, {block.kind, position});
    const LevelAddress address = parent + LevelAddress{{block.kind, countKind(siblings->begin(), place, block.kind)}};
    siblings->insert(place, std::move(block));
    finishEdit({parent});
    return address;
}

bool LevelData::remove(const LevelAddress& address) {
    if (!block(address))
        return false;
    // The check above has found the block, so the parent's list exists and `findStep` cannot give
    // the end, which `erase` does not accept.
    Blocks& siblings = *blocksBelow(parentOf(address));
    siblings.erase(findStep(siblings, address.last()));
    finishEdit({parentOf(address)});
    return true;
}

bool LevelData::move(const LevelAddress& address, int to) {
    if (!block(address))
        return false;
    Blocks& siblings = *blocksBelow(parentOf(address));
    const LevelStep& step = address.last();
    const int count = countKind(siblings.begin(), siblings.end(), step.kind);
    if (to < 0 || to > count)
        return false;
    // Before itself or before the next of its kind, the block would stay where it is, so nothing
    // is marked or emitted.
    if (to == step.index || to == step.index + 1)
        return true;

    const auto moved = findStep(siblings, step);
    // There is no block with the index `count`, so that target is the place behind the last of the
    // kind. Moving index 0 to 2 in A, B, A rotates the list to B, A, A, with the moved block last.
    const auto place = to == count ? findStep(siblings, {step.kind, to - 1}) + 1 : findStep(siblings, {step.kind, to});
    if (place <= moved)
        std::rotate(place, moved, moved + 1);
    else
        std::rotate(moved, moved + 1, place);
    finishEdit({parentOf(address)});
    return true;
}

bool LevelData::setValue(const LevelAddress& address, const QString& id, const QString& value) {
    LevelBlock* found = changeableBlock(address);
    if (!found || !found->pairs.containsProperty(id))
        return false;
    if (found->pairs.value(id) != value) {
        found->pairs.setValue(id, value);
        finishEdit({address, id});
    }
    return true;
}

bool LevelData::setValueUndoably(const LevelAddress& address, const QString& id, const QString& value) {
    const LevelBlock* found = block(address);
    // The old value must be recorded before `setValue` overwrites it. The record names the block
    // by its key, because its address shifts when siblings come or go. Without an owner object the
    // value still changes, but without history.
    if (found && ownerObject() && found->pairs.containsProperty(id) && found->pairs.value(id) != value)
        context().record({ownerObject(), LevelValueChanged{found->key.number(), {id, found->pairs.value(id), value}}});
    return setValue(address, id, value);
}

void LevelData::setBlocks(Blocks blocks, bool markChanged) {
    if (blocks == m_blocks)
        return;
    m_blocks = std::move(blocks);
    finishEdit({}, markChanged);
}

void LevelData::editBlocks(const std::function<void(Blocks&)>& edit) {
    edit(m_blocks);
    finishEdit({});
}

const PropertyList& LevelData::addedProperties() const {
    if (!m_flat) {
        m_flat.emplace();
        for (const LevelBlock& top : m_blocks)
            top.appendPairsTo(*m_flat);
    }
    return *m_flat;
}

void LevelData::setAddedProperties(PropertyList addedProperties) {
    Blocks parsed = LevelBlock::fromPairs(addedProperties, definitions());
    handKeysOver(m_blocks, parsed);
    setBlocks(std::move(parsed), false);
}

void LevelData::finishEdit(const LevelChange& change, bool markChanged) {
    // Both caches are dropped before the signal, so a listener that reads the data gets the new
    // state. A change below the first level leaves the order there as it was, and `m_positions`
    // still holds.
    m_flat.reset();
    if (change.address.isEmpty())
        m_positions.clear();
    if (markChanged)
        setProjectModified();
    emit changed(change);
}

} // namespace tessarine::level
