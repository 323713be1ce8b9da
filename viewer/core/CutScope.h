#pragma once

#include "viewer/base/Math.h"

namespace tessarine::viewer {

class IGRender;

/// The values of an object's "cut".
enum class Cut { None, Box, Horizontal, Vertical };

/// A box in an object's own coordinates, and how it cuts.
struct CutBox {
    Cut cut = Cut::None;
    GRectf box;

    [[nodiscard]] bool shows(GVec2f point) const {
        const GVec2f tested{cut == Cut::Vertical ? box.x : point.x, cut == Cut::Horizontal ? box.y : point.y};
        return cut < Cut::Box || cut > Cut::Vertical || box.contains(tested);
    }
};

/// While it lives, drawing is limited to a box of the present coordinates. Around one that is turned, the limit is the
/// upright box that holds it whole.
class CutScope {
public:
    CutScope(IGRender& render, Cut cut, GRectf box);
    CutScope(IGRender& render, const CutBox& cut) : CutScope(render, cut.cut, cut.box) {}
    ~CutScope();
    CutScope(const CutScope&) = delete;
    CutScope& operator=(const CutScope&) = delete;

private:
    IGRender& m_render;
    bool m_cuts;
};

} // namespace tessarine::viewer
