#include "viewer/games/match3/board/PlayClock.h"

#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer::match3 {

void PlayClock::read() {
    const int id = m_owner.getParamInt("timer", kNoId);
    m_timer = id >= 0 ? m_owner.getObject<GTimer>(id) : nullptr;
    if (id >= 0 && !m_timer)
        m_owner.log("%s::init: wrong timer id=%d", m_owner.getClassName(), id);
    wind();
}

void PlayClock::wind() {
    m_left = m_owner.getParamFloat("time", -1);
    show();
}

void PlayClock::show() {
    if (GTimer* timer = m_timer) {
        timer->ensureInit();
        timer->setTime(truncateToInt(m_left));
    }
}

void PlayClock::setRunning(bool running) {
    if (m_timer)
        m_timer->state(running ? "run" : "pause", &m_owner);
}

} // namespace tessarine::viewer::match3
