#pragma once

#include "viewer/core/CutScope.h"
#include "viewer/core/GObject.h"
#include "viewer/widgets/table/cells/CellText.h"

namespace tessarine::viewer {

/// The parameters that say how a table looks.
struct TableStyle {
    /// What happens when the content is smaller than the window.
    enum class Fit { Leave, Spread, Centre };

    explicit TableStyle(const GObject& table);
    /// The part that the states "refresh", "reload" and "flyto" read again.
    void readDisplay(const GObject& table);

    GVec2f margin;
    GVec2f cellMargin;
    GVec2f contentShift;
    GVec2f backgroundShift;
    GVec2f strikeShift;
    IGColor color;
    IGColor alternateColor;
    IGColor strikeColor;
    IGColor alternateStrikeColor;
    CellText::Align horizontal = CellText::Align::Usual;
    CellText::Align vertical = CellText::Align::Usual;
    int font;
    int fontSize = 0;
    float lineSkip;
    float strikeThickness;
    float crossedAlpha = 0;
    bool shrinksContent = true;
    Cut cut;
    Fit fit;
    GClip cursor;
    GClip background;
    GClip strikeImage;
    GClip verticalSeparator;
    GClip horizontalSeparator;
};

} // namespace tessarine::viewer
