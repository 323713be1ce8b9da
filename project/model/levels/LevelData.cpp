#include "project/model/levels/LevelData.h"

#include <algorithm>

namespace tessarine::level {
namespace {

using Blocks = std::vector<LevelBlock>;

/// The end of the list when there is no such block.
template <typename List>
auto findStep(List& blocks, const LevelStep& step) {
    int seen = 0;
    return std::ranges::find_if(
        blocks, [&](const LevelBlock& block) { return block.kind == step.kind && seen++ == step.index; });
}

/// The blocks directly under `parent`, or null.
template <typename List>
List* childrenOf(List& top, const LevelAddress& parent) {
    List* level = &top;
    for (const LevelStep& step : parent) {
        const auto block = findStep(*level, step);
        if (block == level->end())
            return nullptr;
        level = &block->children;
    }
    return level;
}

LevelAddress parentOf(const LevelAddress& address) {
    return address.mid(0, address.size() - 1);
}

int countKind(Blocks::const_iterator first, Blocks::const_iterator last, const QString& kind) {
    return static_cast<int>(std::ranges::count(first, last, kind, &LevelBlock::kind));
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

const std::vector<LevelBlock>& LevelData::blocks() const {
    if (!m_blocks)
        m_blocks = LevelBlock::fromPairs(addedProperties(), definitions());
    return *m_blocks;
}

const LevelBlock* LevelData::block(const LevelAddress& address) const {
    const Blocks* siblings = address.isEmpty() ? nullptr : childrenOf(blocks(), parentOf(address));
    if (!siblings)
        return nullptr;
    const auto found = findStep(*siblings, address.last());
    return found == siblings->end() ? nullptr : &*found;
}

std::vector<const LevelBlock*> LevelData::children(const LevelAddress& parent, const QString& kind) const {
    std::vector<const LevelBlock*> found;
    if (const Blocks* level = childrenOf(blocks(), parent)) {
        for (const LevelBlock& block : *level) {
            if (block.kind == kind)
                found.push_back(&block);
        }
    }
    return found;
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

LevelBlock LevelData::createBlock(const LevelAddress& parent, const QString& kind) const {
    return LevelBlock::fromDefinition(kind, definition(parent + LevelAddress{{kind}}), m_traits.nameKey);
}

std::optional<LevelAddress> LevelData::add(const LevelAddress& parent, const QString& kind, int position) {
    return insert(parent, createBlock(parent, kind), position);
}

std::optional<LevelAddress> LevelData::insert(const LevelAddress& parent, LevelBlock block, int position) {
    Blocks tree = blocks();
    Blocks* siblings = childrenOf(tree, parent);
    if (!siblings)
        return std::nullopt;
    const auto place = findStep(*siblings, {block.kind, position});
    const LevelAddress address = parent + LevelAddress{{block.kind, countKind(siblings->begin(), place, block.kind)}};
    siblings->insert(place, std::move(block));
    setBlocks(std::move(tree));
    return address;
}

bool LevelData::remove(const LevelAddress& address) {
    if (!block(address))
        return false;
    Blocks tree = blocks();
    Blocks& siblings = *childrenOf(tree, parentOf(address));
    siblings.erase(findStep(siblings, address.last()));
    setBlocks(std::move(tree));
    return true;
}

bool LevelData::move(const LevelAddress& address, int to) {
    if (!block(address))
        return false;
    Blocks tree = blocks();
    Blocks& siblings = *childrenOf(tree, parentOf(address));
    const LevelStep& step = address.last();
    const int count = countKind(siblings.begin(), siblings.end(), step.kind);
    if (to < 0 || to > count)
        return false;

    const auto moved = findStep(siblings, step);
    const auto place = to == count ? findStep(siblings, {step.kind, to - 1}) + 1 : findStep(siblings, {step.kind, to});
    if (place <= moved)
        std::rotate(place, moved, moved + 1);
    else
        std::rotate(moved, moved + 1, place);
    setBlocks(std::move(tree));
    return true;
}

bool LevelData::setValue(const LevelAddress& address, const QString& id, const QString& value) {
    const LevelBlock* found = block(address);
    if (!found || !found->pairs.containsProperty(id))
        return false;
    Blocks tree = blocks();
    findStep(*childrenOf(tree, parentOf(address)), address.last())->pairs.setValue(id, value);
    setBlocks(std::move(tree));
    return true;
}

void LevelData::setBlocks(std::vector<LevelBlock> blocks, bool markChanged) {
    PropertyList flat;
    for (const LevelBlock& block : blocks)
        flat += block.toPairs();
    if (flat == addedProperties())
        return;
    setAddedProperties(std::move(flat));
    m_blocks = std::move(blocks);
    if (markChanged)
        setProjectModified();
    emit changed();
}

} // namespace tessarine::level
