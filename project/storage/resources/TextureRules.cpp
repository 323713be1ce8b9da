/*
 * Works out the side lengths of textures and translates setting indexes into keywords, without any
 * state.
 */
#include "project/storage/resources/TextureRules.h"

#include <QStringList>

#include <algorithm>
#include <bit>

namespace tessarine::level {

namespace {

constexpr int kLargestTextureSide = 2048;

int textureSideFor(int n) {
    // The clamp comes first, so `bit_ceil` gets at least 1 and its result fits: 300 gives 512, 0
    // gives 1 and 3000 gives 2048.
    return static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::clamp(n, 1, kLargestTextureSide))));
}

} // namespace

bool isPowerOfTwo(int n) {
    return n > 0 && std::has_single_bit(static_cast<unsigned>(n));
}

QSize getTextureSize(QSize imageSize) {
    // Both sides must reach the limit. 4096 x 100 is not exempt and becomes 2048 x 128.
    if (imageSize.width() >= kLargestTextureSide && imageSize.height() >= kLargestTextureSide)
        return imageSize;
    return {textureSideFor(imageSize.width()), textureSideFor(imageSize.height())};
}

QString getQualityKeyword(int quality) {
    // `value` gives an empty string for an index outside the list, negative ones included.
    return QStringList{"best", "medium", "low"}.value(quality);
}

QString getSizeSpeedKeyword(int mode) {
    return QStringList{"size", "speed"}.value(mode);
}

} // namespace tessarine::level
