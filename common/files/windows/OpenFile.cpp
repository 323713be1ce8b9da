/*
 * Opens files through CreateFileW as C streams and adds a few operations on open streams and on
 * paths. `openFile` turns the purpose into flags, retries while the file is busy, then passes the
 * system handle to a descriptor and that to a stream, so closing the stream closes all three.
 * Failures come back as an error code or a bool, and `setWriteTime` drops them.
 */
#include "common/files/ResolvedPath.h"

#include "common/files/OtherComputers.h"
#include "common/files/windows/Patience.h"

#include <cerrno>
#include <fcntl.h>
#include <io.h>

namespace tessarine {

namespace {

struct Way {
    DWORD access;
    DWORD disposition;
    int flags;
    const char* mode;
};

Way wayOf(OpenFor purpose) {
    switch (purpose) {
    case OpenFor::Reading:
        return {GENERIC_READ, OPEN_EXISTING, _O_RDONLY | _O_BINARY, "rb"};
    case OpenFor::Creating:
        return {GENERIC_WRITE, CREATE_NEW, _O_WRONLY | _O_BINARY, "wb"};
    case OpenFor::Writing:
        return {GENERIC_WRITE, CREATE_ALWAYS, _O_WRONLY | _O_BINARY, "wb"};
    case OpenFor::Appending:
        // Without FILE_WRITE_DATA the system puts each write at the end of the file, wherever the
        // stream's position is.
        return {FILE_APPEND_DATA | SYNCHRONIZE, OPEN_ALWAYS, _O_WRONLY | _O_APPEND | _O_BINARY, "ab"};
    }
    return {};
}

} // namespace

OpenFile openFile(const std::filesystem::path& path, OpenFor purpose, std::error_code& error) {
    const Way way = wayOf(purpose);
    // A path out of reach becomes an empty name, which CreateFileW refuses, so it ends in the same
    // error return as other failures.
    const std::wstring name = isOutOfReach(path) ? std::wstring() : systemPath(path);
    HANDLE handle = INVALID_HANDLE_VALUE;
    error = tryPatiently(path, [&] {
        handle = CreateFileW(name.c_str(), way.access, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, nullptr,
                             way.disposition, FILE_ATTRIBUTE_NORMAL, nullptr);
        return handle != INVALID_HANDLE_VALUE;
    });
    if (error)
        return nullptr;
    // From here on the descriptor owns the handle; only when this call fails must the handle be
    // closed by itself.
    const int descriptor = _open_osfhandle(reinterpret_cast<std::intptr_t>(handle), way.flags);
    if (descriptor < 0)
        CloseHandle(handle);
    OpenFile file(descriptor < 0 ? nullptr : _fdopen(descriptor, way.mode));
    if (!file) {
        error = {errno, std::generic_category()};
        _close(descriptor);
    }
    return file;
}

// Windows follows no link of a shared folder to a place of this machine.

OpenFile openResolved(const std::filesystem::path& real, std::error_code& error) {
    return openFile(real, OpenFor::Reading, error);
}

std::uint64_t sizeOfOpen(std::FILE* file) {
    return static_cast<std::uint64_t>(_filelengthi64(_fileno(file)));
}

std::filesystem::path nameWhileOpen(std::FILE*, const std::filesystem::path& real) {
    return real;
}

// Windows heeds only the write permissions here: they clear or set the read-only attribute.
bool setAccess(const std::filesystem::path& entry, std::filesystem::perms permissions) {
    std::error_code error;
    std::filesystem::permissions(entry, permissions, error);
    return !error;
}

void setWriteTime(const std::filesystem::path& entry, std::chrono::milliseconds sinceEpoch) {
    // Windows counts steps of 100 ns from the year 1601.
    constexpr std::int64_t kStepsPerMillisecond = 10'000;
    constexpr std::int64_t kEpoch = 116'444'736'000'000'000;
    // One second, 1000 ms, adds 10,000,000 steps; times before 1970 are negative and lower the
    // sum.
    const std::int64_t steps = kEpoch + sinceEpoch.count() * kStepsPerMillisecond;
    const FILETIME time{static_cast<DWORD>(steps), static_cast<DWORD>(steps >> 32)};
    // Without FILE_FLAG_BACKUP_SEMANTICS a folder cannot be opened, so its time stays as it was.
    const HANDLE file = CreateFileW(systemPath(entry).c_str(), FILE_WRITE_ATTRIBUTES,
                                    FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, nullptr, OPEN_EXISTING,
                                    FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE)
        return;
    SetFileTime(file, nullptr, nullptr, &time);
    CloseHandle(file);
}

// Holds nothing: null with a cleared error is the successful result here.
HeldFolder::Handle HeldFolder::hold(std::filesystem::path&, std::error_code& error) {
    error.clear();
    return nullptr;
}

bool seekFile(std::FILE* file, std::uint64_t position) {
    return _fseeki64(file, static_cast<long long>(position), SEEK_SET) == 0;
}

bool flushToDisk(std::FILE* file) {
    if (FlushFileBuffers(reinterpret_cast<HANDLE>(_get_osfhandle(_fileno(file)))))
        return true;
    // Some network file systems cannot sync; that is no failure of the write.
    const DWORD reason = GetLastError();
    // FlushFileBuffers reports through GetLastError alone, so errno is set here; it has a meaning
    // only when the result is false.
    errno = EIO;
    return reason == ERROR_INVALID_FUNCTION || reason == ERROR_NOT_SUPPORTED;
}

} // namespace tessarine
