#include "viewer/games/common/EarlyInput.h"

#include "viewer/core/Engine.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kLongestWait = 1000;

} // namespace

bool EarlyInput::keepsPress(const PointerEvent& event) {
    if (m_isPlaying || (m_gestures.empty() && !m_showsMove()))
        return false;
    const std::optional<Target> target = m_look(event.pos);
    if (!target)
        return false;
    m_gestures.push_back({{{&GObject::mouseDn, event, target}}});
    m_game.engine().pointerOwner = &m_game;
    return true;
}

bool EarlyInput::keepsStep(Handler handler, const PointerEvent& event) {
    if (m_isPlaying || !isHeld())
        return false;
    m_gestures.back().steps.push_back({handler, event, m_look(event.pos)});
    return true;
}

bool EarlyInput::keepsRelease(const PointerEvent& event) {
    if (!keepsStep(&GObject::mouseUp, event))
        return false;
    m_gestures.back().isReleased = true;
    return true;
}

bool EarlyInput::isStillMeant(const Gesture& gesture) const {
    return gesture.age <= kLongestWait && std::ranges::all_of(gesture.steps, [this](const Step& step) {
               return m_look(step.event.pos) == step.target;
           });
}

void EarlyInput::advance(float dt) {
    for (Gesture& gesture : m_gestures)
        gesture.age += dt;
    // What follows a forgotten gesture was meant to go with it.
    if (!m_gestures.empty() && m_gestures.front().age > kLongestWait)
        clear();
    while (!m_gestures.empty() && !m_showsMove()) {
        const Gesture next = std::move(m_gestures.front());
        m_gestures.pop_front();
        if (!isStillMeant(next))
            return clear();
        m_isPlaying = true;
        for (const Step& step : next.steps)
            (m_game.*step.handler)(step.event);
        m_isPlaying = false;
    }
}

} // namespace tessarine::viewer
