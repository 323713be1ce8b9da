/*
 * Rounds picture sizes to the powers of two used for textures, and turns option numbers into
 * keywords.
 */
#include "levelcomposer/storage/resources/TextureRules.h"

#include <QStringList>

#include <algorithm>
#include <bit>

namespace tessarine::level {

namespace {

constexpr int kLargestTextureSide = 2048;
constexpr int kLargestPowerOfTwo = 1 << 30;

int powerOfTwoWithin(int n, int least, int most) {
    // Clamping first keeps bit_ceil within range: 100 becomes 128.
    return static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::clamp(n, least, most))));
}

} // namespace

int nextPowerOfTwo(int n) {
    // Zero stays zero, while 1 and negative numbers give 2.
    return n == 0 ? 0 : powerOfTwoWithin(n, 2, kLargestPowerOfTwo);
}

bool isPowerOfTwo(int n) {
    return n > 0 && std::has_single_bit(static_cast<unsigned>(n));
}

QSize getTextureSize(QSize imageSize) {
    // Both sides must reach the limit: 3000 by 100 still becomes 2048 by 128.
    if (imageSize.width() >= kLargestTextureSide && imageSize.height() >= kLargestTextureSide)
        return imageSize;
    return {powerOfTwoWithin(imageSize.width(), 1, kLargestTextureSide),
            powerOfTwoWithin(imageSize.height(), 1, kLargestTextureSide)};
}

QString getQualityKeyword(int quality) {
    // An index outside the list gives an empty string.
    return QStringList{"best", "medium", "low"}.value(quality);
}

QString getSizeSpeedKeyword(int mode) {
    return QStringList{"size", "speed"}.value(mode);
}

} // namespace tessarine::level
