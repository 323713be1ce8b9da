#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/motion/GSpline.h"
#include "viewer/media/render/RenderTypes.h"

namespace tessarine::viewer {

/// A band of constant width along a path, such as a rope or a river. Its image repeats along it and can scroll.
class GRibbon : public GObject {
public:
    static constexpr ClassInfo kClass{"GRibbon", "ribbon", TypeCode{109}};

    GRibbon(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }

    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f point) override;

    /// Each shows one slice of the image. The first is never drawn.
    [[nodiscard]] const std::vector<QuadPoints>& quads() const { return m_quads; }

private:
    void readParams() override;

    enum class Mode { Straight = 0, Smooth = 1 };

    void build();
    void buildSmooth();
    void buildStraight();
    /// How many slices cover a length; none when a slice has no usable size.
    [[nodiscard]] int slicesIn(float length) const;
    void drawBand(IGRender& render);
    void drawKnots(IGRender& render) const;

    GClip m_knotClip;
    GBreakedSpline m_path;
    std::vector<QuadPoints> m_quads;
    float m_width = 0;
    /// The band's width over the image's height.
    float m_texScale = 1;
    /// Slices in one repetition of the image.
    int m_steps = 0;
    float m_totalLength = 0;
    /// Pixels per millisecond.
    float m_speed = 0;
    /// How far the image has scrolled, in quads.
    float m_phase = 1;
    bool m_knotsAtEnds = true;
};

} // namespace tessarine::viewer
