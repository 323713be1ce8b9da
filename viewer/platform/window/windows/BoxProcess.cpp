#include "viewer/platform/window/BoxProcess.h"

namespace tessarine::viewer {

const bool kBoxesKeepLines = false;

/// Boxes belong to the program itself here.
void endBoxesWithProgram(bool) {}

} // namespace tessarine::viewer
