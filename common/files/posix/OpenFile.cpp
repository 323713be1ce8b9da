#include "common/files/OpenFile.h"

#include <cerrno>
#include <unistd.h>

namespace tessarine {

namespace {

const char* modeOf(OpenFor purpose) {
    switch (purpose) {
    case OpenFor::Reading:
        return "rb";
    case OpenFor::Creating:
        return "wbx";
    case OpenFor::Writing:
        return "wb";
    case OpenFor::Appending:
        return "ab";
    }
    return "rb";
}

} // namespace

OpenFile openFile(const std::filesystem::path& path, OpenFor purpose, std::error_code& error) {
    OpenFile file(std::fopen(path.c_str(), modeOf(purpose)));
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
