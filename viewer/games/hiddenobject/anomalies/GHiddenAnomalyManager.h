#pragma once

#include <memory>

namespace tessarine::viewer {
class GHiddenList;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

/// A disturbance that makes one game of a list harder.
class GHiddenAnomalyManager {
public:
    /// The one that the list's "anom" names. Null for none, and when its parameters do not let it run.
    [[nodiscard]] static std::shared_ptr<GHiddenAnomalyManager> create(GHiddenList& list);

    virtual ~GHiddenAnomalyManager() = default;
    virtual void start() = 0;
    virtual void stop() = 0;
    /// Only while the clock of the game runs.
    virtual void timer(float /*dt*/) {}
    /// An object has left the list, and the table has settled.
    virtual void onListChanged() {}
    /// The game is given up for another, or for another screen.
    virtual void leave() {}
    /// The player is back from the other screen, and plays on. Not called after `stop`.
    virtual void goOn() {}
};

} // namespace tessarine::viewer::hidden
