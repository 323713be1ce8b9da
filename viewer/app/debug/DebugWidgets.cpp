/*
 * Builds the button and table that the debug tools share, and keeps a tool last among its screen's
 * children.
 */
#include "viewer/app/debug/DebugWidgets.h"

#include "viewer/widgets/basic/text/GText.h"

namespace tessarine::viewer {

GButton& addDebugButton(GObject& parent, GRectf box, std::string_view label) {
    auto& button = addWidget<GButton>(parent, box);
    // The label is a child of the button and fills it, hence the corner at 0, 0.
    addWidget<GText>(button, {0, 0, box.w, box.h},
                     formatText(R"(fs="%d" fc1="ff000000" passClk="1" state="wait")", kDebugFontSize))
        .setText(label);
    return button;
}

GTable& addDebugTable(GObject& parent, const GObject& screen, GVec2f corner, const std::string& attributes) {
    constexpr float kMargin = 40;
    // The defaults end in a space so that the caller's attributes can follow directly.
    return addWidget<GTable>(
        parent, {corner.x, corner.y, screen.w - kMargin, screen.h - kMargin},
        formatText(R"(fs="%d" skip="%d" passClk="2" cellAlHor="1" cellAlVer="2" )", kDebugFontSize, kDebugFontSize) +
            attributes);
}

int visibleRowsOf(const GTable& table) {
    constexpr float kRowHeight = 20;
    // A table 190 high gives 9 rows: 190 / 20 is 9.5, and the part row is dropped.
    return truncateToInt(table.h / kRowHeight);
}

void keepOnTop(GObject& tool, GObject& screen) {
    if (screen.children().empty() || screen.children().back() != &tool)
        screen.addChild(tool);
}

} // namespace tessarine::viewer
