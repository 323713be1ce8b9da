#pragma once

#include "common/files/Result.h"

#include <filesystem>

namespace tessarine {

/// For a path that a project in `home` names, before anything else looks at it. Windows logs in to any computer that a
/// path names or a link leads to, with what a stranger can find the user's password by. So this fails for another
/// computer than that of `home`, unless the user has given one of its folders a drive letter.
Status checkComputer(const std::filesystem::path& home, const std::filesystem::path& path);

/// Whether a link in a confined folder leads `path` to such a computer; see LinkGuard.h. On Windows, all that looks at
/// files takes it for missing then.
[[nodiscard]] bool isOutOfReach(const std::filesystem::path& path);

} // namespace tessarine
