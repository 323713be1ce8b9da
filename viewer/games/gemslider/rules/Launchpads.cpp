/*
 * Ties the colours offered by the four sides to their countdowns. The constructor sorts the sides
 * into groups that share a colour, and endTurn counts down and recolours whole groups. The front
 * side decides for its group, so no group may be empty.
 */
#include "viewer/games/gemslider/rules/Launchpads.h"

#include <algorithm>

namespace tessarine::viewer::gemslider {

Launchpads::Launchpads(const std::array<int, kSides.size()>& periods,
                       const std::array<std::vector<Side>, 2>& syncGroups, const Palette& palette)
    : m_palette(palette) {
    std::ranges::copy_if(syncGroups, std::back_inserter(m_groups), [](const auto& group) { return !group.empty(); });
    for (const Side side : kSides) {
        m_pads[side] = {Kind::None, periods[side], periods[side]};
        if (std::ranges::none_of(syncGroups, [side](const auto& group) { return std::ranges::count(group, side) > 0; }))
            m_groups.push_back({side});
    }
    for (const std::vector<Side>& group : m_groups)
        recolor(group, palette.randomColor());
}

void Launchpads::recolor(const std::vector<Side>& group, Kind color) {
    for (const Side side : group)
        m_pads[side].color = color;
}

void Launchpads::endTurn(bool productive) {
    m_bonus.reset();
    for (Pad& pad : m_pads) {
        // With a period of 3, unproductive turns count 3, 2, 1, 0 and then 3 again. A productive
        // turn holds the count at 1, which puts the colour change off.
        if (pad.countdown <= 0)
            pad.countdown = pad.period;
        else if (pad.countdown > 1 || !productive)
            --pad.countdown;
    }
    for (const std::vector<Side>& group : m_groups) {
        const Pad& leader = m_pads[group.front()];
        // A colour that has left the palette is replaced without waiting for the countdown.
        if (leader.countdown == 0 || !m_palette.has(leader.color))
            recolor(group, m_palette.randomOtherColor(leader.color));
    }
}

} // namespace tessarine::viewer::gemslider
