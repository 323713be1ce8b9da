#pragma once

namespace tessarine::viewer {

/// SDL wakes its own loop by a message to the window, over a line of its own. On a busy machine the window may be gone
/// when that is delivered, and the program would end with an error. From now on it does not. Call it before SDL starts.
void forgiveLateWakeUps();

} // namespace tessarine::viewer
