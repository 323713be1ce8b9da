#include "common/files/SaveLock.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/LockHolder.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"

#include <chrono>
#include <thread>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

/// So named, it passes for a draft, which no copy or export takes along.
constexpr const char* kPrefix = ".saving-lock-";

/// Its program was killed on another machine, or has a question open. Only one of those who wait may remove the lock.
/// False when nobody can, as in a folder that has become read-only.
bool removeForgotten(const fs::path& lockFile) {
    std::error_code gone;
    const fs::file_time_type locked = writeTimeAt(lockFile, gone);
    if (const std::optional<LockHolder> holder = lockHolder(lockFile))
        return removeLockOf(*holder, lockFile) || entryKind(holder->marker) == EntryKind::None;
    // Another one may have been quicker, and have a lock of its own there by now.
    return removeEntry(lockFile) || gone || writeTimeAt(lockFile, gone) != locked || gone;
}

} // namespace

SaveLock::SaveLock(const fs::path& target)
    : m_lockFile(target.parent_path() / pathFromUtf8(kPrefix + pathToUtf8(target.filename()))) {
    takeAnew();
}

void SaveLock::takeAnew() {
    using std::chrono_literals::operator""ms;
    constexpr auto kPause = 20ms;
    constexpr int kPauses = 1000;
    m_held = false;
    // No program's lock, but a stranger's link or folder, which nobody would ever give back.
    if (const EntryKind kind = entryKind(m_lockFile);
        kind != EntryKind::None && kind != EntryKind::File && !removeEntry(m_lockFile))
        return;
    if (!checkLinks("write", m_lockFile))
        return;
    for (int pauses = 0; const std::error_code error = makeLock(m_lockFile, {});) {
        if (error != std::errc::file_exists)
            return;
        if (removeAbandonedLock(m_lockFile))
            continue;
        if (++pauses % kPauses == 0 && !removeForgotten(m_lockFile))
            return;
        std::this_thread::sleep_for(kPause);
    }
    m_held = true;
}

bool SaveLock::isBroken() const {
    return m_held && isMarkerLost(m_lockFile);
}

SaveLock::~SaveLock() {
    // Without its marker it is somebody else's by now.
    if (m_held)
        removeMarkedLock(m_lockFile);
}

} // namespace tessarine
