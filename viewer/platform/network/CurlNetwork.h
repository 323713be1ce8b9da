#pragma once

#include "viewer/media/services/INetwork.h"
#include "viewer/platform/network/CurlHttp.h"

namespace tessarine::viewer {

/// The desktop's network. It costs nothing, and opens no socket, before the first request.
class CurlNetwork final : public INetwork {
public:
    /// Certificates are checked against the system's authorities, or against those of a file.
    explicit CurlNetwork(std::string authorityFile = {}) : m_thread(std::move(authorityFile)) {}

    std::unique_ptr<IGHTTP> createHttp() override { return std::make_unique<CurlHttp>(m_thread); }
    void runInBackground(std::function<void()> work, std::function<void()> done) override {
        m_thread.add({.work = std::move(work), .done = std::move(done)});
    }
    void deliver() override {
        for (const NetworkThread::Job& job : m_thread.takeEnded())
            job.done();
    }
    bool await(std::chrono::steady_clock::time_point deadline) override { return m_thread.awaitEnded(deadline); }

private:
    NetworkThread m_thread;
};

} // namespace tessarine::viewer
