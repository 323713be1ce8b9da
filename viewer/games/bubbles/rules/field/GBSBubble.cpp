/*
 * Runs the life of a single bubble as a small state machine. A caller picks a state with
 * setState(), wait() or pop(), and update() then moves it on by one step at a time. Bursting,
 * splashing and fading do not end here: the owner has to notice them and take the bubble away.
 * Free pieces use move() instead to fly, and scale() turns size and depth into a picture size.
 */
#include "viewer/games/bubbles/rules/field/GBSBubble.h"

namespace tessarine::viewer::bubbles {
namespace {

/// From the plane of the field to the eye.
constexpr int kEyeDistance = 180;

using State = GBSBubble::State;

// A state that comes back unchanged is not a waiting one; update() relies on that.
State afterWaiting(State state) {
    switch (state) {
    case State::WaitToAppear:
    case State::WaitToGrow:
        return State::Growing;
    case State::WaitToShrink:
        return State::Shrinking;
    case State::WaitToPop:
        return State::Bursting;
    case State::WaitToPulse:
        return State::Pulsing;
    case State::WaitToSplash:
        return State::Splashing;
    case State::WaitToFade:
        return State::Fading;
    case State::Recolored:
        return State::Shown;
    default:
        return state;
    }
}

} // namespace

void GBSBubble::init(const Geometry& geometry, int newColor) {
    color = newColor;
    startSize = static_cast<float>(geometry.minDrawn);
    fullSize = static_cast<float>(geometry.radius);
    depth = fullSize;
    // Stays at 0 until a state gives it a size, so set the state after this call.
    size = 0;
}

void GBSBubble::setState(State newState) {
    state = newState;
    zoom = 1;
    previousNumber = 0;
    // Shrinking is left out on purpose of these cases: it goes on from the present size.
    if (state == State::Shown)
        size = fullSize;
    else if (state == State::Growing || state == State::Pulsing || state == State::Spark || state == State::SmallSpark)
        size = startSize;
}

void GBSBubble::wait(State newState, int steps) {
    delay = steps;
    growth = 1;
    setState(newState);
}

void GBSBubble::pop(int steps) {
    wait(State::WaitToPop, steps);
    notify = true;
}

void GBSBubble::update(const Bump& bump) {
    switch (state) {
    case State::Growing:
        size += growth;
        if (size >= fullSize)
            setState(State::Shown);
        break;
    case State::Shrinking:
        size = std::max(size - growth, startSize);
        if (size <= startSize)
            setState(State::Hidden);
        break;
    case State::Pulsing:
        pulse();
        break;
    case State::Bumping:
        swell(bump);
        break;
    default:
        // A delay of 0 and one of 1 both end at the next update.
        if (const State next = afterWaiting(state); next != state && --delay <= 0) {
            delay = 0;
            setState(next);
        }
    }
}

void GBSBubble::pulse() {
    size += growth;
    // The size is set exactly to the limit before the direction turns, so it never drifts out of
    // its range.
    if (growth > 0 ? size >= fullSize : size <= startSize) {
        size = growth > 0 ? fullSize : startSize;
        growth = -growth;
    }
}

void GBSBubble::swell(const Bump& bump) {
    if (delay > 0 && --delay > 0)
        return;
    elapsed += kStepMs;
    const float half = static_cast<float>(bump.duration) / 2;
    // A triangle over time: with a duration of 200 and a scale of 1.5, zoom is 1.25 at 50 ms, 1.5
    // at 100 and 1 again at 200.
    zoom = (1 - std::abs(static_cast<float>(elapsed) - half) / half) * (bump.scale - 1) + 1;
    if (elapsed >= bump.duration)
        setState(State::Shown);
}

void GBSBubble::move(int radius) {
    position = position + velocity;
    depth += depthVelocity;
    const auto eye = static_cast<float>(kEyeDistance + radius);
    if (size > depth || depth >= eye) {
        // Puts the piece back inside its range, short of the eye, before it turns round.
        depth = size > depth ? size : eye - 1;
        depthVelocity = -depthVelocity;
    }
}

bool GBSBubble::isDrawn() const {
    return !isEmpty() && state != State::Hidden && state != State::WaitToAppear && state != State::WaitToShrink &&
           state != State::FreeSlot && state != State::WaitToPulse;
}

float GBSBubble::scale(const Geometry& geometry) const {
    // At a depth of one radius the distance equals kEyeDistance and the size is unchanged; 90
    // nearer doubles it. The lower bound avoids a division by zero.
    const float distance = std::max(static_cast<float>(kEyeDistance + geometry.radius) - depth, 1.0F);
    const int drawn = std::clamp(truncateToInt(size * kEyeDistance / distance), geometry.minDrawn, geometry.maxDrawn);
    return zoom * static_cast<float>(drawn) / static_cast<float>(geometry.radius);
}

} // namespace tessarine::viewer::bubbles
