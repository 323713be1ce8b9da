#pragma once

#include <filesystem>
#include <string>
#include <system_error>
#include <windows.h>

namespace tessarine {

[[nodiscard]] inline std::error_code lastError() {
    return {static_cast<int>(GetLastError()), std::system_category()};
}

/// Editors, virus scanners and indexers hold a file for a moment, in which it can neither be replaced nor removed, and
/// a removed one keeps its name until all have let go of it. So `attempt` is made again for about a second.
template <typename Attempt>
std::error_code tryPatiently(Attempt attempt, int attempts = 50) {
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
    }
    return error;
}

/// With the prefix that long paths need.
[[nodiscard]] inline std::wstring systemPath(const std::filesystem::path& path) {
    constexpr std::size_t kLongestPlainPath = 240;
    std::error_code ignored;
    std::filesystem::path whole = path.native().size() < kLongestPlainPath ? path : absolute(path, ignored);
    std::wstring text = whole.make_preferred().native();
    if (text.size() < kLongestPlainPath || text.starts_with(L"\\\\"))
        return text;
    return L"\\\\?\\" + text;
}

} // namespace tessarine
