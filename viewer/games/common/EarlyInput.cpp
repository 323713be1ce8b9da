#include "viewer/games/common/EarlyInput.h"

#include "viewer/core/Engine.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::int64_t kLongestWaitMs = 1000;

/// Whether something that lies on the game, such as a button, takes the press.
bool isCovered(GObject& game, GVec2f point) {
    const GVec2f inside = game.carriesChildren ? game.globalToLocal(point) : point;
    return game.anyChild(GObject::Order::LastToFirst,
                         [inside](GObject& child) { return child.pointerRoute().coversAt(inside); });
}

} // namespace

bool EarlyInput::keepsPress(const PointerEvent& event) {
    if (m_isPlaying)
        return false;
    forgetLate();
    if (m_gestures.empty() && !m_showsMove())
        return false;
    const std::optional<Target> target = m_look(event.pos);
    if (!target || isCovered(m_game, event.pos))
        return false;
    m_gestures.push_back({{{&GObject::mouseDn, event, target}}, m_game.engine().clock.milliseconds()});
    m_game.engine().press.follower = &m_game;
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

bool EarlyInput::keepsCommand(std::function<void()> command, std::function<bool()> mustWait) {
    if (m_game.engine().telling.isAgain)
        return true;
    if (m_isPlaying || (m_gestures.empty() && !m_showsMove() && !(mustWait && mustWait())))
        return false;
    m_gestures.push_back({{}, m_game.engine().clock.milliseconds(), true, std::move(command), std::move(mustWait)});
    return true;
}

bool EarlyInput::awaitsCommand() const {
    return std::ranges::any_of(m_gestures, [](const Gesture& each) { return each.command != nullptr; });
}

bool EarlyInput::isStillMeant(const Gesture& gesture) const {
    return std::ranges::all_of(gesture.steps,
                               [this](const Step& step) { return m_look(step.event.pos) == step.target; });
}

void EarlyInput::forgetLate() {
    // While he goes on, nothing may be left out: two presses can belong together.
    if (m_gestures.empty() || m_game.engine().clock.milliseconds() - m_gestures.back().begunAt <= kLongestWaitMs)
        return;
    // What a button has asked for may have been paid for, and follows the presses before it.
    while (!m_gestures.empty() && !m_gestures.back().command)
        m_gestures.pop_back();
}

void EarlyInput::advance() {
    forgetLate();
    // What a move sets off may remove the game.
    while (!m_gestures.empty() && !m_game.isDestroyed() && !m_showsMove()) {
        if (const auto& mustWait = m_gestures.front().mustWait; mustWait && mustWait())
            return;
        const Gesture next = std::move(m_gestures.front());
        m_gestures.pop_front();
        if (!isStillMeant(next)) {
            // Nor are the presses after it, but what a button has asked for may have been paid for.
            std::erase_if(m_gestures, [](const Gesture& each) { return !each.command; });
            continue;
        }
        Handle<GObject>& owner = m_game.engine().press.follower;
        const Handle<GObject> holder = owner;
        m_isPlaying = true;
        for (const Step& step : next.steps)
            (m_game.*step.handler)(step.event);
        if (next.command)
            next.command();
        m_isPlaying = false;
        // The player may hold something else by now.
        if (next.isReleased)
            owner = holder;
    }
}

} // namespace tessarine::viewer
