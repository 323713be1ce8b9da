#pragma once

#include <chrono>
#include <filesystem>

namespace tessarine::viewer {

/// Keeps a user to one Viewer. The first copy holds a lock and listens on a socket; a later one knocks there.
class SingleInstance {
public:
    /// Where no lock can be made, every copy counts as the first. A copy that was told to end still holds the lock
    /// for a moment, so a later one waits that long for it.
    explicit SingleInstance(const std::filesystem::path& folder,
                            std::chrono::milliseconds patience = std::chrono::seconds(3));
    ~SingleInstance();
    SingleInstance(const SingleInstance&) = delete;
    SingleInstance& operator=(const SingleInstance&) = delete;

    [[nodiscard]] bool isFirst() const { return m_first; }
    /// Whether another copy was started since the last call. Never waits.
    [[nodiscard]] bool takeKnock() const;

private:
    [[nodiscard]] bool tryLock() const;

    int m_lock;
    int m_socket;
    bool m_first;
};

} // namespace tessarine::viewer
