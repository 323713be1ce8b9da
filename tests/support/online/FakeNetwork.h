#pragma once

#include "viewer/media/services/INetwork.h"

#include <list>
#include <optional>

namespace tessarine::test {

/// A network on which the test answers each request by hand. The game hears of that in its next frame.
class FakeNetwork final : public viewer::INetwork {
public:
    struct Request {
        std::string url;
        std::string body;
        viewer::IGHTTP::Headers headers;
        /// Gone when its client has lost interest.
        std::weak_ptr<std::function<void(std::optional<std::string> body, int status)>> listener;
        bool answered = false;
    };

    std::unique_ptr<viewer::IGHTTP> createHttp() override;
    void runInBackground(std::function<void()> work, std::function<void()> done) override;
    void deliver() override;
    bool await(std::chrono::steady_clock::time_point deadline) override;

    /// Answers the oldest open request whose address holds this text; without a body it fails. False when there is
    /// none.
    bool answer(std::string_view address, std::optional<std::string> body, int status = viewer::IGHTTP::kStatusOk);
    /// Of all requests so far whose addresses hold this text.
    [[nodiscard]] std::vector<std::string> bodies(std::string_view address) const;

    std::list<Request> requests;
    /// Runs when the game waits for an answer. What is still open then comes too late.
    std::function<void()> whileAwaited;

private:
    std::vector<std::function<void()>> m_due;
};

} // namespace tessarine::test
