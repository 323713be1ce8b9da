#pragma once

// As common/files/Entries.h and Names.h, for callers that hold their paths and texts as QString.

#include <QString>

namespace tessarine {

/// Removes a file or a link; false when nothing was removed.
bool removeFile(const QString& path);
/// Renames a file or a folder, unless the new name is taken.
bool moveFile(const QString& source, const QString& target);
/// Gives an ordinary file a second name. False when that is taken, or the disk has no such names.
bool linkFile(const QString& source, const QString& target);

[[nodiscard]] bool isPortableName(const QString& name);
[[nodiscard]] QString portableName(const QString& text);
[[nodiscard]] bool isVersionControl(const QString& name);

} // namespace tessarine
