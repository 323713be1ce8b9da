#pragma once

#include "viewer/base/Math.h"

#include <functional>
#include <optional>
#include <vector>

namespace tessarine::viewer::labyrinth {

/// Something that walks through a maze.
struct Walker {
    GVec2f position;
    /// Where it faces, in degrees; at 0 it faces down.
    float angle = 0;
    /// It may once be pushed out of a wall that it stands in.
    bool mayUnstick = true;
    /// The points of its body, from its position. Without any it meets walls as a single point.
    std::vector<GVec2f> outline;
};

/// Walls, and how far they let a walker go.
class Maze {
public:
    enum class Move { Made, Refused, PushedOut, Trapped };

    /// Has neither walls nor bounds.
    Maze() = default;
    Maze(std::function<bool(GVec2f)> isSolid, GRectf area) : m_isSolid(std::move(isSolid)), m_area(area) {}

    [[nodiscard]] bool isWall(const Walker& walker, GVec2f position) const;
    [[nodiscard]] bool isPathClear(const Walker& walker, GVec2f way) const;
    /// Goes as far along the way as the walls allow.
    Move moveObject(Walker& walker, GVec2f way) const;
    /// Goes a little toward a place, also along a wall that is in the way. `Refused` when nothing leads nearer.
    Move follow(Walker& walker, GVec2f goal) const;
    [[nodiscard]] static bool hasMoved(Move move) { return move == Move::Made || move == Move::PushedOut; }

private:
    [[nodiscard]] GVec2f keepInside(GVec2f position) const;
    [[nodiscard]] std::optional<GVec2f> stepNearer(const Walker& walker, GVec2f goal) const;
    Move walk(Walker& walker, GVec2f way) const;
    Move pushOut(Walker& walker, GVec2f way) const;

    std::function<bool(GVec2f)> m_isSolid;
    std::optional<GRectf> m_area;
};

} // namespace tessarine::viewer::labyrinth
