#include "viewer/platform/network/BrokenPipes.h"

namespace tessarine::viewer {

/// It always only fails here.
void ignoreBrokenPipes() {}

} // namespace tessarine::viewer
