#pragma once

#include <cerrno>
#include <fcntl.h>
#include <linux/openat2.h>
#include <optional>
#include <sys/syscall.h>
#include <unistd.h>

namespace tessarine {

/// Opens a path of which no name is a link; -1 with the reason in `errno` when it fails. Nothing where the system
/// cannot do this: older ones do not know the call, and some containers do not let it through.
[[nodiscard]] inline std::optional<int> openWithoutLinks(const char* path, int flags) {
    const open_how how{static_cast<std::uint64_t>(flags), 0, RESOLVE_NO_SYMLINKS};
    const long file = syscall(SYS_openat2, AT_FDCWD, path, &how, sizeof how);
    if (file < 0 && (errno == ENOSYS || errno == EPERM))
        return std::nullopt;
    return static_cast<int>(file);
}

} // namespace tessarine
