#pragma once

namespace tessarine {

/// Lets another program's window come to the front of this one's, until the user does something else. On Windows it
/// would only blink in the task bar, unless this program started it itself.
void letOthersComeToFront();

} // namespace tessarine
