#pragma once

#include "viewer/media/services/IGHTTP.h"

#include <chrono>
#include <functional>
#include <memory>

namespace tessarine::viewer {

/// The way to servers. Its work is done beside the game, which hears of the results in `deliver` and nowhere else.
class INetwork {
public:
    virtual ~INetwork() = default;
    /// The client must not outlive the network.
    [[nodiscard]] virtual std::unique_ptr<IGHTTP> createHttp() = 0;
    /// `work` must touch nothing of the game. `done` runs in a `deliver` after it.
    virtual void runInBackground(std::function<void()> work, std::function<void()> done) = 0;
    /// Runs the handlers of all that has ended.
    virtual void deliver() = 0;
    /// Waits until there is something to deliver. False when there is nothing by then.
    [[nodiscard]] virtual bool await(std::chrono::steady_clock::time_point deadline) = 0;
};

} // namespace tessarine::viewer
