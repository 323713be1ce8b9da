#pragma once

#include <filesystem>
#include <memory>
#include <string>

namespace tessarine::viewer {

/// What the copies of the Viewer that one user starts have in common: a lock that only one can have, and word of the
/// game that this one plays. The system frees the lock of a copy that ends in any way.
class InstanceLock {
public:
    explicit InstanceLock(const std::filesystem::path& folder);
    ~InstanceLock();
    InstanceLock(const InstanceLock&) = delete;
    InstanceLock& operator=(const InstanceLock&) = delete;

    /// Also true where no lock can be made.
    [[nodiscard]] bool tryLock();

    /// For the copy that has the lock.
    void tellGame(const std::string& folder);
    /// Whether another copy wants this one's window in front. Never waits.
    [[nodiscard]] bool takeKnock() const;

    /// For the others: the game that is played, empty when that is unknown.
    [[nodiscard]] std::string toldGame() const;
    /// Brings the first copy's window to the front, or asks that copy to do so.
    void knock() const;

private:
    struct Shared;
    std::unique_ptr<Shared> m_shared;
};

} // namespace tessarine::viewer
