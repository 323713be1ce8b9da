#pragma once

// A link or a second drive letter gives one place several paths.

#include <QString>

#include <filesystem>

namespace tessarine {

/// The same for all names that lead to one file or folder. To compare, not to show.
[[nodiscard]] std::filesystem::path realPlaceOf(const QString& path);
/// Whether both lead to one file or folder. So two games are one, or have the same art, whatever their files are
/// called.
[[nodiscard]] bool isSamePlace(const QString& path, const QString& other);

// Files name each other by the way from folder to folder. With ".." in it, that mostly holds for one path of a folder
// only, so it is the real one that counts.

/// What a file in `folder` stores for `place`: relative, unless that lies on another disk of Windows.
[[nodiscard]] QString storedPath(const QString& folder, const QString& place);

/// The file that a stored path leads to from `folder`. One from an older version may hold for this name of the folder
/// only.
[[nodiscard]] QString fileAt(const QString& folder, const QString& stored);

} // namespace tessarine
