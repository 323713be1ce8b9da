#pragma once

#include "viewer/games/hiddenobject/list/ListEntry.h"
#include "viewer/games/hiddenobject/list/ListSettings.h"

#include <map>

namespace tessarine::viewer {
class GHiddenObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

/// Keeps a list's table in step with the game: gives objects their cells, counts down, crosses out and removes them.
class ListCells {
public:
    ListCells(const GObject& list, const ListSettings& settings) : m_list(list), m_settings(settings) {}

    /// Starts afresh on an empty table, or on none.
    void reset(GTable* table);
    /// Names an object in a new cell, in that of its equals, or again in the one that it had.
    void give(GHiddenObject& object);
    /// Brings the object's cell into view and gives its place in the table. There must be a table.
    [[nodiscard]] GVec2f reveal(const GHiddenObject& object);
    void markFound(GHiddenObject& object);
    /// The found object has arrived. False when its cell stays for now.
    bool release(GHiddenObject& object);
    void advanceFades(float dt);

private:
    using Key = std::pair<std::string, int>;
    struct GColorChangingCell {
        CellRef cell;
        IGColor from;
        float elapsed = 0;
    };

    [[nodiscard]] std::shared_ptr<ListEntry> addEntry(const Key& key);
    void reopen(ListEntry& entry);
    void showCount(const ListEntry& entry) const;
    void crossOut(const ListEntry& entry, const GHiddenObject& object);
    [[nodiscard]] std::optional<IGColor> colour(std::string_view key) const;

    const GObject& m_list;
    const ListSettings& m_settings;
    Handle<GTable> m_table;
    std::map<Key, std::shared_ptr<ListEntry>> m_shared;
    std::vector<GColorChangingCell> m_fades;
};

} // namespace tessarine::viewer::hidden
