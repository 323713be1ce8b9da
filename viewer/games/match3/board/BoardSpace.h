#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/match3/rules/Grid.h"

namespace tessarine::viewer::match3 {

/// Where a board lies in its scene object. Drawing, input, effects and hints all go by this.
class BoardSpace {
public:
    BoardSpace(GObject& owner, const Grid& grid, bool centred) : m_owner(owner), m_grid(grid), m_centred(centred) {}

    /// What is added to the object's position, before its turn and scale.
    [[nodiscard]] GVec2f pivot() const {
        const GVec2f cells{static_cast<float>(m_grid.columns()), static_cast<float>(m_grid.rows())};
        return m_centred ? cells * (m_grid.pitch() / 2) : GVec2f{};
    }
    /// The point of the board that lies at the origin of the object's own coordinates.
    [[nodiscard]] GVec2f origin() const {
        const GClip& clip = m_owner.clip;
        return clip.hasImage() ? pivot() + GVec2f{clip.getDx(), clip.getDy()} : pivot();
    }
    /// A point of the board as `GObject::localToScreen`, which knows of no pivot, wants it.
    [[nodiscard]] GVec2f anchor(GVec2f point) const {
        return point - origin() + m_owner.GObject::globalToLocal(m_owner.position() + pivot());
    }

private:
    GObject& m_owner;
    const Grid& m_grid;
    bool m_centred;
};

} // namespace tessarine::viewer::match3
