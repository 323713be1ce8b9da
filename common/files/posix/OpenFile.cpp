/*
 * Opens files as C streams and works on what is open rather than on what its path may name later.
 * Each way in gets a descriptor first, wraps it with `fdopen`, and passes through `opened`, which
 * turns `errno` into the caller's error code. Readers get ordinary files only, and a held folder
 * is reached through its descriptor.
 */
#include "common/files/ResolvedPath.h"
#include "common/files/posix/WithoutLinks.h"

#include <sys/stat.h>

namespace tessarine {

namespace {

/// A pipe would keep its reader waiting.
constexpr int kToRead = O_RDONLY | O_NONBLOCK | O_CLOEXEC;

// The ordinary `open` steps in only where the system lacks the link-free call. A path refused for
// a link gives -1 and is not tried again.
int openReal(const std::filesystem::path& real, int flags) {
    const std::optional<int> file = openWithoutLinks(real.c_str(), flags);
    return file ? *file : open(real.c_str(), flags);
}

/// A device might never end.
std::FILE* readerOf(int file) {
    // The type is asked of the descriptor, so the answer fits what will be read. `errno` is set
    // after `close`, which may change it.
    if (struct stat status{}; file >= 0 && fstat(file, &status) == 0 && !S_ISREG(status.st_mode)) {
        close(file);
        errno = S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
        return nullptr;
    }
    return file >= 0 ? fdopen(file, "rb") : nullptr;
}

/// What is written never lands where a link leads, and no pipe keeps the writer waiting either.
std::FILE* writerOf(const char* path, int flags, const char* mode) {
    // `O_NOFOLLOW` covers only the last name of the path. With `O_NONBLOCK`, a pipe that nobody
    // reads fails at once.
    constexpr int kToWrite = O_WRONLY | O_CREAT | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC;
    constexpr mode_t kReadAndWrite = 0666;
    const int file = open(path, kToWrite | flags, kReadAndWrite);
    return file >= 0 ? fdopen(file, mode) : nullptr;
}

// `Creating` fails when the name exists, `Writing` empties the file, and `Appending` puts each
// write at the end.
std::FILE* openFor(OpenFor purpose, const char* path) {
    switch (purpose) {
    case OpenFor::Reading:
        break;
    case OpenFor::Creating:
        return writerOf(path, O_EXCL, "wb");
    case OpenFor::Writing:
        return writerOf(path, O_TRUNC, "wb");
    case OpenFor::Appending:
        return writerOf(path, O_APPEND, "ab");
    }
    return readerOf(open(path, kToRead));
}

/// Leads to what is open, whatever has its path by now. Some containers have no such names.
std::filesystem::path nameOf(int open, const std::filesystem::path& path) {
    const std::string name = "/proc/self/fd/" + std::to_string(open);
    // Asked once, with the first descriptor, and kept for the life of the program.
    static const bool hasNames = access(name.c_str(), F_OK) == 0;
    return hasNames ? std::filesystem::path(name) : path;
}

OpenFile opened(std::FILE* file, std::error_code& error) {
    // Reads `errno`, so no other call may come between the failed opening and this one.
    error = file ? std::error_code() : std::error_code(errno, std::generic_category());
    return OpenFile(file);
}

} // namespace

OpenFile openFile(const std::filesystem::path& path, OpenFor purpose, std::error_code& error) {
    return opened(openFor(purpose, path.c_str()), error);
}

OpenFile openResolved(const std::filesystem::path& real, std::error_code& error) {
    return opened(readerOf(openReal(real, kToRead)), error);
}

std::uint64_t sizeOfOpen(std::FILE* file) {
    struct stat status {};
    return fstat(fileno(file), &status) == 0 ? static_cast<std::uint64_t>(status.st_size) : 0;
}

std::filesystem::path nameWhileOpen(std::FILE* file, const std::filesystem::path& real) {
    return nameOf(fileno(file), real);
}

bool setAccess(const std::filesystem::path& entry, std::filesystem::perms permissions) {
    return fchmodat(AT_FDCWD, entry.c_str(), static_cast<mode_t>(permissions), AT_SYMLINK_NOFOLLOW) == 0;
}

void setWriteTime(const std::filesystem::path& entry, std::chrono::milliseconds sinceEpoch) {
    // Rounds down, as the nanoseconds may not be negative: -1 ms becomes -1 s and 999,000,000 ns.
    const auto seconds = std::chrono::floor<std::chrono::seconds>(sinceEpoch);
    const std::chrono::nanoseconds rest = sinceEpoch - seconds;
    // The first entry is the access time, which `UTIME_OMIT` leaves alone.
    const timespec times[]{{0, UTIME_OMIT}, {seconds.count(), rest.count()}};
    utimensat(AT_FDCWD, entry.c_str(), times, AT_SYMLINK_NOFOLLOW);
}

HeldFolder::Handle HeldFolder::hold(std::filesystem::path& real, std::error_code& error) {
    const int folder = openReal(real, O_PATH | O_DIRECTORY | O_CLOEXEC);
    error = folder >= 0 ? std::error_code() : std::error_code(errno, std::generic_category());
    if (folder < 0)
        return nullptr;
    // The new path leads through the descriptor, so it holds only until the handle's deleter
    // closes that.
    real = nameOf(folder, real);
    return {new int(folder), [](const int* held) {
                close(*held);
                delete held;
            }};
}

bool seekFile(std::FILE* file, std::uint64_t position) {
    return fseeko(file, static_cast<off_t>(position), SEEK_SET) == 0;
}

// Covers what the stream has handed to the system; bytes still in its buffer need an `fflush`
// first.
bool flushToDisk(std::FILE* file) {
    // Some network file systems cannot sync; that is no failure of the write.
    return fsync(fileno(file)) == 0 || errno == EINVAL;
}

} // namespace tessarine
