#pragma once

#include "viewer/games/puzzles/patchwork/portion/Portion.h"

namespace tessarine::viewer::patchwork {

/// The part of the screen over which a patchwork's portions are mixed.
class MixArea {
public:
    explicit MixArea(GObject& patchwork) : m_patchwork(patchwork) {}

    void measure();

    /// Gives each portion a target anywhere within a screen of its place.
    void scatter(const Portions& portions) const;
    /// Gives each portion a target in the area, or its own place at another angle, as the settings say.
    void mix(const Portions& portions, const PatchworkSettings& settings) const;
    /// The move that brings a group back into the area.
    [[nodiscard]] GVec2f correctionFor(const Portions& group) const;

private:
    /// The move, in the patchwork's coordinates, that brings a box on the screen into the area.
    [[nodiscard]] GVec2f moveInto(GVec2f start, GVec2f end) const;
    [[nodiscard]] float randomWithin(int range) const;

    GObject& m_patchwork;
    /// Its corners on the screen.
    GVec2f m_start;
    GVec2f m_end;
};

} // namespace tessarine::viewer::patchwork
