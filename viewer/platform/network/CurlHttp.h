#pragma once

#include "viewer/platform/network/NetworkThread.h"

namespace tessarine::viewer {

/// The desktop's HTTP client. It hands its requests to the network's thread, which must outlive it.
class CurlHttp final : public IGHTTP {
public:
    explicit CurlHttp(NetworkThread& thread) : m_thread(thread) {}
    ~CurlHttp() override;

    void setHandler(IGHTTPHandler* handler) override { m_handler = handler; }
    void open(const std::string& url, float timeoutSeconds) override;
    void post(std::string_view body, const Headers& headers) override { start(std::string(body), headers); }
    void send() override { start(std::nullopt, {}); }
    std::string_view getData() const override { return m_answer; }
    int status() const override { return m_status; }

private:
    void start(std::optional<std::string> body, const Headers& headers);
    void abandon();
    void report();

    NetworkThread& m_thread;
    IGHTTPHandler* m_handler = nullptr;
    std::string m_url;
    std::chrono::duration<float> m_timeout{kTimeoutSeconds};
    std::shared_ptr<Exchange> m_exchange;
    /// Stands for the wish to hear of `m_exchange`; its job holds it weakly.
    std::shared_ptr<CurlHttp*> m_listening;
    std::string m_answer;
    int m_status = 0;
};

} // namespace tessarine::viewer
