#pragma once

#include <QString>

namespace tessarine {

/// This account's own place for what only counts while its programs run. Ends with "/".
[[nodiscard]] QString sessionDir();

} // namespace tessarine
