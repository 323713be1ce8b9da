#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>

namespace tessarine::viewer {

inline constexpr float kRadiansPerDegree = 0.017453292F;
/// In degrees.
inline constexpr int kFullTurn = 360;
inline constexpr int kMillisecondsPerSecond = 1000;
inline constexpr int kSecondsPerMinute = 60;
inline constexpr int kSecondsPerHour = 60 * kSecondsPerMinute;
inline constexpr int kSecondsPerDay = 24 * kSecondsPerHour;
inline constexpr int kPercent = 100;

/// A point or direction in the plane.
struct GVec2f {
    float x = 0;
    float y = 0;

    friend GVec2f operator+(GVec2f a, GVec2f b) { return {a.x + b.x, a.y + b.y}; }
    friend GVec2f operator-(GVec2f a, GVec2f b) { return {a.x - b.x, a.y - b.y}; }
    friend GVec2f operator*(GVec2f a, float factor) { return {a.x * factor, a.y * factor}; }
    friend bool operator==(GVec2f, GVec2f) = default;

    [[nodiscard]] float lengthSquared() const { return x * x + y * y; }
    [[nodiscard]] float length() const { return std::sqrt(lengthSquared()); }
    /// Turned clockwise on the screen, where y points down.
    [[nodiscard]] GVec2f rotated(float radians) const {
        const float sine = std::sin(radians);
        const float cosine = std::cos(radians);
        return {cosine * x - sine * y, sine * x + cosine * y};
    }
};
using IGVector2 = GVec2f;

/// A point or direction in space.
struct IGVector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    friend IGVector3 operator+(IGVector3 a, IGVector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend IGVector3 operator-(IGVector3 a, IGVector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend IGVector3 operator*(IGVector3 a, float factor) { return {a.x * factor, a.y * factor, a.z * factor}; }
    friend bool operator==(IGVector3, IGVector3) = default;
};

/// An upright rectangle by its top left corner and size.
struct GRectf {
    float x = 0;
    float y = 0;
    float w = 0;
    float h = 0;

    friend bool operator==(const GRectf&, const GRectf&) = default;

    [[nodiscard]] float right() const { return x + w; }
    [[nodiscard]] float bottom() const { return y + h; }
    [[nodiscard]] GVec2f centre() const { return {x + w / 2, y + h / 2}; }
    /// The border counts as inside.
    [[nodiscard]] bool contains(GVec2f p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= bottom(); }
    [[nodiscard]] bool strictlyContains(GVec2f p) const {
        return p.x > x && p.x < right() && p.y > y && p.y < bottom();
    }
    [[nodiscard]] std::array<GVec2f, 4> corners() const {
        return {{{x, y}, {right(), y}, {right(), bottom()}, {x, bottom()}}};
    }
};

/// An affine transform as four rows: the images of the x, y and z axes, then the translation.
struct IGMatrix {
    std::array<float, 12> m{1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0};

    friend bool operator==(const IGMatrix&, const IGMatrix&) = default;

    [[nodiscard]] IGVector3 mapDirection(IGVector3 v) const {
        return {m[0] * v.x + m[3] * v.y + m[6] * v.z, m[1] * v.x + m[4] * v.y + m[7] * v.z,
                m[2] * v.x + m[5] * v.y + m[8] * v.z};
    }
    [[nodiscard]] IGVector3 map(IGVector3 p) const { return mapDirection(p) + IGVector3{m[9], m[10], m[11]}; }

    /// Points are rows, so the product applies `first` and then `second`: `rotation * matrix` turns locally.
    friend IGMatrix operator*(const IGMatrix& first, const IGMatrix& second) {
        const auto& a = first.m;
        const IGVector3 x = second.mapDirection({a[0], a[1], a[2]});
        const IGVector3 y = second.mapDirection({a[3], a[4], a[5]});
        const IGVector3 z = second.mapDirection({a[6], a[7], a[8]});
        const IGVector3 t = second.map({a[9], a[10], a[11]});
        return {{x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z, t.x, t.y, t.z}};
    }

    [[nodiscard]] static IGMatrix rotationX(float radians) {
        const float s = std::sin(radians);
        const float c = std::cos(radians);
        return {{1, 0, 0, 0, c, -s, 0, s, c, 0, 0, 0}};
    }
    [[nodiscard]] static IGMatrix rotationY(float radians) {
        const float s = std::sin(radians);
        const float c = std::cos(radians);
        return {{c, 0, s, 0, 1, 0, -s, 0, c, 0, 0, 0}};
    }
    [[nodiscard]] static IGMatrix rotationZ(float radians) {
        const float s = std::sin(radians);
        const float c = std::cos(radians);
        return {{c, -s, 0, s, c, 0, 0, 0, 1, 0, 0, 0}};
    }
};

/// Scores and amounts stop at the ends of an int rather than wrap round. The range is the same on both sides, so the
/// result can be negated.
[[nodiscard]] constexpr int saturated(std::int64_t value) {
    constexpr std::int64_t kMost = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(value, -kMost, kMost));
}

/// Truncates like a cast, but is defined for every value: it saturates, and what is not a number gives 0.
[[nodiscard]] inline int truncateToInt(double value) {
    constexpr double kLimit = 2147483647.0;
    if (std::isnan(value))
        return 0;
    return static_cast<int>(value > kLimit ? kLimit : (value < -kLimit ? -kLimit : value));
}

} // namespace tessarine::viewer
