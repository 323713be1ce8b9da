#pragma once

#include "viewer/core/Engine.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer {

// The debug tools are made of stock widgets, set up through their parameters.

/// A new, initialised child. `attributes` are as in a scene file.
template <typename T>
T& addWidget(GObject& parent, GRectf box, const std::string& attributes = {}) {
    const auto params = std::make_shared<GData>();
    (void)params->loadFromString("<obj " + attributes + "/>");
    for (const auto& [key, value] : {std::pair{"x", box.x}, {"y", box.y}, {"w", box.w}, {"h", box.h}})
        params->setValueFloat(key, value);
    T& widget = parent.engine().create<T>(params);
    parent.addChild(widget);
    widget.init();
    return widget;
}

inline constexpr int kDebugFontSize = 12;

GButton& addDebugButton(GObject& parent, GRectf box, std::string_view label);
/// A table of left-aligned texts over a screen, which lets the pointer through to the game.
GTable& addDebugTable(GObject& parent, const GObject& screen, GVec2f corner, const std::string& attributes);
[[nodiscard]] int visibleRowsOf(const GTable& table);
/// Keeps a tool above the scenes of the screen that is shown.
void keepOnTop(GObject& tool, GObject& screen);

} // namespace tessarine::viewer
