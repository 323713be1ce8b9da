#pragma once

#include "viewer/games/gemslider/rules/Palette.h"

#include <optional>

namespace tessarine::viewer::gemslider {

/// What the four launchpads offer: colours that change after some turns, alone or in groups, or a bonus for one shot.
class Launchpads {
public:
    Launchpads(const std::array<int, kSides.size()>& periods, const std::array<std::vector<Side>, 2>& syncGroups,
               const Palette& palette);

    [[nodiscard]] Kind offer(Side side) const { return m_bonus.value_or(m_pads[side].color); }
    /// The turns until the colour changes.
    [[nodiscard]] int countdown(Side side) const { return m_pads[side].countdown; }
    [[nodiscard]] int period(Side side) const { return m_pads[side].period; }

    /// Until the end of the next turn.
    void loadBonus(Kind bonus) { m_bonus = bonus; }
    void endTurn(bool productive);

private:
    struct Pad {
        Kind color;
        int period;
        int countdown;
    };

    void recolor(const std::vector<Side>& group, Kind color);

    const Palette& m_palette;
    std::array<Pad, kSides.size()> m_pads{};
    /// A launchpad outside the sync groups is a group of its own. The first of a group leads it.
    std::vector<std::vector<Side>> m_groups;
    std::optional<Kind> m_bonus;
};

} // namespace tessarine::viewer::gemslider
