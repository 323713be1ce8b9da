#pragma once

namespace tessarine {

/// From now on a dialog that is larger than its screen gets scroll bars, with its last row of buttons outside them.
void keepDialogsOnScreen();

} // namespace tessarine
