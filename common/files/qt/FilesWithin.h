#pragma once

#include <QDir>

namespace tessarine {

/// The paths of all files in a folder and those below it. No link to a folder is followed: Qt's own iterator follows
/// junctions on Windows.
[[nodiscard]] QStringList filesWithin(const QString& folder, QDir::Filters filters = QDir::Files);

} // namespace tessarine
