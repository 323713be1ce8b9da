#pragma once

#include "viewer/core/GObject.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer {

/// The font in which a counter or a clock writes, if it uses one in place of images.
struct DigitFont {
    DigitFont() = default;
    explicit DigitFont(const GObject& display)
        : id(display.getParamInt("fn", kNoId)), size(readFontSize(display)),
          color(display.getParamColor("fc", kBlack.argb())) {}

    [[nodiscard]] bool isUsed() const { return id >= 0; }
    void select(IGRender& render) const {
        render.setFont(id);
        render.setFontSize(size);
        render.setColor(color);
    }

    int id = kNoId;
    int size = kLabelFontSize;
    IGColor color = kBlack;
};

} // namespace tessarine::viewer
