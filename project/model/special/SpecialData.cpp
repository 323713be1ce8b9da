/*
 * Holds special data as a tree of blocks and edits it through addresses, whose indexes count only
 * siblings of the same kind. Edits end in finishEdit, which drops the cached flat list, drops the
 * first-level positions where needed and emits the change. Inserting, removing or moving blocks
 * can make an address lead elsewhere; a block's key stays with it, and addressOf turns that into
 * the current address. Loading from pairs matches new blocks to old ones to carry the keys over.
 */
#include "project/model/special/SpecialData.h"

#include "project/model/ModelEdit.h"

#include <QRandomGenerator>

#include <algorithm>
#include <limits>

namespace tessarine::level {
namespace {

using Blocks = SpecialData::Blocks;

/// The end of the list when there is no such block.
template <typename List>
auto findStep(List& blocks, const SpecialStep& step) {
    int seen = 0;
    // The counter rises only where the kind matches: among kinds a, b, a, the step {a, 1} finds
    // the third block. A negative index finds nothing.
    return std::ranges::find_if(
        blocks, [&](const SpecialBlock& block) { return block.kind == step.kind && seen++ == step.index; });
}

SpecialAddress parentOf(const SpecialAddress& address) {
    return address.mid(0, address.size() - 1);
}

int countKind(Blocks::const_iterator first, Blocks::const_iterator last, const QString& kind) {
    return static_cast<int>(std::ranges::count(first, last, kind, &SpecialBlock::kind));
}

SpecialAddress addressIn(const Blocks& blocks, qint64 key) {
    for (auto block = blocks.begin(); block != blocks.end(); ++block) {
        // A non-empty address from below means that the key lies under this block, whose own step
        // then goes in front. The index is the number of blocks of its kind before it. An unknown
        // key ends in the empty address.
        const SpecialAddress below = addressIn(block->children, key);
        if (block->key.number() == key || !below.isEmpty())
            return SpecialAddress{{block->kind, countKind(blocks.begin(), block, block->kind)}} + below;
    }
    return {};
}

void collectKinds(const PropertyDefList& definitions, std::vector<const PropertyDef*>& kinds) {
    for (const PropertyDef& def : definitions) {
        if (def.code == PropertyTypeCode::Add)
            kinds.push_back(&def);
        else if (def.code == PropertyTypeCode::Group)
            collectKinds(def.children, kinds);
    }
}

void handKeysOver(Blocks& from, Blocks& to) {
    // Blocks are paired by position alone, whatever their kind; those beyond the shorter list keep
    // the keys they have. Moving a key leaves its number in the source too, so the old blocks are
    // still intact if setBlocks then finds equal content and keeps them.
    for (std::size_t index = 0; index < std::min(from.size(), to.size()); ++index) {
        to[index].key = std::move(from[index].key);
        handKeysOver(from[index].children, to[index].children);
    }
}

} // namespace

SpecialData::SpecialData(ModelContext& context, const SetupTraits& traits)
    : PropertyOwner(context, ItemKind::SpecialData, 0, traits.setupId, traits.name), m_traits(traits) {}

std::unique_ptr<SpecialData> SpecialData::clone() const {
    auto copy = std::make_unique<SpecialData>(context(), m_traits);
    copy->copyDataFrom(*this);
    // Copied blocks get keys of their own, so a key from the source finds nothing in the clone.
    copy->m_blocks = m_blocks;
    return copy;
}

const SpecialBlock* SpecialData::block(const SpecialAddress& address) const {
    if (address.isEmpty())
        return nullptr;
    // Maps each kind to the places of its first-level blocks, built on the first lookup after they
    // were dropped: kinds a, b, a give a: 0, 2 and b: 1. Deeper levels are searched one by one.
    if (m_positions.isEmpty()) {
        for (int position = 0; position < std::ssize(m_blocks); ++position)
            m_positions[m_blocks[position].kind].push_back(position);
    }
    const SpecialStep& top = address.first();
    const auto positions = m_positions.constFind(top.kind);
    if (positions == m_positions.cend() || top.index < 0 || top.index >= std::ssize(*positions))
        return nullptr;

    const SpecialBlock* found = &m_blocks[(*positions)[top.index]];
    for (int depth = 1; found && depth < address.size(); ++depth) {
        const auto child = findStep(found->children, address[depth]);
        found = child == found->children.end() ? nullptr : &*child;
    }
    return found;
}

SpecialBlock* SpecialData::changeableBlock(const SpecialAddress& address) {
    // The blocks belong to this non-const object, so the cast only undoes the const that block()
    // adds. Whoever changes the result must call finishEdit afterwards.
    return const_cast<SpecialBlock*>(block(address));
}

Blocks* SpecialData::blocksBelow(const SpecialAddress& parent) {
    if (parent.isEmpty())
        return &m_blocks;
    SpecialBlock* found = changeableBlock(parent);
    return found ? &found->children : nullptr;
}

std::vector<const SpecialBlock*> SpecialData::children(const SpecialAddress& parent, const QString& kind) const {
    const SpecialBlock* outer = block(parent);
    // block() gives null both for the first level and for a missing block; only the latter has no
    // children to list.
    if (!outer && !parent.isEmpty())
        return {};
    std::vector<const SpecialBlock*> found;
    for (const SpecialBlock& child : outer ? outer->children : m_blocks) {
        if (child.kind == kind)
            found.push_back(&child);
    }
    return found;
}

SpecialAddress SpecialData::addressOf(qint64 key) const {
    return addressIn(m_blocks, key);
}

QString SpecialData::value(const SpecialAddress& address, const QString& id) const {
    const SpecialBlock* found = block(address);
    return found ? found->pairs.value(id) : QString();
}

const PropertyDef& SpecialData::definition(const QStringList& kinds) const {
    const PropertyDef* def = nullptr;
    for (const QString& kind : kinds) {
        def = (def ? def->children : definitions()).find(kind);
        if (!def)
            break;
    }
    return def ? *def : undefinedDef();
}

const PropertyDef& SpecialData::definition(const SpecialAddress& address) const {
    QStringList kinds;
    for (const SpecialStep& step : address)
        kinds.append(step.kind);
    return definition(kinds);
}

std::vector<const PropertyDef*> SpecialData::kindsBelow(const SpecialAddress& parent) const {
    std::vector<const PropertyDef*> kinds;
    // An empty address would give the undefined definition, so the first level takes its kinds
    // from definitions() directly.
    collectKinds(parent.isEmpty() ? definitions() : definition(parent).children, kinds);
    return kinds;
}

SpecialBlock SpecialData::createBlock(const SpecialAddress& parent, const QString& kind) const {
    const PropertyDef& def = definition(parent + SpecialAddress{{kind}});
    SpecialBlock block = SpecialBlock::fromDefinition(kind, def, m_traits.nameKeyBelow(parent.size()));
    for (Property& pair : block.pairs) {
        const PropertyDef* member = def.children.find(pair.id);
        // A start value replaces the default that fromDefinition has set. For kNewNumber it is a
        // random number from 1 to 2147483646, as bounded() leaves out its upper end.
        if (member && member->start == kNewNumber)
            pair.value = QString::number(QRandomGenerator::system()->bounded(1, std::numeric_limits<int>::max()));
        else if (member && !member->start.isEmpty())
            pair.value = member->start;
    }
    return block;
}

std::optional<SpecialAddress> SpecialData::add(const SpecialAddress& parent, const QString& kind, int position) {
    return insert(parent, createBlock(parent, kind), position);
}

std::optional<SpecialAddress> SpecialData::insert(const SpecialAddress& parent, SpecialBlock block, int position) {
    Blocks* siblings = blocksBelow(parent);
    if (!siblings)
        return std::nullopt;
    // The new block goes before the one that now has this index in its kind, or at the end of the
    // whole list if there is none. Among a, b, a, inserting an a at 1 puts it third with address
    // {a, 1}; at -1 or 5 it comes last with {a, 2}. The address is worked out first, since the
    // insertion invalidates the iterator and the block is moved from.
    const auto place = findStep(*siblings, {block.kind, position});
    const SpecialAddress address =
        parent + SpecialAddress{{block.kind, countKind(siblings->begin(), place, block.kind)}};
    siblings->insert(place, std::move(block));
    finishEdit({parent});
    return address;
}

bool SpecialData::remove(const SpecialAddress& address) {
    if (!block(address))
        return false;
    // The block was found, so the address has a last step and its parent list exists.
    Blocks& siblings = *blocksBelow(parentOf(address));
    siblings.erase(findStep(siblings, address.last()));
    finishEdit({parentOf(address)});
    return true;
}

bool SpecialData::move(const SpecialAddress& address, int to) {
    if (!block(address))
        return false;
    Blocks& siblings = *blocksBelow(parentOf(address));
    const SpecialStep& step = address.last();
    const int count = countKind(siblings.begin(), siblings.end(), step.kind);
    if (to < 0 || to > count)
        return false;
    // The target is a gap counted before the move. With three blocks the gaps are 0 to 3, and
    // block 1 already lies between gaps 1 and 2.
    if (to == step.index || to == step.index + 1)
        return true;

    const auto moved = findStep(siblings, step);
    // The last gap has no block behind it, so it is found as the place after the last block of
    // this kind.
    const auto place = to == count ? findStep(siblings, {step.kind, to - 1}) + 1 : findStep(siblings, {step.kind, to});
    // Rotating shifts what lies between by one place, blocks of other kinds included, and moves
    // blocks rather than copying them, so keys survive. In a, x, a, moving the first a to 2 gives
    // x, a, a with the first one now last.
    if (place <= moved)
        std::rotate(place, moved, moved + 1);
    else
        std::rotate(moved, moved + 1, place);
    finishEdit({parentOf(address)});
    return true;
}

bool SpecialData::setValue(const SpecialAddress& address, const QString& id, const QString& value) {
    SpecialBlock* found = changeableBlock(address);
    // Only a pair that exists can be set. An equal value also returns true, but emits nothing and
    // marks nothing.
    if (!found || !found->pairs.containsProperty(id))
        return false;
    if (found->pairs.value(id) != value) {
        found->pairs.setValue(id, value);
        finishEdit({address, id});
    }
    return true;
}

bool SpecialData::setValueUndoably(const SpecialAddress& address, const QString& id, const QString& value) {
    const SpecialBlock* found = block(address);
    // Recorded before setValue, while the former value can still be read, and by key, as addresses
    // may shift through other edits. Without an owner object the value is set but not recorded.
    if (found && ownerObject() && found->pairs.containsProperty(id) && found->pairs.value(id) != value)
        context().record(
            {ownerObject(), SpecialValueChanged{found->key.number(), {id, found->pairs.value(id), value}}});
    return setValue(address, id, value);
}

void SpecialData::playValue(const SpecialAddress& address, const QString& id, const QString& value) {
    if (setValue(address, id, value))
        emit valuePlayed(address);
}

void SpecialData::setBlocks(Blocks blocks, bool markChanged) {
    // Keys are not compared, so equal content leaves the present blocks and their keys in place.
    if (blocks == m_blocks)
        return;
    m_blocks = std::move(blocks);
    finishEdit({}, markChanged);
}

void SpecialData::editBlocks(const std::function<void(Blocks&)>& edit) {
    edit(m_blocks);
    // Nothing is compared here, so even an edit that changes nothing marks the project and emits a
    // change.
    finishEdit({});
}

const PropertyList& SpecialData::addedProperties() const {
    if (!m_flat) {
        m_flat.emplace();
        for (const SpecialBlock& top : m_blocks)
            top.appendPairsTo(*m_flat);
    }
    // The reference leads into the cache, so it must not be used after the next edit.
    return *m_flat;
}

void SpecialData::setAddedProperties(PropertyList addedProperties) {
    Blocks parsed = SpecialBlock::fromPairs(addedProperties, definitions());
    handKeysOver(m_blocks, parsed);
    setBlocks(std::move(parsed), false);
}

void SpecialData::finishEdit(const SpecialChange& change, bool markChanged) {
    // The caches go before the signal, so that a receiver reading the data gets the new state.
    m_flat.reset();
    // Positions cover only the first level, and its blocks shift only in changes reported with the
    // empty address. An edit inside {a, 0} leaves them valid.
    if (change.address.isEmpty())
        m_positions.clear();
    if (markChanged) {
        m_edited = true;
        setProjectModified();
    }
    emit changed(change);
}

} // namespace tessarine::level
