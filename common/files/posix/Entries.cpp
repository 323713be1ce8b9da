/*
 * Wraps `std::filesystem` and a few POSIX calls so that failures come back as error codes or plain
 * values. Questions about an entry's kind look at the name itself, while status and times are
 * those of what a link leads to. No state is shared; `takeName` falls back on `replaceEntry`, and
 * `addFolder` may widen the rights of what it has made.
 */
#include "common/files/Entries.h"

#include "common/files/FreeName.h"
#include "common/files/posix/WithoutLinks.h"

#include <algorithm>
#include <sys/stat.h>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

/// Where the members of a group work together, most accounts would make a folder into which only they can write.
void letGroupWrite(const fs::path& newFolder) {
    // The descriptor pins the new folder, so the checks and the change of mode meet the same one
    // even if its name is reused.
    const int folder = open(newFolder.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (folder < 0)
        return;
    struct stat made {};
    struct stat around {};
    // With the same group, 0755 inside 0775 becomes 0775. The mask drops the file type but keeps
    // bits such as set-group-ID.
    if (fstat(folder, &made) == 0 && fstatat(folder, "..", &around, 0) == 0 && made.st_gid == around.st_gid &&
        (around.st_mode & S_IWGRP) != 0 && (made.st_mode & S_IWGRP) == 0)
        fchmod(folder, (made.st_mode & ALLPERMS) | S_IWGRP);
    close(folder);
}

} // namespace

// Does not follow a link, so one that leads nowhere is still a `Link`. A look that fails counts as
// `None`.
EntryKind entryKind(const fs::path& path) {
    std::error_code ignored;
    switch (fs::symlink_status(path, ignored).type()) {
    case fs::file_type::none:
    case fs::file_type::not_found:
        return EntryKind::None;
    case fs::file_type::regular:
        return EntryKind::File;
    case fs::file_type::directory:
        return EntryKind::Folder;
    case fs::file_type::symlink:
        return EntryKind::Link;
    default:
        return EntryKind::Other;
    }
}

fs::file_status statusAt(const fs::path& path) {
    std::error_code ignored;
    return fs::status(path, ignored);
}

fs::file_time_type writeTimeAt(const fs::path& path, std::error_code& error) {
    return fs::last_write_time(path, error);
}

// The later of both times, since a file copied in today may keep last year's write time, while its
// status change is of today. Gives the epoch on failure.
std::chrono::system_clock::time_point arrivalTimeAt(const fs::path& path) {
    struct stat status {};
    if (stat(path.c_str(), &status) != 0)
        return {};
    const auto sinceEpoch = [](const timespec& time) {
        return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
    };
    return std::chrono::system_clock::time_point(std::max(sinceEpoch(status.st_mtim), sinceEpoch(status.st_ctim)));
}

std::error_code addFolder(const fs::path& path) {
    std::error_code error;
    // For a folder that is already there this is false without an error, and its mode stays.
    if (fs::create_directory(path, error))
        letGroupWrite(path);
    return error;
}

std::vector<fs::path> entriesWithin(const fs::path& folder, std::error_code& error) {
    std::vector<fs::path> entries;
    for (fs::directory_iterator it(folder, error); !error && it != fs::directory_iterator(); it.increment(error))
        entries.push_back(it->path());
    return entries;
}

bool mayAddFiles(const fs::path& folder) {
    // A new entry needs write and search rights, asked here for the effective account.
    return faccessat(AT_FDCWD, folder.c_str(), W_OK | X_OK, AT_EACCESS) == 0;
}

std::error_code replaceEntry(const fs::path& source, const fs::path& target) {
    std::error_code error;
    fs::rename(source, target, error);
    return error;
}

// A hard link fails where the target exists, while a rename would replace it. So `file_exists`
// means that the name is taken.
std::error_code takeName(const fs::path& source, const fs::path& target) {
    std::error_code error;
    std::error_code ignored;
    fs::create_hard_link(source, target, error);
    if (!error)
        fs::remove(source, ignored);
    if (!error || error == std::errc::file_exists)
        return error;
    // On some disks a file has one name only. There an empty one keeps the place.
    const int place = open(target.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (place < 0)
        return {errno, std::generic_category()};
    close(place);
    // Replaces the empty file just made. If that fails, the empty file must go, or the name would
    // stay taken.
    error = replaceEntry(source, target);
    if (error)
        fs::remove(target, ignored);
    return error;
}

bool removeEntry(const fs::path& path, std::error_code& error) {
    return fs::remove(path, error);
}

std::error_code removeTree(const fs::path& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return error;
}

std::error_code copyLink(const fs::path& source, const fs::path& target) {
    std::error_code error;
    fs::copy_symlink(source, target, error);
    return error;
}

fs::path absolutePath(const fs::path& path) {
    std::error_code ignored;
    return fs::absolute(path, ignored).lexically_normal();
}

fs::path resolvedPath(const fs::path& path) {
    std::error_code error;
    // Most paths have no links. The system tells in one step, where the standard library asks about each name.
    if (const int entry = openWithoutLinks(path.c_str(), O_PATH | O_CLOEXEC).value_or(-1); entry >= 0) {
        close(entry);
        const fs::path real = absolutePath(path);
        // A trailing slash survives normalising: "/a/b/" has no file name, and its parent path is
        // "/a/b".
        return real.has_filename() ? real : real.parent_path();
    }
    if (fs::path real = fs::canonical(path, error); !error)
        return real;
    // `canonical` fails on a missing name; `weakly_canonical` resolves the part that exists and
    // appends the rest.
    const fs::path absolute = fs::absolute(path, error);
    const fs::path canonical = fs::weakly_canonical(absolute, error);
    return (error ? absolute : canonical).lexically_normal();
}

fs::path comparablePath(const fs::path& path) {
    return path;
}

} // namespace tessarine
