#pragma once

#include <QString>

namespace tessarine::texts {

/// The display form of a typed Arabic text, which the base keeps beside it for players that only set characters from
/// left to right.
[[nodiscard]] QString shapeArabic(const QString& text);

/// An Arabic text as one would type it. Older exports hold the display forms.
[[nodiscard]] QString typedArabic(const QString& text);

} // namespace tessarine::texts
