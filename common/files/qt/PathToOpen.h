#pragma once

#include "common/files/Result.h"

#include <QString>

namespace tessarine {

/// See LinkGuard.h.
Result<QString> pathToOpen(const QString& path);

} // namespace tessarine
