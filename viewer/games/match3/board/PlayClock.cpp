/*
 * Counts down the time for a board and drives an optional timer object that displays it. read
 * looks the timer up, wind loads the whole time and clears the flags, and advance takes off the
 * time passed and reports the end. Without a timer the countdown works all the same.
 */
#include "viewer/games/match3/board/PlayClock.h"

#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer::match3 {

void PlayClock::read() {
    const int id = m_owner.getParamInt("timer", kNoId);
    m_timer = id >= 0 ? m_owner.getObject<GTimer>(id) : nullptr;
    if (id >= 0 && !m_timer)
        m_owner.log("%s::init: wrong timer id=%d", m_owner.getClassName(), id);
}

void PlayClock::wind() {
    m_left = m_owner.getParamFloat("time", -1);
    m_isLimited = m_left > 0;
    m_isOver = m_hasEndedGame = false;
    GTimer* timer = m_timer;
    if (!timer)
        return;
    timer->ensureInit();
    timer->beginAnew();
    show();
}

void PlayClock::show() {
    GTimer* timer = m_timer;
    if (!timer || !m_isLimited)
        return;
    timer->ensureInit();
    timer->stopCounting();
    // The last step may carry the time below zero, which the timer is not to show.
    timer->setTime(std::max(truncateToInt(m_left), 0));
}

bool PlayClock::advance(float dt) {
    // Covers both no limit and a time already used up, so the end is reported once: 10 left less
    // 16 gives -6 and true, and the next call stops here.
    if (m_left <= 0)
        return false;
    m_left -= dt;
    show();
    return m_isOver = m_left <= 0;
}

void PlayClock::setRunning(bool running) {
    GTimer* timer = m_timer;
    // One that has closed the board by its own end is to fade out.
    const bool hasEnded = timer && (timer->is(GTimer::State::Close) || timer->is(GTimer::State::End));
    if (timer && (running || !hasEnded)) {
        timer->state(running ? "run" : "pause", &m_owner);
        timer->restWith(m_owner);
    }
}

} // namespace tessarine::viewer::match3
