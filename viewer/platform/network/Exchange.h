#pragma once

#include "viewer/media/services/IGHTTP.h"

#include <atomic>
#include <chrono>
#include <optional>

namespace tessarine::viewer {

/// One request and what became of it. The game fills the request before it hands this to the network's thread, and
/// reads the outcome only after it has come back.
struct Exchange {
    std::string url;
    /// A POST has one.
    std::optional<std::string> body;
    IGHTTP::Headers headers;
    std::chrono::steady_clock::time_point deadline;
    /// Set by the game at any time: the exchange ends where it stands.
    std::atomic<bool> abandoned = false;

    int status = 0;
    std::string answer;
    /// Why no whole answer came; empty when one did.
    std::string error;
};

} // namespace tessarine::viewer
