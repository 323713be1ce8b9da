#pragma once

#include <QString>

namespace tessarine::exporting {

/// Why the game can do nothing with a sound, a font or another file that goes into the build as it is. Empty when
/// nothing seems to be wrong.
[[nodiscard]] QString damageOf(const QString& path);

} // namespace tessarine::exporting
