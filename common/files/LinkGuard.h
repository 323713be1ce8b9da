#pragma once

// A project that somebody else made may hold links to any place of this machine.

#include "common/files/Result.h"

#include <filesystem>
#include <string_view>

namespace tessarine {

/// From now on this program follows no link below `folder` that leads out of it, or to a hidden place in it: other
/// programs may take orders from there, as a version control does from its settings. The folder itself may be reached
/// through a link.
void confineLinks(const std::filesystem::path& folder);

/// The same for a folder of art that a project names, unless that lies in a confined one already.
void confineNamedFolder(const std::filesystem::path& folder);
/// The same for only the files directly in it: it may be full of other people's folders.
void confineNamedFiles(const std::filesystem::path& folder);

/// Where `path` really leads, for whoever opens it, be it a library: a link that is set elsewhere meanwhile changes
/// nothing. Fails when a link leads out of such a folder, and for a pipe or a device, which might never end.
Result<std::filesystem::path> pathToOpen(std::string_view verb, const std::filesystem::path& path);

/// To read, git-annex may be followed: it keeps art in a hidden place, with links to it.
enum class LinkUse { Reading, Writing };

/// Whether a link leads `path` out of such a folder, or to a hidden place.
[[nodiscard]] bool isLedOutside(const std::filesystem::path& path, LinkUse use = LinkUse::Reading);

/// The failure "Cannot <verb> <path>: ..." for such a path, which is not to be read.
Status checkLinks(std::string_view verb, const std::filesystem::path& path);

/// Makes way for a file that is written in place: a link that somebody left there would lead elsewhere, and a pipe
/// would keep the writer waiting.
void removeLink(const std::filesystem::path& path);

/// For a folder of files that are made anew unasked: makes sure that it is no link, and removes all links within.
Status removeLinksWithin(const std::filesystem::path& folder);

} // namespace tessarine
