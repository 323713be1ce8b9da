#pragma once

#include "viewer/widgets/effects/Effect.h"

namespace tessarine::viewer {

/// Tints everything that its owner draws, whatever the state. The owner takes the tint back afterwards.
class RGBEffect final : public Effect {
public:
    RGBEffect(GEffect& owner, GDataPtr definition);

    Kind getKind() const override { return Kind::Rgb; }
    void preDraw(IGRender& render) override;

private:
    /// 0xRRGGBB and a byte without meaning.
    std::uint32_t m_factors;
};

} // namespace tessarine::viewer
