#pragma once

#include "common/files/Entries.h"

#include <string>
#include <system_error>
#include <windows.h>

namespace tessarine {

[[nodiscard]] inline std::error_code lastError() {
    return {static_cast<int>(GetLastError()), std::system_category()};
}

/// Editors, virus scanners and indexers hold a file for a moment, in which it can neither be replaced nor removed, and
/// a removed one keeps its name until all have let go of it. So `attempt` is made again for about a second, unless the
/// entry lies in a folder such as "Program Files", which refuses for good.
template <typename Attempt>
std::error_code tryPatiently(const std::filesystem::path& entry, Attempt attempt, int attempts = 50) {
    constexpr DWORD kPauseMs = 20;
    std::error_code error;
    for (int tried = 0; tried < attempts; ++tried) {
        if (tried > 0)
            Sleep(kPauseMs);
        if (attempt())
            return {};
        error = lastError();
        const int value = error.value();
        if (value != ERROR_SHARING_VIOLATION && value != ERROR_ACCESS_DENIED && value != ERROR_LOCK_VIOLATION &&
            value != ERROR_USER_MAPPED_FILE && value != ERROR_DELETE_PENDING && value != ERROR_DIR_NOT_EMPTY)
            break;
        if (value == ERROR_ACCESS_DENIED && !mayAddFiles(absolutePath(entry).parent_path()))
            break;
    }
    return error;
}

/// The absolute path, with the prefix that a long one needs.
[[nodiscard]] inline std::wstring systemPath(const std::filesystem::path& path) {
    constexpr std::size_t kLongestPlainPath = 240;
    const std::wstring whole = absolutePath(path).native();
    if (whole.size() < kLongestPlainPath || whole.starts_with(L"\\\\?\\"))
        return whole;
    return whole.starts_with(L"\\\\") ? L"\\\\?\\UNC" + whole.substr(1) : L"\\\\?\\" + whole;
}

} // namespace tessarine
