/*
 * Does nothing, as this build prepares nothing before the viewer starts.
 */
#include "viewer/main/Surroundings.h"

namespace tessarine::viewer {

void prepareSurroundings() {}

} // namespace tessarine::viewer
