#pragma once

#include "viewer/core/DrawScope.h"
#include "viewer/core/GObject.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {

/// Binds one of a widget's looks to the image that a parameter names, or else to another look's image.
inline void readLook(GClip& look, const GObject& widget, std::string_view key, int fallback = kNoId) {
    const int image = widget.getParamInt(key, kNoId);
    look.setRes(image >= 0 ? image : fallback);
}

/// Draws an image with its pivot at a point.
inline void drawAt(IGRender& render, const GClip& image, GVec2f point) {
    if (!image.hasImage())
        return;
    const DrawScope scope(render);
    render.translate(point.x, point.y);
    image.draw(render);
}

/// The colours of a button or check box without an image.
inline constexpr IGColor kActiveFill = IGColor::fromRgb(0xDDDDDD);
inline constexpr int kLabelFontSize = 16;

/// The bar of a slider or progress without pictures.
inline void drawPlainBar(IGRender& render, float x, float y, float width, float height, IGColor fill) {
    // A frame does not fade.
    if (render.alpha() == 0)
        return;
    render.setHighlight(kBlack);
    render.setRGB(fill);
    render.drawStateRect(x, y, width, height);
    render.drawRectFrame(x, y, width, height);
}

/// A widget's "fs". A size that nobody could read gives way to that of a label.
[[nodiscard]] inline int readFontSize(const GObject& widget, int fallback = kLabelFontSize) {
    const int size = widget.getParamInt("fs", fallback);
    return size < 2 ? kLabelFontSize : size;
}

} // namespace tessarine::viewer
