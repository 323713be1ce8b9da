#pragma once

#include <QString>

#include <optional>
#include <vector>

namespace tessarine::level {

inline constexpr int kNoPoint = -1;

struct GraphPoint {
    /// A time in percent of the animation.
    float x = 0;
    float y = 0;
    bool operator==(const GraphPoint&) const = default;
};

enum class GraphCurveType { Cubic = 0, Quadratic = 1, Linear = 2 };

/// The points of a curve as they are shown and edited. Times are stored whole, so no edit lets two points share one.
struct GraphCurve {
    static constexpr float kLastTime = 100;

    struct Bounds {
        float left = 0;
        float top = 0;
        float right = 0;
        float bottom = 0;
    };

    GraphCurveType type = GraphCurveType::Linear;
    QString name;
    /// In ascending time.
    std::vector<GraphPoint> points;
    /// Holds dragged points and the drawn line.
    std::optional<Bounds> bounds;

    [[nodiscard]] int size() const { return static_cast<int>(points.size()); }

    /// Takes the point as near to `to` as its neighbours, the time from 0 to `lastTime` and the bounds allow.
    void movePoint(int index, GraphPoint to, float lastTime = kLastTime);
    /// Gives the new point's index; `kNoPoint` outside the curve's time, and where no whole time is free.
    int insertPoint(GraphPoint point);
    /// False for the first and the last point, which stay.
    bool removePoint(int index);
};

} // namespace tessarine::level
