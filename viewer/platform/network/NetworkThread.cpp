/*
 * Runs the game's jobs on one thread. add() queues a job and starts the thread if need be; run()
 * takes the queue, does plain work on the spot, drives exchanges through CurlTransfer, and puts
 * what has ended where takeEnded() finds it. The `done` functions are not called here, only handed
 * back. The mutex guards both queues, the closing time and the libcurl pointers, while m_running
 * belongs to the thread until that is joined.
 */
#include "viewer/platform/network/NetworkThread.h"

#include "viewer/platform/network/BrokenPipes.h"
#include "viewer/platform/network/CurlTransfer.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::seconds kLongestWaitAtExit{2};
constexpr int kLongestPollMs = 100;

} // namespace

struct NetworkThread::Running {
    Job job;
    std::unique_ptr<CurlTransfer> transfer;
};

NetworkThread::NetworkThread(std::string authorityFile) : m_authorityFile(std::move(authorityFile)) {}

NetworkThread::~NetworkThread() {
    if (!m_thread.joinable())
        return;
    {
        const std::lock_guard lock(m_mutex);
        m_closingTime = Clock::now() + kLongestWaitAtExit;
    }
    wake();
    m_thread.join();
    // The transfers take their handles out of the multi handle, so they go before it. Only after
    // the join may this list be touched from here.
    m_running.clear();
    if (m_multi)
        m_curl->multi_cleanup(m_multi);
}

void NetworkThread::add(Job job) {
    {
        const std::lock_guard lock(m_mutex);
        m_new.push_back(std::move(job));
    }
    if (!m_thread.joinable())
        m_thread = std::thread(&NetworkThread::run, this);
    wake();
}

void NetworkThread::wake() {
    // The thread waits on the condition while it is idle and in libcurl's poll while transfers
    // run, so both are woken.
    const std::lock_guard lock(m_mutex);
    m_woken.notify_one();
    if (m_multi)
        m_curl->multi_wakeup(m_multi);
}

std::vector<NetworkThread::Job> NetworkThread::takeEnded() {
    const std::lock_guard lock(m_mutex);
    return std::exchange(m_ended, {});
}

bool NetworkThread::awaitEnded(Clock::time_point deadline) {
    std::unique_lock lock(m_mutex);
    return m_hasEnded.wait_until(lock, deadline, [this] { return !m_ended.empty(); });
}

void NetworkThread::run() {
    ignoreBrokenPipes();
    for (std::vector<Job> jobs; takeNew(jobs);) {
        for (Job& job : jobs)
            begin(std::move(job));
        advanceTransfers();
    }
}

bool NetworkThread::takeNew(std::vector<Job>& jobs) {
    std::unique_lock lock(m_mutex);
    // While transfers run this does not wait, so that run() keeps advancing them.
    m_woken.wait(lock, [this] { return m_closingTime || !m_new.empty() || !m_running.empty(); });
    jobs = std::exchange(m_new, {});
    if (!m_closingTime)
        return true;
    const auto isPost = [](const Job& job) { return job.exchange && job.exchange->body; };
    // At closing time new GETs and plain work are dropped. The thread goes on only while a POST is
    // new or running and the two seconds have not passed; a GET under way does not hold it.
    std::erase_if(jobs, std::not_fn(isPost));
    return Clock::now() < *m_closingTime && (!jobs.empty() || std::ranges::any_of(m_running, isPost, &Running::job));
}

void NetworkThread::begin(Job job) {
    if (!job.exchange) {
        // Transfers stand still until the work returns, since it runs on the same thread.
        job.work();
        return end(std::move(job));
    }
    Exchange& exchange = *job.exchange;
    exchange.error = CurlTransfer::refusal(exchange);
    if (exchange.error.empty() && !openCurl())
        exchange.error = "libcurl is not installed";
    if (!exchange.error.empty())
        return end(std::move(job));
    auto transfer = std::make_unique<CurlTransfer>(*m_curl, m_multi, exchange, m_authorityFile);
    if (!transfer->start())
        return end(std::move(job));
    m_running.push_back({std::move(job), std::move(transfer)});
}

bool NetworkThread::openCurl() {
    if (const CurlLibrary* curl = m_multi ? nullptr : CurlLibrary::get()) {
        CURLM* multi = curl->multi_init();
        // wake() reads these on other threads, so they change under the mutex. This thread alone
        // writes them while it runs, and may read them without it.
        const std::lock_guard lock(m_mutex);
        m_curl = curl;
        m_multi = multi;
    }
    return m_multi != nullptr;
}

void NetworkThread::advanceTransfers() {
    // An exchange dropped here does not pass through end(), so its `done` is not called.
    // Destroying the transfer cancels it.
    m_running.remove_if([](const Running& each) { return each.job.exchange->abandoned.load(); });
    if (m_running.empty())
        return;
    int left = 0;
    m_curl->multi_perform(m_multi, &left);
    while (const CURLMsg* message = m_curl->multi_info_read(m_multi, &left)) {
        const auto running = std::ranges::find(m_running, message->easy_handle,
                                               [](const Running& each) { return each.transfer->handle(); });
        if (message->msg == CURLMSG_DONE && running != m_running.end() &&
            running->transfer->finish(message->data.result)) {
            // The transfer refers to the exchange, which the game may read and free as soon as the
            // job has ended, so the transfer goes first.
            running->transfer.reset();
            end(std::move(running->job));
            m_running.erase(running);
        }
    }
    if (!m_running.empty())
        m_curl->multi_poll(m_multi, nullptr, 0, kLongestPollMs, nullptr);
}

void NetworkThread::end(Job job) {
    const std::lock_guard lock(m_mutex);
    m_ended.push_back(std::move(job));
    m_hasEnded.notify_one();
}

} // namespace tessarine::viewer
