#include "common/files/LockHolder.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"
#include "common/files/ProcessMark.h"
#include "common/files/ResolvedPath.h"

namespace tessarine {

namespace fs = std::filesystem;

namespace {

fs::path ownMarker(fs::path lockFile) {
    return lockFile += '.' + processMark();
}

} // namespace

bool markLock(const fs::path& lockFile) {
    // In one step, since colleagues take a lock without its marker for one in use, also when its holder is killed here.
    const fs::path marker = ownMarker(lockFile);
    std::error_code error;
    return openToWrite(marker, OpenFor::Creating, error) ||
           (removeEntry(marker) && openToWrite(marker, OpenFor::Creating, error));
}

bool unmarkLock(const fs::path& lockFile) {
    return removeEntry(ownMarker(lockFile));
}

bool removeMarkedLock(const fs::path& lockFile) {
    const Result<HeldFolder> held = HeldFolder::of("remove", lockFile);
    if (!held)
        return false;
    const fs::path marker = ownMarker(held->entry());
    std::error_code ignored;
    if (!fs::exists(statusAt(marker)) || replaceEntry(held->entry(), marker))
        return false;
    // Whatever becomes of the marker, the next lock of that name is somebody else's.
    removeEntry(marker, ignored);
    return true;
}

std::optional<LockHolder> lockHolder(const fs::path& lockFile) {
    std::error_code error;
    const fs::file_time_type locked = writeTimeAt(lockFile, error);
    // A network folder may show a lock that is gone for a while yet, until somebody opens it.
    if (error || (!openFile(lockFile, OpenFor::Reading, error) && error == std::errc::no_such_file_or_directory))
        return std::nullopt;
    error.clear();
    const std::string start = pathToUtf8(lockFile.filename()) + '.';
    std::optional<LockHolder> holder;
    for (const fs::path& entry : entriesWithin(lockFile.parent_path(), error)) {
        const std::string name = pathToUtf8(entry.filename());
        // A program that is killed may leave its marker there, and so does an older version that takes a lock over.
        if (std::error_code gone; !name.starts_with(start) || writeTimeAt(entry, gone) < locked || gone)
            continue;
        holder = {entry, !isMarkOfEndedProcess(name.substr(start.size())), entry == ownMarker(lockFile)};
        // Where a clock has been set back, what was left there may seem newer than the lock.
        if (holder->isRunning)
            break;
    }
    return holder;
}

bool removeLockOf(const LockHolder& holder, const fs::path& lockFile) {
    const Result<HeldFolder> held = HeldFolder::of("remove", lockFile);
    if (!held)
        return false;
    // Of several programs that see this, only the one that gets the marker removes the lock: the others might remove
    // the next one. Should it be killed then, the lock is known to be abandoned.
    const fs::path formerMarker = held->entry().parent_path() / holder.marker.filename();
    const fs::path marker = ownMarker(held->entry());
    if (formerMarker != marker && replaceEntry(formerMarker, marker))
        return false;
    const std::error_code failed = replaceEntry(held->entry(), marker);
    std::error_code ignored;
    if (!failed || failed == std::errc::no_such_file_or_directory)
        removeEntry(marker, ignored);
    else if (formerMarker != marker)
        replaceEntry(marker, formerMarker);
    return !failed;
}

bool removeAbandonedLock(const fs::path& lockFile) {
    const std::optional<LockHolder> holder = lockHolder(lockFile);
    return holder && !holder->isRunning && removeLockOf(*holder, lockFile);
}

void removeAbandonedLocks(const fs::path& folder) {
    std::error_code ignored;
    for (const fs::path& entry : entriesWithin(folder, ignored)) {
        constexpr const char* kEnding = ".lock";
        if (entry.extension() == kEnding)
            removeAbandonedLock(entry);
        // Its program was killed after it had given the lock back.
        else if (entry.stem().extension() == kEnding && entryKind(folder / entry.stem()) == EntryKind::None &&
                 isMarkOfEndedProcess(pathToUtf8(entry.extension()).substr(1)))
            removeEntry(entry);
    }
}

bool isLockHeld(const fs::path& lockFile) {
    return !removeAbandonedLock(lockFile) && fs::exists(statusAt(lockFile));
}

} // namespace tessarine
