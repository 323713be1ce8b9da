#pragma once

#include "common/files/Result.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace tessarine {

[[nodiscard]] std::filesystem::path pathFromUtf8(std::string_view text);
/// With "/" between the names on every platform.
[[nodiscard]] std::string pathToUtf8(const std::filesystem::path& path);

/// The path of `name` below `folder`. Nothing when the name is empty or absolute, or names the folder itself or a
/// place outside it, be it through a link (see LinkGuard.h). "\" counts as a separator. A hidden file or folder, such
/// as that of a version control, is no part of a project's data, and never named by it.
[[nodiscard]] std::optional<std::filesystem::path> containedPath(const std::filesystem::path& folder,
                                                                 std::string_view name);

/// Whether `name` can only name an entry directly inside a folder: not empty, "." or "..", and without separators.
[[nodiscard]] bool isPlainName(std::string_view name);

/// Whether `path` is `folder` or lies below it, once links are resolved. Neither needs to exist.
[[nodiscard]] bool isWithinFolder(const std::filesystem::path& folder, const std::filesystem::path& path);

/// The failure "Cannot <verb> <path>: <error>".
[[nodiscard]] Failure fileFailure(std::string_view verb, const std::filesystem::path& path, std::error_code error);

} // namespace tessarine
