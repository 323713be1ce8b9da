#pragma once

#include "viewer/platform/system/InstanceLock.h"

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

namespace tessarine::viewer {

/// Keeps a user to one Viewer. A later copy of the same game only brings the first one's window to the front.
class SingleInstance {
public:
    /// Where no lock can be made, every copy counts as the first. A copy that was told to end still holds the lock
    /// for a moment, so a later one waits that long for it. `game` is the folder that this copy is to play.
    SingleInstance(const std::filesystem::path& folder, const std::filesystem::path& game,
                   std::chrono::milliseconds patience = std::chrono::seconds(3));

    [[nodiscard]] bool isFirst() const { return m_first; }
    /// The folder that the first copy plays, if that is another one.
    [[nodiscard]] const std::optional<std::string>& otherGame() const { return m_otherGame; }
    /// Whether another copy was started since the last call. Never waits.
    [[nodiscard]] bool takeKnock() const { return m_lock.takeKnock(); }

private:
    InstanceLock m_lock;
    bool m_first;
    std::optional<std::string> m_otherGame;
};

} // namespace tessarine::viewer
