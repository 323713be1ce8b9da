/*
 * Measures how long the player has been idle and lays an object over a suggested move. read
 * fetches the object and the delay, advance adds up the time and reports when the delay is
 * exceeded, and show and hide switch the object. Both a report and hide start the idle time from
 * zero again.
 */
#include "viewer/games/match3/board/Hint.h"

namespace tessarine::viewer::match3 {

void Hint::read() {
    m_object = m_owner.getParamObject("objHnt");
    setStopped(m_isStopped);
}

void Hint::setStopped(bool stopped) {
    constexpr int kUsualDelay = 2000;
    constexpr int kAsGoodAsNever = 1'000'000;
    m_isStopped = stopped;
    // Stopping just makes the delay huge, so advance needs no test for it and goes on counting.
    m_delay = static_cast<float>(stopped ? kAsGoodAsNever : m_owner.getParamInt("tmHnt", kUsualDelay));
    if (stopped && m_isShown)
        hide();
}

bool Hint::advance(float dt) {
    m_idle += dt;
    if (m_idle <= m_delay)
        return false;
    postpone();
    return true;
}

void Hint::show(const Chain& move, const Grid& grid, const BoardSpace& space) {
    constexpr float kUpright = 90;
    if (move.empty() || !m_object)
        return;
    GVec2f sum;
    GVec2f least = grid[move.front()].home;
    GVec2f most = least;
    for (const int cell : move) {
        const GVec2f home = grid[cell].home;
        sum = sum + GVec2f{std::trunc(home.x), std::trunc(home.y)};
        least = {std::min(least.x, home.x), std::min(least.y, home.y)};
        most = {std::max(most.x, home.x), std::max(most.y, home.y)};
    }
    const auto count = static_cast<float>(move.size());
    // Homes at (0, 0) and (0, 50) span 0 by 50, so the object stands upright; with equal spans it
    // stays level.
    m_object->angle = most.x - least.x < most.y - least.y ? kUpright : 0;
    m_object->setScreenPos(m_owner, space.anchor({std::trunc(sum.x / count), std::trunc(sum.y / count)}));
    m_object->state("show", &m_owner);
    m_object->isMarker = true;
    m_isShown = true;
}

void Hint::hide() {
    postpone();
    m_isShown = false;
    if (m_object)
        m_object->state("hide", &m_owner);
}

} // namespace tessarine::viewer::match3
