#pragma once

namespace tessarine::viewer {

/// SDL may show a box from a process of its own, which would outlive the program. Not so one that opens while this is
/// on.
void endBoxesWithProgram(bool on);

/// Whether a box becomes as wide as its longest line, even when the screen is narrower.
extern const bool kBoxesKeepLines;

} // namespace tessarine::viewer
