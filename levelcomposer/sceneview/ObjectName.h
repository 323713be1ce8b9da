#pragma once

#include <QString>

namespace tessarine::level {

/// What a new object is called after its resource. Object names have only Latin letters, digits, "_", "+" and "-", so
/// Cyrillic is transliterated. Empty when nothing readable remains.
[[nodiscard]] QString objectNameAfter(const QString& resourceName);

} // namespace tessarine::level
