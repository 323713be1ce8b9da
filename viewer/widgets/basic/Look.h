#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Binds one of a widget's looks to the image that a parameter names, or else to another look's image.
inline void readLook(GClip& look, const GObject& widget, std::string_view key, int fallback = kNoId) {
    const int image = widget.getParamInt(key, kNoId);
    look.setRes(image >= 0 ? image : fallback);
}

/// The colours of a button or check box without an image.
inline constexpr IGColor kActiveFill = IGColor::fromRgb(0xDDDDDD);
inline constexpr int kLabelFontSize = 16;

} // namespace tessarine::viewer
