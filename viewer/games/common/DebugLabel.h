#pragma once

#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer {

/// Writes a line of diagnostics at the origin.
inline void drawDebugLabel(IGRender& render, std::string_view text) {
    render.setFont(0);
    render.setFontSize(kLabelFontSize);
    render.setColor(IGColor::fromRgb(0xFF0000));
    render.drawText(text, 0, 0);
}

} // namespace tessarine::viewer
