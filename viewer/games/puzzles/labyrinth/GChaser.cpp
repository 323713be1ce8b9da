/*
 * Moves a chaser frame by frame toward the prey and back home. advance() picks the branch by
 * distance: outside the sight radius goHome() retraces m_wayHome, inside it runBySight(),
 * runBlindly() and wander() are tried in turn until one reports a move. The place reached is then
 * pushed on m_wayHome, which works as a stack with home at the bottom. m_target holds the place to
 * run to while the prey itself is hidden.
 */
#include "viewer/games/puzzles/labyrinth/GChaser.h"

#include "viewer/games/common/VectorLength.h"

#include <algorithm>

namespace tessarine::viewer::labyrinth {
namespace {

constexpr float kTargetReach = 10;
constexpr float kWanderTime = 5000;
constexpr int kWanderAngle = 45;

} // namespace

bool GChaser::advance(float dt, const Maze& maze, const Prey& prey, Random& random) {
    m_step = m_speed * dt / kMillisecondsPerSecond;
    const float squaredDistance = (prey.position - m_body.position).lengthSquared();
    if (squaredDistance > m_sightRadius * m_sightRadius) {
        goHome(maze);
        return false;
    }
    // Just in the first frame of a chase. One that starts during the way back keeps the points
    // still left, so home stays at the bottom.
    if (std::exchange(m_mode, Mode::Chasing) != Mode::Chasing) {
        m_target = prey.position;
        if (m_wayHome.empty())
            m_wayHome.push_back(m_home);
    }
    if (prey.width * prey.width >= squaredDistance)
        return true;
    if (runBySight(maze, prey) || runBlindly(maze, m_target) || runBlindly(maze, prey.position) ||
        wander(dt, maze, random))
        m_wayHome.push_back(m_body.position);
    return false;
}

void GChaser::goHome(const Maze& maze) {
    // The last point is taken off in the frame that reaches it, so the chaser turns idle one frame
    // later.
    if (m_wayHome.empty() || m_body.position == m_home) {
        m_wayHome.clear();
        m_mode = Mode::Idle;
        return;
    }
    m_mode = Mode::Returning;
    const GVec2f next = m_wayHome.back();
    if (m_step >= (next - m_body.position).lengthSquared())
        m_body.position = next;
    else
        stepToward(maze, next);
    if (m_body.position == next)
        m_wayHome.pop_back();
}

bool GChaser::runBySight(const Maze& maze, const Prey& prey) {
    if (sees(maze, prey.position)) {
        m_target = prey.position;
        if (stepToward(maze, m_target))
            return true;
    }
    if (sees(maze, m_target)) {
        const bool moved = stepToward(maze, m_target);
        // Close enough to the old target, it takes the newest trace in sight as the next one, and
        // so follows the prey round corners.
        if ((m_target - m_body.position).lengthSquared() <= kTargetReach * kTargetReach)
            m_target = newestTrace(maze, prey).value_or(prey.position);
        if (moved)
            return true;
    }
    // Sight can miss the tip of a corner that a step runs into. An older point of the trail then leads round it.
    return std::any_of(prey.trail.rbegin(), prey.trail.rend(), [&](GVec2f trace) {
        if (!sees(maze, trace))
            return false;
        m_target = trace;
        return stepToward(maze, trace);
    });
}

bool GChaser::runBlindly(const Maze& maze, GVec2f goal) {
    const GVec2f step = limitStep(goal - m_body.position);
    if (!Maze::hasMoved(maze.moveObject(m_body, step)) || m_wanderTime > 0)
        return false;
    m_wanderStep = step;
    return true;
}

bool GChaser::wander(float dt, const Maze& maze, Random& random) {
    m_wanderTime = std::max(m_wanderTime - dt, 0.0F);
    m_wanderStep = limitStep(m_wanderStep);
    if (Maze::hasMoved(maze.moveObject(m_body, m_wanderStep)))
        return true;
    // While this lasts, runBlindly() reports false, so that frames without sight come back here
    // and keep to the free direction.
    m_wanderTime = kWanderTime;
    // The side is drawn once, so that the eight turns of 45 degrees go all the way round instead
    // of to and fro.
    const float turn = (random.next() % 2 != 0 ? kWanderAngle : -kWanderAngle) * kRadiansPerDegree;
    for (int turned = 0; turned < kFullTurn; turned += kWanderAngle) {
        m_wanderStep = m_wanderStep.rotated(turn);
        if (Maze::hasMoved(maze.moveObject(m_body, m_wanderStep)))
            return true;
    }
    return false;
}

GVec2f GChaser::limitStep(GVec2f way) const {
    if (m_step < way.lengthSquared())
        setLength(way, m_step);
    return way;
}

bool GChaser::stepToward(const Maze& maze, GVec2f goal) {
    return Maze::hasMoved(maze.moveObject(m_body, limitStep(goal - m_body.position)));
}

// Sight is a free straight way for its own body, so what it sees it can also walk toward.
bool GChaser::sees(const Maze& maze, GVec2f point) const {
    return maze.isPathClear(m_body, point - m_body.position);
}

std::optional<GVec2f> GChaser::newestTrace(const Maze& maze, const Prey& prey) const {
    const auto found =
        std::find_if(prey.trail.rbegin(), prey.trail.rend(), [&](GVec2f point) { return sees(maze, point); });
    return found != prey.trail.rend() ? std::optional(*found) : std::nullopt;
}

} // namespace tessarine::viewer::labyrinth
