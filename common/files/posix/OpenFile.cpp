#include "common/files/ResolvedPath.h"

#include <cerrno>
#include <fcntl.h>
#include <linux/openat2.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace tessarine {

namespace {

/// A pipe would keep its reader waiting.
constexpr int kToRead = O_RDONLY | O_NONBLOCK | O_CLOEXEC;

int openWithoutLinks(const std::filesystem::path& path, int flags) {
    const open_how how{static_cast<std::uint64_t>(flags), 0, RESOLVE_NO_SYMLINKS};
    const long file = syscall(SYS_openat2, AT_FDCWD, path.c_str(), &how, sizeof how);
    // Older systems do not know the call, and some containers do not let it through.
    const bool isMissing = file < 0 && (errno == ENOSYS || errno == EPERM);
    return isMissing ? open(path.c_str(), flags) : static_cast<int>(file);
}

/// A device might never end.
std::FILE* readerOf(int file) {
    if (struct stat status{}; file >= 0 && fstat(file, &status) == 0 && !S_ISREG(status.st_mode)) {
        close(file);
        errno = S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
        return nullptr;
    }
    return file >= 0 ? fdopen(file, "rb") : nullptr;
}

std::FILE* openFor(OpenFor purpose, const char* path) {
    switch (purpose) {
    case OpenFor::Reading:
        break;
    case OpenFor::Creating:
        return std::fopen(path, "wbx");
    case OpenFor::Writing:
        return std::fopen(path, "wb");
    case OpenFor::Appending:
        return std::fopen(path, "ab");
    }
    return readerOf(open(path, kToRead));
}

OpenFile opened(std::FILE* file, std::error_code& error) {
    error = file ? std::error_code() : std::error_code(errno, std::generic_category());
    return OpenFile(file);
}

} // namespace

OpenFile openFile(const std::filesystem::path& path, OpenFor purpose, std::error_code& error) {
    return opened(openFor(purpose, path.c_str()), error);
}

OpenFile openResolved(const std::filesystem::path& real, std::error_code& error) {
    return opened(readerOf(openWithoutLinks(real, kToRead)), error);
}

HeldFolder::Handle HeldFolder::hold(std::filesystem::path& real, std::error_code& error) {
    const int folder = openWithoutLinks(real, O_PATH | O_DIRECTORY | O_CLOEXEC);
    error = folder >= 0 ? std::error_code() : std::error_code(errno, std::generic_category());
    if (folder < 0)
        return nullptr;
    const std::filesystem::path name = "/proc/self/fd/" + std::to_string(folder);
    if (std::error_code ignored; std::filesystem::is_directory(name, ignored))
        real = name;
    return {new int(folder), [](const int* held) {
                close(*held);
                delete held;
            }};
}

bool seekFile(std::FILE* file, std::uint64_t position) {
    return fseeko(file, static_cast<off_t>(position), SEEK_SET) == 0;
}

bool flushToDisk(std::FILE* file) {
    // Some network file systems cannot sync; that is no failure of the write.
    return fsync(fileno(file)) == 0 || errno == EINVAL;
}

} // namespace tessarine
