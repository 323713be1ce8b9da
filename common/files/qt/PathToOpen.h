#pragma once

#include "common/files/Result.h"

#include <QString>

class QFile;

namespace tessarine {

/// See LinkGuard.h.
Result<QString> pathToOpen(const QString& path);
/// Opens a new `file` by it. See ResolvedPath.h.
Status openToRead(QFile& file, const QString& path);

} // namespace tessarine
