#pragma once

#include <QString>

namespace tessarine {

/// When the code of this build was committed, in UTC: "Mon Nov  6 09:54:37 2017".
[[nodiscard]] QString buildStamp();

} // namespace tessarine
