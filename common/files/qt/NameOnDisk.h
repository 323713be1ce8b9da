#pragma once

#include <QString>

namespace tessarine {

/// The path with the name of a file that is there in other letters, where there is none with this very name. On Windows
/// both names mean one file; a colleague's system may find it only by its own.
[[nodiscard]] QString asNamedOnDisk(const QString& path);

} // namespace tessarine
