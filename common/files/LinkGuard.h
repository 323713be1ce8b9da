#pragma once

// A project that somebody else made may hold links to any place of this machine.

#include "common/files/Result.h"

#include <filesystem>
#include <string_view>

namespace tessarine {

/// From now on this program follows no link below `folder` that leads out of it. The folder itself may be reached
/// through a link.
void confineLinks(const std::filesystem::path& folder);

/// Whether a link leads `path` out of such a folder.
[[nodiscard]] bool isLedOutside(const std::filesystem::path& path);

/// The failure "Cannot <verb> <path>: ..." for such a path.
Status checkLinks(std::string_view verb, const std::filesystem::path& path);

/// Makes way for a file that is written in place, so that it is not written through a link that somebody left there.
void removeLink(const std::filesystem::path& path);

} // namespace tessarine
