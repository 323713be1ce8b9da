#pragma once

// A draft is the hidden file that is written beside a target and then renamed to it.

#include <filesystem>

namespace tessarine {

/// A fresh name. The first time that a folder is asked for, the drafts of killed programs are removed from it.
[[nodiscard]] std::filesystem::path draftBeside(const std::filesystem::path& target);

[[nodiscard]] bool isDraft(const std::filesystem::path& path);

} // namespace tessarine
