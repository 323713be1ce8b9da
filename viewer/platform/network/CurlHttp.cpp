/*
 * Runs one request at a time for the game on the NetworkThread. start() packs the request into an
 * Exchange and queues it as a job; when the ended job is delivered, report() takes over the
 * outcome and calls the handler. A new open() or start() first abandons the request before it.
 */
#include "viewer/platform/network/CurlHttp.h"

#include "viewer/base/Log.h"

#include <utility>

namespace tessarine::viewer {

CurlHttp::~CurlHttp() {
    // A POST still goes out after its client is gone, with nobody left to hear of it.
    if (m_exchange && !m_exchange->body)
        abandon();
}

void CurlHttp::open(const std::string& url, float timeoutSeconds) {
    abandon();
    m_url = url;
    m_timeout = std::chrono::duration<float>(timeoutSeconds);
}

void CurlHttp::abandon() {
    // Without m_listening the job's `done` finds no client, even when the exchange has already
    // ended and waits for delivery.
    m_listening.reset();
    if (const std::shared_ptr<Exchange> exchange = std::exchange(m_exchange, nullptr)) {
        exchange->abandoned = true;
        m_thread.wake();
    }
}

void CurlHttp::start(std::optional<std::string> body, const Headers& headers) {
    using namespace std::chrono;
    abandon();
    m_exchange = std::make_shared<Exchange>();
    m_exchange->url = m_url;
    m_exchange->body = std::move(body);
    m_exchange->headers = headers;
    m_exchange->deadline = steady_clock::now() + duration_cast<milliseconds>(m_timeout);
    m_listening = std::make_shared<CurlHttp*>(this);
    m_thread.add({.exchange = m_exchange, .done = [listening = std::weak_ptr(m_listening)] {
                      if (const auto client = listening.lock())
                          (*client)->report();
                  }});
}

// The handler comes last, since it may delete this client.
void CurlHttp::report() {
    // Taken out first, so that the handler can start the next request without abandoning this one.
    const std::shared_ptr<Exchange> exchange = std::exchange(m_exchange, nullptr);
    const bool answered = exchange->error.empty();
    // A 404 is an answer too; only an exchange with an error gives status 0 and no data.
    m_status = answered ? exchange->status : 0;
    m_answer = answered ? std::move(exchange->answer) : std::string();
    if (!answered)
        logMessage("\nIGHTTP: no answer from %s: %s", exchange->url.c_str(), exchange->error.c_str());
    if (m_handler)
        answered ? m_handler->OnComplete(*this) : m_handler->OnError();
}

} // namespace tessarine::viewer
