#pragma once

#include "viewer/platform/network/Exchange.h"

#include <condition_variable>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <thread>

namespace tessarine::viewer {

class CurlLibrary;

/// The one thread that talks to servers and does slow work for the game. It starts with its first job.
class NetworkThread {
public:
    /// An exchange or some work, and what the game does when that has ended.
    struct Job {
        std::shared_ptr<Exchange> exchange;
        std::function<void()> work;
        std::function<void()> done;
    };

    explicit NetworkThread(std::string authorityFile);
    /// Gives the POSTs that are under way a moment to go out.
    ~NetworkThread();

    void add(Job job);
    /// Lets the thread see that an exchange was abandoned.
    void wake();
    [[nodiscard]] std::vector<Job> takeEnded();
    /// False when no job has ended by then.
    [[nodiscard]] bool awaitEnded(std::chrono::steady_clock::time_point deadline);

private:
    struct Running;

    void run();
    /// Waits while there is nothing to do. False when it is time to end.
    [[nodiscard]] bool takeNew(std::vector<Job>& jobs);
    void begin(Job job);
    [[nodiscard]] bool openCurl();
    void advanceTransfers();
    void end(Job job);

    const std::string m_authorityFile;

    std::mutex m_mutex;
    std::condition_variable m_woken;
    std::vector<Job> m_new;
    std::vector<Job> m_ended;
    std::condition_variable m_hasEnded;
    std::optional<std::chrono::steady_clock::time_point> m_closingTime;
    /// Written by the thread, under the mutex.
    const CurlLibrary* m_curl = nullptr;
    void* m_multi = nullptr;

    /// The thread's alone.
    std::list<Running> m_running;
    std::thread m_thread;
};

} // namespace tessarine::viewer
