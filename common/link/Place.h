#pragma once

#include <QString>

namespace tessarine {

/// The same text for every way to reach one project: through links, or in other letters where they mean the same.
/// What does not exist, or is no path, is told apart without regard to case.
[[nodiscard]] QString comparablePlace(const QString& place);

} // namespace tessarine
