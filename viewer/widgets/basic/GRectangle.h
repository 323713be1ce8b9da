#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// A box filled with a colour or an image, with a frame of four borders and four corners. It can clip its children.
class GRectangle : public GObject {
public:
    static constexpr ClassInfo kClass{"GRectangle", "rectangle", TypeCode{51}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void getResources(ResourceLists& lists) override;
    void draw(IGRender& render) override;
    CutBox cutBox() const override { return {m_cut, {0, 0, w, h}}; }

private:
    void readParams() override;

    enum class FillType { Tile, Stretch };
    enum Part : std::size_t { Fill, Top, Right, Bottom, Left, LeftTop, RightTop, RightBottom, LeftBottom, PartCount };

    void placeCorners();
    void drawFill(IGRender& render) const;
    void drawFrame(IGRender& render) const;
    void drawFramePart(IGRender& render, Part part, GVec2f from, GVec2f to) const;
    [[nodiscard]] GVec2f overlapOf(Part part) const;

    std::vector<GClip> m_parts{PartCount, clip};
    /// The inner points of the corners.
    GVec2f m_leftTop;
    GVec2f m_rightTop;
    GVec2f m_rightBottom;
    GVec2f m_leftBottom;
    IGColor m_fillColor;
    float m_fillAlpha = 1;
    float m_overlap = 0;
    FillType m_fillType = FillType::Tile;
    Cut m_cut = Cut::None;
};

} // namespace tessarine::viewer
