#pragma once

#include <filesystem>

namespace tessarine {

/// Held from the look at whether somebody else has written a file until that file is replaced. Another program that is
/// about to do the same waits, and then sees the new version.
class SaveLock {
public:
    /// Goes on without a lock where none can be made: the save itself then tells what is wrong.
    explicit SaveLock(const std::filesystem::path& target);
    ~SaveLock();
    SaveLock(const SaveLock&) = delete;
    SaveLock& operator=(const SaveLock&) = delete;

    /// Whether another program has broken the lock, as it does to one that is held for long.
    [[nodiscard]] bool isBroken() const;
    /// Waits until the others have saved.
    void takeAnew();

private:
    std::filesystem::path m_lockFile;
    bool m_held = false;
};

} // namespace tessarine
