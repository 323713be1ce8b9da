/*
 * Replaces the network with a list of requests that a test answers by hand. Each client adds its
 * request with a weak link to a listener that it alone owns; answering queues a call to that
 * listener, and `deliver` runs the queue. The client's handler thus hears of an answer during
 * delivery, not while the test gives it.
 */
#include "tests/support/online/FakeNetwork.h"

namespace tessarine::test {
namespace {

class FakeHttp final : public viewer::IGHTTP {
public:
    explicit FakeHttp(FakeNetwork& network) : m_network(network) {}

    void setHandler(viewer::IGHTTPHandler* handler) override { m_handler = handler; }
    // Letting go of the listener cancels the request before: it can no longer be found, and an
    // answer already queued for it does nothing.
    void open(const std::string& url, float) override { m_url = url, m_listener.reset(); }
    void send() override { post({}, {}); }
    void post(std::string_view body, const Headers& headers) override {
        m_listener = std::make_shared<Listener>([this](std::optional<std::string> answer, int status) {
            // Stored before the handler is called, since it reads them back from this object. A
            // missing body becomes empty text and leads to `OnError`.
            m_answer = answer.value_or("");
            m_status = status;
            if (m_handler)
                answer ? m_handler->OnComplete(*this) : m_handler->OnError();
        });
        m_network.requests.push_back({m_url, std::string(body), headers, m_listener});
    }
    std::string_view getData() const override { return m_answer; }
    int status() const override { return m_status; }

private:
    using Listener = decltype(FakeNetwork::Request::listener)::element_type;

    FakeNetwork& m_network;
    viewer::IGHTTPHandler* m_handler = nullptr;
    std::string m_url;
    std::shared_ptr<Listener> m_listener;
    std::string m_answer;
    int m_status = 0;
};

} // namespace

std::unique_ptr<viewer::IGHTTP> FakeNetwork::createHttp() {
    return std::make_unique<FakeHttp>(*this);
}

void FakeNetwork::runInBackground(std::function<void()> work, std::function<void()> done) {
    // The work is done at once, on the calling thread; only `done` waits for `deliver`.
    work();
    m_due.push_back(std::move(done));
}

void FakeNetwork::deliver() {
    for (const auto& handler : std::exchange(m_due, {}))
        handler();
}

// Returns without waiting and ignores the deadline. The hook is the test's chance to answer, and
// the result tells whether anything can be delivered.
bool FakeNetwork::await(std::chrono::steady_clock::time_point) {
    if (whileAwaited)
        whileAwaited();
    return !m_due.empty();
}

bool FakeNetwork::answer(std::string_view address, std::optional<std::string> body, int status) {
    const auto request = std::ranges::find_if(requests, [&](const Request& each) {
        return !each.answered && !each.listener.expired() && each.url.find(address) != each.url.npos;
    });
    if (request == requests.end())
        return false;
    request->answered = true;
    // Locked only on delivery, because the client may go away after the answer was given.
    m_due.emplace_back([weak = request->listener, body = std::move(body), status] {
        if (const auto listener = weak.lock())
            (*listener)(body, status);
    });
    return true;
}

std::vector<std::string> FakeNetwork::bodies(std::string_view address) const {
    std::vector<std::string> found;
    for (const Request& request : requests) {
        if (request.url.find(address) != request.url.npos)
            found.push_back(request.body);
    }
    return found;
}

} // namespace tessarine::test
