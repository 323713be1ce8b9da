#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The picture of a progress object: a strip of cells, a straight bar or an arc.
class ProgressBar {
public:
    explicit ProgressBar(GObject& owner) : m_owner(owner) {}

    void readParams();
    /// An id below 0 leaves the tail as it is.
    void setTail(int image);
    /// `share` runs from 0 to 1. The cells leave the renderer at the last of them, where the children are drawn.
    void draw(IGRender& render, float share) const;

private:
    enum class Kind { Animation, Line, Curve };

    [[nodiscard]] bool checkTail(const char* kind) const;
    void drawAnimation(IGRender& render) const;
    void drawPlainLook(IGRender& render, float share) const;
    void drawLine(IGRender& render, float share) const;
    void drawCurve(IGRender& render, float share) const;
    void placeMarkerObject(GVec2f point) const;

    GObject& m_owner;
    Kind m_kind = Kind::Animation;
    GClip m_border = m_owner.clip;
    GClip m_tail = m_owner.clip;
    GClip m_marker = m_owner.clip;
    float m_overlap = 0;
};

} // namespace tessarine::viewer
