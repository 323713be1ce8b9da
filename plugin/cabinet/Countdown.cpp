/*
 * Runs a round's seconds down on a thread of its own and posts each value as an event. The
 * counters are atomic, so the game can add time or stop time meanwhile.
 */
#include "plugin/cabinet/Countdown.h"

#include "plugin/cabinet/Fields.h"

#include <condition_variable>

namespace tessarine::plugin {

namespace {

constexpr int kRoundSeconds = 60;

void add(std::atomic<int>& counter, int amount) {
    // A failed exchange reloads `old`, so the sum is made again from the newest value and no
    // concurrent change is lost.
    for (int old = counter; !counter.compare_exchange_weak(old, saturated(std::int64_t{old} + amount));) {
    }
}

} // namespace

void Countdown::waitOneSecond(std::stop_token stop) {
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any().wait_for(lock, std::move(stop), std::chrono::seconds(1), [] { return false; });
}

void Countdown::start() {
    if (!m_idle)
        return;
    // Joins the last round's thread, which may still be posting its final event although it is
    // already idle.
    stop();
    // Set here, so that time which the game adds right away counts.
    m_secondsLeft = kRoundSeconds;
    m_idle = false;
    m_thread = std::jthread([this](const std::stop_token& stop) { run(stop); });
}

void Countdown::stop() {
    // Assigning an empty jthread requests a stop and joins, so no event of the old countdown comes
    // after this.
    m_thread = {};
}

void Countdown::addSeconds(int seconds) {
    add(m_secondsLeft, seconds);
}

void Countdown::addStopSeconds(int seconds) {
    add(m_stopSeconds, seconds);
}

void Countdown::run(const std::stop_token& stop) {
    int lastSent = 0;
    while (!stop.stop_requested()) {
        lastSent = m_secondsLeft;
        m_events.pushEvent({.type = RVP_EVENT_TIME_REMAINING, .value = lastSent});
        // Stop seconds are used up first: with 10 left and 2 stop seconds, 10 is posted three
        // times before 9. The value 0 is posted too, and the loop ends at -1.
        add(m_stopSeconds > 0 ? m_stopSeconds : m_secondsLeft, -1);
        m_pause(stop);
        if (m_secondsLeft < 0)
            break;
    }
    // Idle first: a game may answer the last event with its next round.
    m_idle = true;
    if (!stop.stop_requested())
        m_events.pushEvent({.type = RVP_EVENT_GAME_STOP, .value = lastSent});
}

} // namespace tessarine::plugin
