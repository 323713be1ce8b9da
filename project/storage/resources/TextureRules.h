#pragma once

// Sizes and keywords of exported textures.

#include <QSize>
#include <QString>

namespace tessarine::level {

[[nodiscard]] bool isPowerOfTwo(int n);

/// Each side as the smallest power of two that holds it, up to 2048. A picture that large both ways keeps its size.
[[nodiscard]] QSize getTextureSize(QSize imageSize);

/// "best", "medium" or "low"; empty for another index.
[[nodiscard]] QString getQualityKeyword(int quality);
/// "size" or "speed"; empty for another index.
[[nodiscard]] QString getSizeSpeedKeyword(int mode);

} // namespace tessarine::level
