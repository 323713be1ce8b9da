#pragma once

#include "viewer/games/puzzles/patchwork/portion/Portion.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::patchwork {

/// The table in which a patchwork's portions wait. Without one, portions stay where they are put in.
class Tray {
public:
    explicit Tray(const PatchworkSettings& settings) : m_settings(settings) {}

    /// The table is empty, or null.
    void use(GTable* table);
    [[nodiscard]] GTable* table() const { return m_table; }

    /// Into the cell under it, or else behind the others.
    void putIn(Portion& portion);
    /// Makes a portion that is in the table a child of the patchwork again, where it is seen.
    void takeOut(Portion& portion);

    /// Makes a portion as large as a cell at most.
    [[nodiscard]] float fitScale(const Portion& portion) const;
    void shrinkIfNear(Portion& portion) const;
    /// Whether the portion's origin lies in the part of the table that is seen.
    [[nodiscard]] bool isOver(const Portion& portion) const;
    /// Whether a portion that is put down belongs in the table: over it, or mostly off the screen.
    [[nodiscard]] bool claims(Portion& portion) const;
    /// Whether a pointer this far from a portion pulls it out rather than scrolls the table.
    [[nodiscard]] bool letsGo(GVec2f pull) const;

private:
    [[nodiscard]] GRectf windowOnScreen() const;

    const PatchworkSettings& m_settings;
    Handle<GTable> m_table;
    int m_count = 0;
    bool m_vertical = false;
};

} // namespace tessarine::viewer::patchwork
