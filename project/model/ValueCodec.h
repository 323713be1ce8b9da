#pragma once

// The text forms of property values. None depends on the locale.

#include <QList>
#include <QString>

namespace tessarine::level {

/// The id that stands for "no reference".
inline constexpr int kNoId = -1;

/// Six significant digits, without trailing zeros.
[[nodiscard]] QString floatToText(float value);
/// Cuts the fraction off; saturates where the number does not fit, and gives 0 for NaN.
[[nodiscard]] int truncateToInt(double value);

/// The ids between commas. Empty parts are dropped, and a part that is no number reads as 0.
[[nodiscard]] QList<int> idListFromText(const QString& text);
[[nodiscard]] QString intListToString(const QList<int>& numbers);

/// 0 for 0, 2 for 1 and below 0, else the smallest power of two that is not below `n`.
[[nodiscard]] int nextPowerOfTwo(int n);

} // namespace tessarine::level
