#pragma once

#include "project/model/special/ObjectStat.h"

namespace tessarine::level {

/// The events of a statistics object as a tree: groups, their events and the events' params. The blocks are the only
/// copy of the data; all that is kept here is the order of the groups, with those that have no event yet.
class StatEvents {
public:
    static constexpr int kNone = -1;

    /// A group by its row, an event by its index among all events, a param by its index in its event.
    struct Item {
        int group = kNone;
        int event = kNone;
        int param = kNone;

        enum class Kind { Root, Group, Event, Param };
        [[nodiscard]] Kind kind() const;
        /// Of an event or a param; else empty.
        [[nodiscard]] SpecialAddress address() const;
        bool operator==(const Item&) const = default;
    };

    struct Group {
        int id = 0;
        /// Ascending.
        std::vector<int> events;
    };

    enum class NameCheck { Fine, Malformed, NotPositive, Taken };

    explicit StatEvents(SpecialData& data);

    /// Reads the groups again. It is due after every change of the data but that of a value.
    void regroup();
    /// Stores the events group by group, and every other block behind them.
    void storeInTreeOrder();

    [[nodiscard]] const std::vector<Group>& groups() const { return m_groups; }
    [[nodiscard]] int childCount(const Item& parent) const;
    [[nodiscard]] Item child(const Item& parent, int row) const;
    [[nodiscard]] int rowOf(const Item& item) const;
    /// The event or param at that address; the root for any other.
    [[nodiscard]] Item itemAt(const SpecialAddress& address) const;
    /// A group's number or the name of an event or param.
    [[nodiscard]] QString name(const Item& item) const;

    [[nodiscard]] NameCheck checkName(const Item& item, const QString& name) const;
    [[nodiscard]] NameCheck checkNewName(const Item& parent, const QString& name) const;
    /// These take a name that has passed its check.
    void rename(const Item& item, const QString& name);
    Item add(const Item& parent, const QString& name);
    void remove(const Item& item);

    /// Whether `parent` is a group and `item` an event, or an event and a param.
    [[nodiscard]] static bool accepts(const Item& parent, const Item& item);
    /// Moves items that `parent` accepts before its child `row`. Gives the first of them.
    Item move(const QList<Item>& items, const Item& parent, int row);

    /// Only an event or a param can be pasted, and only for as long as it exists.
    void copy(const Item& item);
    [[nodiscard]] bool canPaste(const Item& parent) const;
    /// Appends a copy under a name that is free. Gives it, or the parent when there is nothing to paste.
    Item paste(const Item& parent);

private:
    [[nodiscard]] NameCheck check(const Item& item, const QString& name) const;
    [[nodiscard]] Item copiedItem() const;
    /// Puts the items and then the `fresh` blocks before the child `row` of the parent. Gives the first of them.
    Item place(const Item& parent, int row, const QList<Item>& items, SpecialData::Blocks fresh);
    void sortBlocks(SpecialData::Blocks& blocks) const;

    SpecialData& m_data;
    std::vector<Group> m_groups;
    /// By event, the row of its group.
    std::vector<int> m_groupRows;
    qint64 m_copiedKey = 0;
};

} // namespace tessarine::level
