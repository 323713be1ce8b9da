#pragma once

#include "viewer/games/bubbles/rules/shots/GBSPathQuery.h"

namespace tessarine::viewer::bubbles {

/// How the dots of the aim are laid.
struct CursorSettings {
    /// In each segment: at most in the first generation, exactly in the second.
    int dots = 50;
    /// The segments shown after the first; all when negative.
    int extraSegments = 0;

    // Only the second generation has these.

    /// Of the dotted part of a segment; 0 for all of it.
    float length = 0;
    /// By which part of the first gap each further one is longer.
    float gapGrowth = 0;
    float minScale = 0.1F;
    float maxScale = 0.3F;
    int pulseMs = 1000;
};

/// The dotted line that shows where a shot would go.
class GBSCursor {
public:
    struct Dot {
        GVec2f position;
        float scale = 1;
    };

    explicit GBSCursor(const GBSField& field) : m_field(field), m_query(field, GBSPathQuery::Purpose::Prediction) {}

    /// Points straight up and shows nothing until `showDots`.
    void init(GVec2f gun, const CursorSettings& settings);
    /// Counterclockwise, to a whole degree.
    void rotate(int delta);
    /// A point that is not above the gun is ignored. The line is that of a shot at the point.
    void aimAt(GVec2f point);
    /// Lays the line from the bubble that is to be shot.
    void follow(GVec2f bubble);
    /// After a change of the field.
    void changePos();
    void showDots() { m_visible = true; }
    /// One step of the wave that runs along the dots.
    void pulse();

    [[nodiscard]] int angle() const { return m_angle; }
    /// Those to draw.
    [[nodiscard]] std::span<const Dot> dots() const { return m_visible && on ? m_dots : std::span<const Dot>(); }

    /// The switch of "cur_on" and "cur_off".
    bool on = false;

private:
    void layFromEnd(GVec2f from, GVec2f to);
    void layFromStart(GVec2f from, GVec2f to);

    const GBSField& m_field;
    GBSPathQuery m_query;
    CursorSettings m_settings;
    GVec2f m_gun;
    int m_angle = kStraightUp;
    GVec2f m_direction{0, -1};
    bool m_visible = false;
    std::vector<Dot> m_dots;
    /// The dots before the last turn of the aim, whose wave the new ones carry on.
    std::vector<Dot> m_formerDots;
};

/// 256 times the sine of whole degrees, without its fraction.
[[nodiscard]] float tableSine(int degrees);

} // namespace tessarine::viewer::bubbles
