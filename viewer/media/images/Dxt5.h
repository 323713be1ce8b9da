#pragma once

#include "viewer/media/images/Bitmap.h"

namespace tessarine::viewer {

/// The RGBA pixels of whole DXT5 blocks, for code that works on the pixels of a compressed atlas.
[[nodiscard]] Bitmap decompressDxt5(const Bitmap& blocks);

/// Whether nothing shows through any of the blocks.
[[nodiscard]] bool isOpaqueDxt5(const Bitmap& blocks);

} // namespace tessarine::viewer
