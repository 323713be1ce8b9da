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
/// place outside it, be it through a link (see LinkGuard.h), or something that this system cannot have as a file. "\"
/// counts as a separator. A hidden file or folder, such
/// as that of a version control, is no part of a project's data, and never named by it.
[[nodiscard]] std::optional<std::filesystem::path> containedPath(const std::filesystem::path& folder,
                                                                 std::string_view name);

/// Whether `name` can only name an entry directly inside a folder: not empty, "." or "..", and without separators.
[[nodiscard]] bool isPlainName(std::string_view name);

/// Whether every system can have a file of this name: Windows knows neither `a?b` nor "a.", and `nul.txt` is a device.
/// What is newly named must pass; what a project already has need not.
[[nodiscard]] bool isPortableName(std::string_view name);
/// Whether this system can.
[[nodiscard]] bool canNameEntry(std::string_view name);

/// Whether `path` is `folder` or lies below it, once links are resolved. Neither needs to exist.
[[nodiscard]] bool isWithinFolder(const std::filesystem::path& folder, const std::filesystem::path& path);

/// In UTF-8.
[[nodiscard]] std::string errorText(std::error_code error);

/// The failure "Cannot <verb> <path>: <error>".
[[nodiscard]] Failure fileFailure(std::string_view verb, const std::filesystem::path& path, std::error_code error);

} // namespace tessarine
