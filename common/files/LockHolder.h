#pragma once

// A lock file names only a user, who may have several programs open, or one that was killed. So an empty file beside
// it, the marker, names the program. Older versions know no markers and go by the lock file alone.

#include <filesystem>
#include <optional>
#include <string_view>
#include <system_error>

namespace tessarine {

/// Makes a lock, which holds the name of its owner, with this program's marker beside it. It is never there without
/// either: should the program be killed then, nobody could tell that it has ended. Fails with `std::errc::file_exists`
/// when somebody has the lock already.
std::error_code makeLock(const std::filesystem::path& lockFile, std::string_view owner);
/// One that outlives this program has no marker.
std::error_code makeLastingLock(const std::filesystem::path& lockFile, std::string_view owner);

/// Puts this program's marker beside a lock that it has taken, or takes it away; false when that fails.
bool markLock(const std::filesystem::path& lockFile);
bool unmarkLock(const std::filesystem::path& lockFile);
/// Whether this program's marker is gone: another one has taken the lock away.
[[nodiscard]] bool isMarkerLost(const std::filesystem::path& lockFile);
/// Removes a lock that this program has marked; it too is never there without its marker. False when that cannot be
/// done, or the marker is gone.
bool removeMarkedLock(const std::filesystem::path& lockFile);

struct LockHolder {
    std::filesystem::path marker;
    /// Of a program on another machine nothing is known, so it counts as running.
    bool isRunning = true;
    bool isThisProgram = false;
};

/// Nothing when there is no lock, or when its holder left no marker.
[[nodiscard]] std::optional<LockHolder> lockHolder(const std::filesystem::path& lockFile);

/// Removes a lock from its holder. Like `removeMarkedLock`, it never leaves one that nobody can tell to be abandoned.
/// False when the lock stays, or when another program was quicker.
bool removeLockOf(const LockHolder& holder, const std::filesystem::path& lockFile);
/// Removes the lock of a program that is known to have ended; false when it stays.
bool removeAbandonedLock(const std::filesystem::path& lockFile);

/// The same for all the files of a folder that end in ".lock", with what is left of those that are gone.
void removeAbandonedLocks(const std::filesystem::path& folder);

/// Whether a lock is there, other than an abandoned one, which is removed.
[[nodiscard]] bool isLockHeld(const std::filesystem::path& lockFile);

} // namespace tessarine
