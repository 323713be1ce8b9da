/*
 * Counts the time and the penalties of a game and shows them on an optional timer. Whoever pauses
 * the timer is kept as a holder, and it runs again when the last one lets go; advance() takes no
 * time while it is paused. The timer is looked up anew on each use, and without one the clock
 * cannot be held.
 */
#include "viewer/games/hiddenobject/list/GameTime.h"

#include "viewer/base/Log.h"
#include "viewer/games/hiddenobject/list/ListSettings.h"
#include "viewer/widgets/basic/displays/GTimer.h"

#include <algorithm>

namespace tessarine::viewer::hidden {

GTimer* GameTime::timer() const {
    return m_list.getParamObject<GTimer>("timer");
}

void GameTime::reset() {
    m_spent = m_penalties = 0;
    dropHolders();
}

void GameTime::hold(const void* holder) {
    GTimer* shown = timer();
    // A holder is entered once however often it asks, so a single release is enough to let go.
    if (!shown || std::ranges::find(m_holders, holder) != m_holders.end())
        return;
    m_holders.push_back(holder);
    // One that was stopped at the end of the game is not to run again afterwards.
    if (m_holders.size() == 1 && !shown->is(GTimer::State::Stop))
        shown->state(GTimer::State::Pause);
}

void GameTime::release(const void* holder) {
    GTimer* shown = timer();
    if (!shown)
        return;
    if (std::erase(m_holders, holder) == 0)
        logMessage("\nGHiddenList::say(): attempt to resume timer by unknown object");
    else if (m_holders.empty() && !shown->is(GTimer::State::Stop))
        shown->state(GTimer::State::Run);
}

void GameTime::show() const {
    GTimer* shown = timer();
    if (!shown || !isLimited())
        return;
    const bool countsDown = shown->getParamInt("reverse") != 0;
    // The timer must not count by itself here, since its figure also contains the penalties. With
    // a limit of 60000, 20000 spent and 5000 in penalties, it shows 35000 counting down or 25000
    // counting up.
    shown->stopCounting();
    shown->setTime(truncateToInt(countsDown ? left() : m_settings.timeLimit - left()));
}

void GameTime::startTimer() const {
    if (GTimer* shown = timer(); shown && isLimited())
        shown->state("start");
    show();
}

bool GameTime::usesTimer() const {
    const GTimer* shown = timer();
    // A timer paused by a holder is in use; one paused without any is taken as not started.
    return shown && (!m_holders.empty() || !shown->is(GTimer::State::Pause));
}

void GameTime::restartTimer() const {
    if (GTimer* shown = timer())
        shown->state(GTimer::State::Start);
}

void GameTime::resumeTimer() const {
    if (GTimer* shown = timer(); shown && isLimited() && m_holders.empty() && shown->is(GTimer::State::Pause))
        shown->state(GTimer::State::Run);
    show();
}

void GameTime::stopTimer() const {
    if (GTimer* shown = timer())
        shown->state("stop");
}

bool GameTime::advance(float dt) {
    if (const GTimer* shown = timer(); shown && shown->is(GTimer::State::Pause))
        return false;
    m_spent += dt;
    show();
    return true;
}

void GameTime::addPenalty(float milliseconds) {
    // A negative penalty counts as 0 and cannot give time back.
    m_penalties += std::max(milliseconds, 0.0F);
    show();
}

bool GameTime::isLimited() const {
    return m_settings.timeLimit > 0;
}

double GameTime::left() const {
    return std::max(m_settings.timeLimit - m_spent - m_penalties, 0.0);
}

int GameTime::secondsSpent() const {
    return truncateToInt(m_spent / kMillisecondsPerSecond);
}

} // namespace tessarine::viewer::hidden
