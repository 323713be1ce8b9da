#include "viewer/platform/window/LateWakeUps.h"

namespace tessarine::viewer {

/// A message to a window that is gone does no harm here.
void forgiveLateWakeUps() {}

} // namespace tessarine::viewer
