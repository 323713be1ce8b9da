#pragma once

class QMainWindow;

namespace tessarine {

/// Keeps the panels that float over a window there, and in their places. One that is shown before its window has
/// appeared, as when a start restores the panels' places, or when the window is made anew, would lie behind it.
void keepPanelsInFront(QMainWindow& window);

} // namespace tessarine
