#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The plain picture of a scene: drawn once, repeated over its box or stretched to it.
class GImage : public GObject {
public:
    static constexpr ClassInfo kClass{"GImage", "image", TypeCode::Image};
    enum class Tile { Once, Repeat, Stretch };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void start() override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f point) override;
    GVec2f globalToLocal(GVec2f point) const override;

    Tile tile = Tile::Once;

private:
    void readParams() override;

    /// What undoes the ancestors' scales for an image of a fixed size on the screen.
    [[nodiscard]] GVec2f scaleCorrection() const;
    [[nodiscard]] bool hitsTile(GVec2f point) const;

    GVec2f m_fixedScale;
};

} // namespace tessarine::viewer
