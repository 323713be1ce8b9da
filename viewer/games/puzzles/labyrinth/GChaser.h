#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/puzzles/labyrinth/Maze.h"

#include <span>

namespace tessarine::viewer::labyrinth {

/// What a chaser knows of the mover.
struct Prey {
    GVec2f position;
    /// It is caught from this distance.
    float width = 0;
    /// Where it has been, oldest first.
    std::span<const GVec2f> trail;
};

/// Waits at home, runs after the mover while it is in sight, and then walks back the way it came.
class GChaser {
public:
    enum class Mode { Idle, Chasing, Returning };

    /// The speed is in units a second.
    GChaser(GVec2f home, float sightRadius, float speed)
        : m_body{home}, m_home(home), m_sightRadius(sightRadius), m_speed(speed) {}

    /// Tells whether it has hold of the prey.
    bool advance(float dt, const Maze& maze, const Prey& prey, Random& random);

    [[nodiscard]] const Walker& body() const { return m_body; }
    [[nodiscard]] Mode mode() const { return m_mode; }

private:
    void goHome(const Maze& maze);
    /// Each of these three tells whether it has made this frame's move.
    bool runBySight(const Maze& maze, const Prey& prey);
    bool runBlindly(const Maze& maze, GVec2f goal);
    bool wander(float dt, const Maze& maze, Random& random);
    [[nodiscard]] GVec2f limitStep(GVec2f way) const;
    bool stepToward(const Maze& maze, GVec2f goal);
    [[nodiscard]] bool sees(const Maze& maze, GVec2f point) const;
    [[nodiscard]] std::optional<GVec2f> newestTrace(const Maze& maze, const Prey& prey) const;

    Walker m_body;
    GVec2f m_home;
    float m_sightRadius;
    float m_speed;
    /// How far it goes in the present frame.
    float m_step = 0;
    Mode m_mode = Mode::Idle;
    GVec2f m_target;
    std::vector<GVec2f> m_wayHome;
    /// The last free step, along which it slides when it is blocked, and the milliseconds that it keeps to it.
    GVec2f m_wanderStep;
    float m_wanderTime = 0;
};

} // namespace tessarine::viewer::labyrinth
