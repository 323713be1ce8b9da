#pragma once

#include "project/model/items/PropertyOwner.h"
#include "project/model/special/SetupTraits.h"
#include "project/model/special/SpecialBlock.h"

#include <functional>
#include <optional>

namespace tessarine::level {

/// What an edit of special data has changed.
struct SpecialChange {
    /// The block whose value has changed, or else the one below which anything may have.
    SpecialAddress address;
    /// Empty unless only this value has changed.
    QString valueId;

    [[nodiscard]] bool isOfValue() const { return !valueId.isEmpty(); }
};

/// The special data of a scene object, whatever its setup: a tree of blocks. `addedProperties` is the tree's flat form.
/// An edit marks the change and emits `changed`, and records no history unless it says so. An address that leads
/// nowhere reads as empty and changes nothing. Blocks are built from the catalogue, so the data must belong to its
/// object by then.
class SpecialData : public PropertyOwner {
    Q_OBJECT

public:
    using Blocks = std::vector<SpecialBlock>;

    SpecialData(ModelContext& context, const SetupTraits& traits);

    /// A copy that belongs to no object yet.
    [[nodiscard]] std::unique_ptr<SpecialData> clone() const;
    [[nodiscard]] const SetupTraits& traits() const { return m_traits; }
    /// Whether the user has changed it since it was made or read.
    [[nodiscard]] bool isEdited() const { return m_edited; }

    /// The blocks of the first level. What this and the other look-ups give is valid until the next edit.
    [[nodiscard]] const Blocks& blocks() const { return m_blocks; }
    [[nodiscard]] const SpecialBlock* block(const SpecialAddress& address) const;
    [[nodiscard]] std::vector<const SpecialBlock*> children(const SpecialAddress& parent, const QString& kind) const;
    using PropertyOwner::value;
    [[nodiscard]] QString value(const SpecialAddress& address, const QString& id) const;
    [[nodiscard]] QString blockName(const SpecialAddress& address) const { return value(address, nameKey(address)); }
    [[nodiscard]] const QString& nameKey(const SpecialAddress& address) const {
        return m_traits.nameKeyBelow(address.size() - 1);
    }
    /// Where the block with that key's number is now; empty when it is gone. Walks the whole tree.
    [[nodiscard]] SpecialAddress addressOf(qint64 key) const;

    /// The definition of the blocks that these kinds lead to, outermost first; else `undefinedDef()`.
    [[nodiscard]] const PropertyDef& definition(const QStringList& kinds) const;
    [[nodiscard]] const PropertyDef& definition(const SpecialAddress& address) const;
    /// The definitions of the kinds of block that may lie directly under `parent`, of which only the kinds count.
    [[nodiscard]] std::vector<const PropertyDef*> kindsBelow(const SpecialAddress& parent) const;
    /// A block with the defaults of `kind` under `parent`, not yet added.
    [[nodiscard]] SpecialBlock createBlock(const SpecialAddress& parent, const QString& kind) const;

    /// Adds a block before the `position`-th of its kind, or last in the parent when there is none such.
    std::optional<SpecialAddress> add(const SpecialAddress& parent, const QString& kind, int position = -1);
    std::optional<SpecialAddress> insert(const SpecialAddress& parent, SpecialBlock block, int position = -1);
    bool remove(const SpecialAddress& address);
    /// Moves a block before the `to`-th of its kind, counted before the move; their number puts it after the last.
    bool move(const SpecialAddress& address, int to);
    bool rename(const SpecialAddress& address, const QString& name) {
        return setValue(address, nameKey(address), name);
    }
    /// False when the block has no such pair.
    bool setValue(const SpecialAddress& address, const QString& id, const QString& value);
    /// The same as a step of the history, which follows the block wherever it is moved.
    bool setValueUndoably(const SpecialAddress& address, const QString& id, const QString& value);
    /// For an undo or a redo, which editors must tell apart from what is typed in them.
    void playValue(const SpecialAddress& address, const QString& id, const QString& value);
    /// Replaces the whole tree. A reader passes false, and nothing is marked.
    void setBlocks(Blocks blocks, bool markChanged = true);
    /// Lets `edit` rearrange the tree in place, as one edit. Blocks that it moves keep their keys.
    void editBlocks(const std::function<void(Blocks&)>& edit);

    [[nodiscard]] const PropertyList& addedProperties() const override;
    /// For remapping: the blocks keep their keys by position. Marks nothing, but emits `changed`.
    void setAddedProperties(PropertyList addedProperties) override;

signals:
    void changed(const tessarine::level::SpecialChange& change);
    /// An undo or a redo has changed a value of this block.
    void valuePlayed(const tessarine::level::SpecialAddress& address);

private:
    [[nodiscard]] SpecialBlock* changeableBlock(const SpecialAddress& address);
    /// The blocks directly under `parent`, or null.
    [[nodiscard]] Blocks* blocksBelow(const SpecialAddress& parent);
    void finishEdit(const SpecialChange& change, bool markChanged = true);

    const SetupTraits& m_traits;
    Blocks m_blocks;
    bool m_edited = false;
    // Both are made when they are asked for, so that an edit of a value costs the same in a tree of any size.
    mutable std::optional<PropertyList> m_flat;
    /// By kind, where the blocks of the first level stand.
    mutable QHash<QString, std::vector<int>> m_positions;
};

} // namespace tessarine::level
