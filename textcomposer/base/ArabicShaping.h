#pragma once

#include <QString>

namespace tessarine::texts {

/// The display form of a typed Arabic text, for a renderer that only sets glyphs from left to right: each letter in
/// its joined form, and words and "|"-separated parts in visual order.
[[nodiscard]] QString shapeArabic(const QString& text);

} // namespace tessarine::texts
