#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/gemslider/rules/Gems.h"

#include <set>

namespace tessarine::viewer::gemslider {

/// The colours that are still in play. With none left, the first colour is drawn.
class Palette {
public:
    Palette(int colorCount, Random& random);

    /// Any other kind than a colour is ignored.
    void add(Kind kind);
    [[nodiscard]] bool has(Kind kind) const { return m_colors.contains(kind); }
    /// Drops the colours that no gem of the board has, and tells whether there were any.
    bool removeSpareColors(const GemGrid& grid);

    /// Ascending.
    [[nodiscard]] std::vector<Kind> getPresentColors() const;
    [[nodiscard]] Kind randomColor() const { return randomOtherColor(Kind::None); }
    /// Gives `current` only when there is no other.
    [[nodiscard]] Kind randomOtherColor(Kind current) const;

private:
    std::set<Kind> m_colors;
    Random& m_random;
};

} // namespace tessarine::viewer::gemslider
