#pragma once

#include "viewer/media/images/Bitmap.h"
#include "viewer/media/render/RenderTypes.h"

namespace tessarine::viewer {

/// Colours a glyph: the effect's text colour, and its border colour inward from every edge. The shape stays.
[[nodiscard]] Bitmap withBorder(const Bitmap& glyph, const IGTextEffectBorder& effect);

} // namespace tessarine::viewer
