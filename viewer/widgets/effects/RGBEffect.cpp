/*
 * Multiplies the render's current tint by a colour parsed once from hex text, so a tint already
 * set is kept as a factor.
 */
#include "viewer/widgets/effects/RGBEffect.h"

#include "viewer/base/Text.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {

RGBEffect::RGBEffect(GEffect& owner, GDataPtr definition)
    : Effect(owner, std::move(definition)), m_factors(parseHex(m_definition->getStr("rgb_c", "ffffffff")).value_or(0)) {
}

void RGBEffect::preDraw(IGRender& render) {
    constexpr float kFull = 255;
    // Drops the last byte: ff8000ff becomes ff8000, which scales green by 128 / 255.
    const IGColor factors = IGColor::fromRgb(m_factors >> 8);
    const Tint tint = render.tint();
    render.setTint({tint.r * factors.r / kFull, tint.g * factors.g / kFull, tint.b * factors.b / kFull});
}

} // namespace tessarine::viewer
