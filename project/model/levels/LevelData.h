#pragma once

#include "project/model/items/PropertyOwner.h"
#include "project/model/levels/LevelBlock.h"
#include "project/model/levels/SetupTraits.h"

#include <optional>

namespace tessarine::level {

/// The special data of a scene object, whatever its setup: a tree of blocks. `addedProperties` is the tree's flat form.
/// An edit marks the change and emits `changed`, but records no history. An address that leads nowhere reads as empty
/// and changes nothing. Blocks are built from the catalogue, so the data must belong to its object by then.
class LevelData : public PropertyOwner {
    Q_OBJECT

public:
    LevelData(ModelContext& context, const SetupTraits& traits);

    /// A copy that belongs to no object yet.
    [[nodiscard]] std::unique_ptr<LevelData> clone() const;
    [[nodiscard]] const SetupTraits& traits() const { return m_traits; }

    /// The blocks of the first level. What this and the other look-ups give is valid until the next edit.
    [[nodiscard]] const std::vector<LevelBlock>& blocks() const;
    [[nodiscard]] const LevelBlock* block(const LevelAddress& address) const;
    [[nodiscard]] std::vector<const LevelBlock*> children(const LevelAddress& parent, const QString& kind) const;
    using PropertyOwner::value;
    [[nodiscard]] QString value(const LevelAddress& address, const QString& id) const;
    [[nodiscard]] QString blockName(const LevelAddress& address) const { return value(address, m_traits.nameKey); }

    /// The definition of the blocks that these kinds lead to, outermost first; else `undefinedDef()`.
    [[nodiscard]] const PropertyDef& definition(const QStringList& kinds) const;
    [[nodiscard]] const PropertyDef& definition(const LevelAddress& address) const;
    /// A block with the defaults of `kind` under `parent`, not yet added.
    [[nodiscard]] LevelBlock createBlock(const LevelAddress& parent, const QString& kind) const;

    /// Adds a block before the `position`-th of its kind, or last in the parent when there is none such.
    std::optional<LevelAddress> add(const LevelAddress& parent, const QString& kind, int position = -1);
    std::optional<LevelAddress> insert(const LevelAddress& parent, LevelBlock block, int position = -1);
    bool remove(const LevelAddress& address);
    /// Moves a block before the `to`-th of its kind, counted before the move; their number puts it after the last.
    bool move(const LevelAddress& address, int to);
    bool rename(const LevelAddress& address, const QString& name) { return setValue(address, m_traits.nameKey, name); }
    /// False when the block has no such pair.
    bool setValue(const LevelAddress& address, const QString& id, const QString& value);
    /// Replaces the whole tree. A reader passes false, and nothing is marked.
    void setBlocks(std::vector<LevelBlock> blocks, bool markChanged = true);

signals:
    void changed();

protected:
    void listsChanged() override { m_blocks.reset(); }

private:
    const SetupTraits& m_traits;
    mutable std::optional<std::vector<LevelBlock>> m_blocks;
};

} // namespace tessarine::level
