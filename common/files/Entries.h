#pragma once

// What lies in folders: files, folders and links. On Windows the standard library sees no links, and a file that
// another program reads can for a moment neither be replaced nor removed; these functions try again until it can.

#include <filesystem>
#include <system_error>

namespace tessarine {

enum class EntryKind { None, File, Folder, Link, Other };

/// Follows no link. A junction is a link too.
[[nodiscard]] EntryKind entryKind(const std::filesystem::path& path);

/// Renames a file, in one step, to a name that another file or link may have.
std::error_code replaceEntry(const std::filesystem::path& source, const std::filesystem::path& target);

/// Removes a file, a link or an empty folder. True only if it was this call that removed it; what was not there is no
/// error.
bool removeEntry(const std::filesystem::path& path, std::error_code& error);

/// Removes a file, a link, or a folder with all that it holds, and follows no link.
std::error_code removeTree(const std::filesystem::path& path);

/// Makes a link that leads where `source` does.
std::error_code copyLink(const std::filesystem::path& source, const std::filesystem::path& target);

/// The absolute path without any link. The end of the path may not exist yet.
[[nodiscard]] std::filesystem::path resolvedPath(const std::filesystem::path& path);

/// The same for all spellings that the system takes for one name. To compare, not to show.
[[nodiscard]] std::filesystem::path comparablePath(const std::filesystem::path& path);

} // namespace tessarine
