/*
 * Turns a flat list of pairs into a tree of blocks and back. The parser goes through the list with
 * one shared position, so a nested fill continues where its parent stopped, and the parent resumes
 * after the child's end marker. Definitions decide which pairs open a block; without one, the
 * parser looks ahead for the end marker. Writing puts a block's pairs before its children, so a
 * list that mixed them comes back in another order.
 */
#include "project/model/special/SpecialBlock.h"

#include <algorithm>
#include <atomic>

namespace tessarine::level {
namespace {

/// Deeper markers are taken as plain pairs, so that foreign bytes on the clipboard cannot exhaust the stack.
constexpr int kMaxDepth = 64;

void appendDefaults(const PropertyDefList& definitions, PropertyList& pairs) {
    for (const PropertyDef& def : definitions) {
        // A group's members join the same list. "Add" definitions describe child blocks, so they
        // give no pair. An id that is already there keeps its first value.
        if (def.code == PropertyTypeCode::Group)
            appendDefaults(def.children, pairs);
        else if (def.code != PropertyTypeCode::Add && !pairs.containsProperty(def.id))
            pairs.append({def.id, def.value});
    }
}

class PairParser {
public:
    explicit PairParser(const PropertyList& pairs) : m_pairs(pairs) {}

    /// Reads up to and including the end marker of `block`.
    void fill(SpecialBlock& block, const PropertyDefList& definitions, int depth = 0) {
        // If the list ends before the end marker, the open blocks simply close with what they
        // have. An end marker of another kind is kept as a plain pair.
        while (m_next < m_pairs.size()) {
            const Property& pair = m_pairs[m_next++];
            if (pair.id == block.kind && pair.value == kBlockEnd)
                return;
            const PropertyDef* def = definitions.find(pair.id);
            // The reference to the new child stays valid during the recursion, which adds only to
            // that child's own lists.
            if (depth < kMaxDepth && opensBlock(pair, def, block.kind))
                fill(block.children.emplace_back(SpecialBlock{pair.id}), (def ? *def : undefinedDef()).children,
                     depth + 1);
            else
                block.pairs.append(pair);
        }
    }

private:
    [[nodiscard]] bool opensBlock(const Property& pair, const PropertyDef* def, const QString& parentKind) const {
        // A block may itself be named "b", so a name pair must not count as a begin marker.
        if (pair.value != kBlockBegin || pair.id == "nm" || pair.id == "_nm_")
            return false;
        if (def)
            return def->code == PropertyTypeCode::Add;
        // Whichever end marker comes first decides. For x = "b" inside a block p, meeting (x, "e")
        // first makes x a block, while meeting (p, "e") first leaves it a plain value.
        for (int index = m_next; index < m_pairs.size(); ++index) {
            const Property& later = m_pairs[index];
            if (later.value == kBlockEnd && (later.id == pair.id || later.id == parentKind))
                return later.id == pair.id;
        }
        return false;
    }

    const PropertyList& m_pairs;
    int m_next = 0;
};

} // namespace

// A list that grows would otherwise copy its blocks, and so change their keys.
static_assert(std::is_nothrow_move_constructible_v<SpecialBlock>);

qint64 BlockKey::nextNumber() {
    // Starts at 0, so the first key is 1. Being atomic, it gives different numbers to blocks made
    // on different threads.
    static std::atomic<qint64> last;
    return ++last;
}

bool SpecialBlock::operator==(const SpecialBlock& other) const {
    return kind == other.kind && pairs == other.pairs && children == other.children;
}

SpecialBlock SpecialBlock::fromDefinition(const QString& kind, const PropertyDef& def, const QString& nameKey) {
    SpecialBlock block{kind};
    if (!nameKey.isEmpty())
        block.pairs.append({nameKey, def.name});
    appendDefaults(def.children, block.pairs);
    return block;
}

PropertyList SpecialBlock::toPairs() const {
    PropertyList flat;
    appendPairsTo(flat);
    return flat;
}

void SpecialBlock::appendPairsTo(PropertyList& flat) const {
    flat.append({kind, kBlockBegin});
    for (const Property& pair : pairs)
        flat.append(pair);
    for (const SpecialBlock& child : children)
        child.appendPairsTo(flat);
    flat.append({kind, kBlockEnd});
}

std::vector<SpecialBlock> SpecialBlock::fromPairs(const PropertyList& pairs, const PropertyDefList& definitions) {
    SpecialBlock root;
    PairParser(pairs).fill(root, definitions);
    // A member is not moved out by a plain return; a copy would give every block a new key.
    return std::move(root.children);
}

bool liesWithin(const SpecialAddress& inner, const SpecialAddress& outer) {
    // The size is tested first, as std::equal would otherwise read past the end of a shorter inner
    // address.
    return inner.size() >= outer.size() && std::equal(outer.begin(), outer.end(), inner.begin());
}

} // namespace tessarine::level
