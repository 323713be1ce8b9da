#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

namespace tessarine::viewer {

/// Keeps a user to one Viewer. The first copy holds a lock and listens on a socket; a later one of the same game knocks
/// there.
class SingleInstance {
public:
    /// Where no lock can be made, every copy counts as the first. A copy that was told to end still holds the lock
    /// for a moment, so a later one waits that long for it. `game` is the folder that this copy is to play.
    SingleInstance(const std::filesystem::path& folder, const std::filesystem::path& game,
                   std::chrono::milliseconds patience = std::chrono::seconds(3));
    ~SingleInstance();
    SingleInstance(const SingleInstance&) = delete;
    SingleInstance& operator=(const SingleInstance&) = delete;

    [[nodiscard]] bool isFirst() const { return m_first; }
    /// The folder that the first copy plays, if that is another one.
    [[nodiscard]] const std::optional<std::string>& otherGame() const { return m_otherGame; }
    /// Whether another copy was started since the last call. Never waits.
    [[nodiscard]] bool takeKnock() const;

private:
    [[nodiscard]] bool tryLock() const;

    int m_lock;
    int m_socket;
    bool m_first;
    std::optional<std::string> m_otherGame;
};

} // namespace tessarine::viewer
