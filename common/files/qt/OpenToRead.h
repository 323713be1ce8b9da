#pragma once

#include "common/files/Result.h"

#include <QFile>

namespace tessarine {

/// As in ResolvedPath.h, for a new `file`.
Status openToRead(QFile& file, const QString& path);

} // namespace tessarine
