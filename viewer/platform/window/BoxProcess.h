#pragma once

namespace tessarine::viewer {

/// SDL may show a box from a process of its own, which would outlive the program. Not so one that opens while this is
/// on.
void endBoxesWithProgram(bool on);

} // namespace tessarine::viewer
