#pragma once

// What lies in folders: files, folders and links. On Windows the standard library sees no links and no path of more
// than 260 characters, and a file that another program reads can for a moment neither be replaced nor removed; these
// functions try again until it can.

#include <chrono>
#include <filesystem>
#include <system_error>
#include <vector>

namespace tessarine {

enum class EntryKind { None, File, Folder, Link, Other };

/// Follows no link. A junction is a link too.
[[nodiscard]] EntryKind entryKind(const std::filesystem::path& path);

/// Of what a path leads to.
[[nodiscard]] std::filesystem::file_status statusAt(const std::filesystem::path& path);
/// To compare with that of another file.
[[nodiscard]] std::filesystem::file_time_type writeTimeAt(const std::filesystem::path& path, std::error_code& error);
/// When a file was written or put there: a copy may keep the time at which its original was written. The year 1970 when
/// there is none.
[[nodiscard]] std::chrono::system_clock::time_point arrivalTimeAt(const std::filesystem::path& path);

/// Makes one folder; one that is there is no error.
std::error_code addFolder(const std::filesystem::path& path);

/// The paths of all that a folder holds.
[[nodiscard]] std::vector<std::filesystem::path> entriesWithin(const std::filesystem::path& folder,
                                                               std::error_code& error);

/// Whether this user may put new files into a folder.
[[nodiscard]] bool mayAddFiles(const std::filesystem::path& folder);

/// A file gets this ending for a moment where the system puts no other one in its place while somebody has it open.
inline constexpr const char* kReplacedEnding = ".replaced";

/// Renames a file, in one step, to a name that another file or link may have.
std::error_code replaceEntry(const std::filesystem::path& source, const std::filesystem::path& target);

/// Removes a file, a link or an empty folder. True only if it was this call that removed it; what was not there is no
/// error.
bool removeEntry(const std::filesystem::path& path, std::error_code& error);

/// Removes a file, a link, or a folder with all that it holds, and follows no link.
std::error_code removeTree(const std::filesystem::path& path);

/// Makes a link that leads where `source` does.
std::error_code copyLink(const std::filesystem::path& source, const std::filesystem::path& target);

/// The absolute path without "." and "..", by its names alone. The standard library takes Windows' `\\server` for a
/// folder of this machine.
[[nodiscard]] std::filesystem::path absolutePath(const std::filesystem::path& path);

/// The absolute path without any link. The end of the path may not exist yet.
[[nodiscard]] std::filesystem::path resolvedPath(const std::filesystem::path& path);

/// The same for all spellings that the system takes for one name. To compare, not to show.
[[nodiscard]] std::filesystem::path comparablePath(const std::filesystem::path& path);

} // namespace tessarine
