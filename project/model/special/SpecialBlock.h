#pragma once

#include "project/model/PropertyList.h"
#include "project/model/types/PropertyDef.h"

#include <vector>

namespace tessarine::level {

/// Tells a block from all others for as long as it lives, wherever it is moved. A copy is another block.
class BlockKey {
public:
    BlockKey() = default;
    BlockKey(const BlockKey&) {}
    BlockKey(BlockKey&&) noexcept = default;
    BlockKey& operator=(const BlockKey&) { return *this = BlockKey(); }
    BlockKey& operator=(BlockKey&&) noexcept = default;

    /// Above 0.
    [[nodiscard]] qint64 number() const { return m_number; }

private:
    [[nodiscard]] static qint64 nextNumber();

    qint64 m_number = nextNumber();
};

/// One record of special data, with the records nested in it.
struct SpecialBlock {
    /// The id of its "add" definition.
    QString kind;
    PropertyList pairs;
    std::vector<SpecialBlock> children;
    BlockKey key;

    /// Compares the content, not the keys.
    bool operator==(const SpecialBlock& other) const;

    /// The definition's name under `nameKey`, unless that is empty, then the default of each of its properties. The
    /// properties of a group stand among the others, without markers.
    [[nodiscard]] static SpecialBlock fromDefinition(const QString& kind, const PropertyDef& def,
                                                     const QString& nameKey);

    /// The flat form: (kind, "b"), the pairs, the children, (kind, "e").
    [[nodiscard]] PropertyList toPairs() const;
    void appendPairsTo(PropertyList& flat) const;
    /// The blocks of a flat list. Pairs outside any block are dropped. With the `definitions` of the
    /// first level, no value "b" is ever mistaken for a marker.
    [[nodiscard]] static std::vector<SpecialBlock> fromPairs(const PropertyList& pairs,
                                                             const PropertyDefList& definitions = {});
};

/// The `index`-th of the blocks of one kind in a parent.
struct SpecialStep {
    QString kind;
    int index = 0;
    bool operator==(const SpecialStep&) const = default;
};

/// The way to a block, from the first level down. The empty address is the parent of the first level.
using SpecialAddress = QList<SpecialStep>;

/// Whether `inner` is `outer` or leads through it.
[[nodiscard]] bool liesWithin(const SpecialAddress& inner, const SpecialAddress& outer);

} // namespace tessarine::level
