#pragma once

class QDialog;
class QRect;

namespace tessarine {

/// From now on no window opens larger than the screen. A dialog that cannot be smaller gets scroll bars, with its last
/// row of buttons outside them.
void keepWindowsOnScreen();
/// The same for one dialog, which may also have grown while it was open.
void fitInto(const QRect& screen, QDialog& dialog, bool isOpening = true);

} // namespace tessarine
