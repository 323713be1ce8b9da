#pragma once

// What the user's desktop opens for a project, which may be a stranger's. Anything else could be a program.

#include "common/files/Result.h"

#include <filesystem>
#include <string_view>

namespace tessarine {

/// A web page or a mail. An address without a scheme is one of the web.
Status openAddress(std::string_view address);

/// An ".html" file.
Status openPage(const std::filesystem::path& path);

/// A sound or video, by its name as well as by its content.
Status openMedia(const std::filesystem::path& path);

Status openFolder(const std::filesystem::path& path);

} // namespace tessarine
