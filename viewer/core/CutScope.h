#pragma once

#include "viewer/base/Math.h"

namespace tessarine::viewer {

class IGRender;

/// The values of an object's "cut".
enum class Cut { None, Box, Horizontal, Vertical };

/// While it lives, drawing is limited to a box of the present coordinates.
class CutScope {
public:
    CutScope(IGRender& render, Cut cut, GRectf box);
    ~CutScope();
    CutScope(const CutScope&) = delete;
    CutScope& operator=(const CutScope&) = delete;

private:
    IGRender& m_render;
    bool m_cuts;
};

} // namespace tessarine::viewer
