#pragma once

namespace tessarine::viewer {

/// What the system must know before anything else runs.
void prepareSurroundings();

} // namespace tessarine::viewer
