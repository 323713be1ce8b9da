#include "common/files/OpenFile.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace tessarine {

namespace {

/// A pipe would keep its reader waiting, and a device might never end.
std::FILE* openForReading(const char* path) {
    const int file = open(path, O_RDONLY | O_NONBLOCK | O_CLOEXEC);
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
    return openForReading(path);
}

} // namespace

OpenFile openFile(const std::filesystem::path& path, OpenFor purpose, std::error_code& error) {
    OpenFile file(openFor(purpose, path.c_str()));
    error = file ? std::error_code() : std::error_code(errno, std::generic_category());
    return file;
}

bool seekFile(std::FILE* file, std::uint64_t position) {
    return fseeko(file, static_cast<off_t>(position), SEEK_SET) == 0;
}

bool flushToDisk(std::FILE* file) {
    // Some network file systems cannot sync; that is no failure of the write.
    return fsync(fileno(file)) == 0 || errno == EINVAL;
}

} // namespace tessarine
