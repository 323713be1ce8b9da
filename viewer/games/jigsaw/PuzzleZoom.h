#pragma once

#include "viewer/core/GObject.h"

#include <algorithm>

namespace tessarine::viewer::jigsaw {

/// Doubles a puzzle's size, and lets the player push it about without uncovering the place where it lay.
class PuzzleZoom {
public:
    /// Takes the object's scale for the one without zoom.
    explicit PuzzleZoom(const GObject& puzzle) : m_scale{puzzle.sx(), puzzle.sy()} {}

    [[nodiscard]] bool isOn() const { return m_on; }
    void toggle(GObject& puzzle) {
        m_on = !m_on;
        if (m_on)
            m_position = designPlace(puzzle);
        const GVec2f scale = m_on ? m_scale * 2 : m_scale;
        puzzle.setScale(scale.x, scale.y);
        puzzle.setPosition(home(puzzle));
    }

    /// Points are in the coordinates of the puzzle's parent.
    void press(GVec2f point) { m_pressPoint = m_lastPoint = point; }
    void pan(GObject& puzzle, GVec2f point) {
        const GVec2f wanted = puzzle.position() + point - std::exchange(m_lastPoint, point) - home(puzzle);
        const GClip& picture = puzzle.clip;
        puzzle.setPosition(home(puzzle) + GVec2f{limit(wanted.x, picture.getDx(), picture.w(), m_scale.x),
                                                 limit(wanted.y, picture.getDy(), picture.h(), m_scale.y)});
    }
    [[nodiscard]] bool hasPannedBeyond(float distance) const {
        const GVec2f way = m_lastPoint - m_pressPoint;
        return m_on && std::max(std::abs(way.x), std::abs(way.y)) > distance;
    }

private:
    /// Its pins may move it meanwhile.
    [[nodiscard]] GVec2f home(const GObject& puzzle) const {
        return m_position + puzzle.position() - designPlace(puzzle);
    }
    /// Without its pins.
    static GVec2f designPlace(const GObject& puzzle) {
        return {toFloat(puzzle.getParam("x")), toFloat(puzzle.getParam("y"))};
    }
    static float limit(float shift, float pivot, float size, float scale) {
        const auto [low, high] = std::minmax({(pivot - size) * scale, pivot * scale});
        return std::max(std::min(shift, high), low);
    }

    GVec2f m_position;
    GVec2f m_scale;
    GVec2f m_pressPoint;
    GVec2f m_lastPoint;
    bool m_on = false;
};

} // namespace tessarine::viewer::jigsaw
