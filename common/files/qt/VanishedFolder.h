#pragma once

#include "common/files/Result.h"

#include <QString>

namespace tessarine {

/// Fails for the folder of an open project that is gone or empty. So it looks where a network disk was connected, and
/// what is written there vanishes under the disk once that is back.
[[nodiscard]] Status checkNotVanished(const QString& projectFolder);

} // namespace tessarine
