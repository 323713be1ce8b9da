#include "common/files/LockHolder.h"

#include "common/files/Drafts.h"
#include "common/files/Entries.h"
#include "common/files/FreeName.h"
#include "common/files/Paths.h"
#include "common/files/ProcessMark.h"
#include "common/files/ResolvedPath.h"

#include <cerrno>
#include <tuple>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

fs::path ownMarker(fs::path lockFile) {
    return lockFile += '.' + processMark();
}

std::error_code putMarker(const fs::path& lockFile) {
    const fs::path marker = ownMarker(lockFile);
    std::error_code error;
    if (!openToWrite(marker, OpenFor::Creating, error) && error == std::errc::file_exists && removeEntry(marker))
        std::ignore = openToWrite(marker, OpenFor::Creating, error);
    return error;
}

std::error_code writeOwner(const fs::path& draft, std::string_view owner) {
    std::error_code error;
    OpenFile file = openToWrite(draft, OpenFor::Creating, error);
    if (!file)
        return error;
    // Not every system tells of a full disk when it closes the file.
    const bool isWritten = (owner.empty() || std::fwrite(owner.data(), 1, owner.size(), file.get()) == owner.size()) &&
                           std::fflush(file.get()) == 0;
    if (std::fclose(file.release()) != 0 || !isWritten)
        error = {errno, std::generic_category()};
    return error;
}

std::error_code makeLock(const fs::path& lockFile, std::string_view owner, bool marked) {
    // Beside somebody else's lock, the marker could pass for that one's. A network folder may show a lock that is gone
    // for a while yet, until somebody opens it.
    std::error_code error;
    if (openFile(lockFile, OpenFor::Reading, error) ||
        (error == std::errc::permission_denied && entryKind(lockFile) != EntryKind::None))
        return std::make_error_code(std::errc::file_exists);
    // The marker must not be older than its lock.
    const fs::path draft = draftBeside(lockFile);
    error = writeOwner(draft, owner);
    if (!error && marked)
        error = putMarker(lockFile);
    if (const Result<HeldFolder> held = HeldFolder::of("write", lockFile); !error && held)
        error = takeName(held->entry().parent_path() / draft.filename(), held->entry());
    else if (!error)
        error = std::make_error_code(std::errc::permission_denied);
    if (error) {
        removeEntry(draft);
        if (marked)
            unmarkLock(lockFile);
    }
    return error;
}

} // namespace

std::error_code makeLock(const fs::path& lockFile, std::string_view owner) {
    return makeLock(lockFile, owner, true);
}

std::error_code makeLastingLock(const fs::path& lockFile, std::string_view owner) {
    return makeLock(lockFile, owner, false);
}

bool markLock(const fs::path& lockFile) {
    return !putMarker(lockFile);
}

bool unmarkLock(const fs::path& lockFile) {
    return removeEntry(ownMarker(lockFile));
}

bool isMarkerLost(const fs::path& lockFile) {
    // A network folder may go on naming it for a while, until somebody opens it.
    std::error_code error;
    return !openFile(ownMarker(lockFile), OpenFor::Reading, error) && error == std::errc::no_such_file_or_directory;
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
