#pragma once

#include "viewer/base/Math.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

/// A ring of knots joined by straight or Catmull-Rom stretches. End knots break it into open pieces.
class GSpline {
public:
    struct Knot {
        enum class Kind { Inner = 0, End = 2 };

        GVec2f pos;
        Kind kind = Kind::Inner;
        /// 1 makes the stretch after this knot a curve.
        int smooth = 1;
    };

    virtual ~GSpline() = default;
    virtual void add(Knot knot) { m_knots.push_back(knot); }
    virtual void clear() { m_knots.clear(); }
    [[nodiscard]] const std::vector<Knot>& knots() const { return m_knots; }
    [[nodiscard]] int count() const { return static_cast<int>(m_knots.size()); }

    /// The count, then kind, smooth, x and y of each knot: 32 bits each, little-endian.
    [[nodiscard]] std::string save() const;
    /// Appends saved knots; false, with nothing added, when the bytes are cut short.
    bool load(std::string_view bytes);

protected:
    std::vector<Knot> m_knots;
};

/// An open path through points. Without knots it evaluates to (0, 0).
class GBreakedSpline : public GSpline {
public:
    struct Place {
        GVec2f pos;
        /// How far beyond the end of the first piece the distance reaches.
        float remaining = 0;
    };

    /// How the distance grows from one knot to the next: like the curve's own number, or like the way along the curve.
    enum class Pace { Knots, Even };

    void add(Knot knot) override;
    void clear() override;
    /// From x, y, x, y and so on.
    void setPoints(std::span<const float> coordinates);
    void fromString(std::string_view text);

    /// `t` counts knots and wraps around the ring.
    [[nodiscard]] GVec2f pointAt(float t) const;
    /// Not normalised.
    [[nodiscard]] GVec2f tangentAt(float t) const;
    /// Of the first piece. Here and in `pointAtDistance` a curve is as long as its chord.
    [[nodiscard]] float length() const;
    [[nodiscard]] Place pointAtDistance(float distance, Pace pace = Pace::Knots) const;
    /// Moves, turns and scales the path so that it runs from one point to another.
    void fitBetween(GVec2f from, GVec2f to);

    /// Points before the first knot and after the last, toward which `pointAtDistance` bends the two ends.
    std::optional<GVec2f> leadIn;
    std::optional<GVec2f> leadOut;
};

} // namespace tessarine::viewer
