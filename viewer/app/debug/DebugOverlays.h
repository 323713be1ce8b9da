#pragma once

#include "viewer/app/debug/DebugSwitches.h"

namespace tessarine::viewer {

class GViewer;
class IGRender;

/// The statistics or the console log, then the lines on frame rate, pointer, layout and focus that are switched on.
void drawDebugInfo(IGRender& render, GViewer& viewer, const DebugSwitches& switches);
/// The list of the debug keys.
void drawHelp(IGRender& render);

} // namespace tessarine::viewer
