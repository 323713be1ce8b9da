#pragma once

#include "viewer/media/images/Bitmap.h"

#include <cstddef>
#include <cstdint>

namespace tessarine::viewer {

/// A decoded frame as its decoder keeps it.
struct YuvFrame {
    struct Plane {
        const std::uint8_t* data = nullptr;
        std::ptrdiff_t stride = 0;
    };

    Plane y;
    Plane u;
    Plane v;
    /// Of the luma plane.
    int width = 0;
    int height = 0;
    /// Where the picture begins in it.
    int offsetX = 0;
    int offsetY = 0;
    /// 1 where the chroma planes have half the resolution.
    int chromaShiftX = 1;
    int chromaShiftY = 1;
    /// Its size. Whole blocks are stored, so the luma plane may reach further.
    int pictureWidth = 0;
    int pictureHeight = 0;
};

/// Writes the picture into the top left corner of RGBA `pixels`, as far as both reach.
void copyColours(const YuvFrame& frame, Bitmap& pixels, std::uint8_t opacity = 255);
/// Makes the picture's blue the opacity of `pixels`.
void copyOpacity(const YuvFrame& frame, Bitmap& pixels);

} // namespace tessarine::viewer
