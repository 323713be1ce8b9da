#pragma once

#include "plugin/cabinet/EventRing.h"

#include <atomic>
#include <functional>
#include <thread>

namespace tessarine::plugin {

/// A round's seconds. Offline they run down on a thread of their own, which reports each and then the end.
class Countdown {
public:
    /// Lets one second pass, or less once a stop is requested.
    using Pause = std::function<void(std::stop_token)>;
    static void waitOneSecond(std::stop_token stop);

    Countdown(EventRing& events, Pause pause) : m_events(events), m_pause(std::move(pause)) {}

    /// Does nothing while one runs.
    void start();
    /// Ends one that runs, without its last event.
    void stop();

    void setSecondsLeft(int seconds) { m_secondsLeft = seconds; }
    void addSeconds(int seconds);
    /// The time stands for that many seconds more.
    void addStopSeconds(int seconds);

private:
    void run(const std::stop_token& stop);

    EventRing& m_events;
    Pause m_pause;
    std::atomic<int> m_secondsLeft = 0;
    std::atomic<int> m_stopSeconds = 0;
    std::atomic<bool> m_idle = true;
    std::jthread m_thread;
};

} // namespace tessarine::plugin
