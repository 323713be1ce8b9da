#pragma once

namespace tessarine::viewer {

class GObject;

/// Shows a value on a counter, which counts to it, on a timer or on a progress bar. Other objects, and none, are left
/// alone. A `max` that is not above 0 leaves the maximum as it is.
void setCounterValue(GObject* display, int value, int max = -1);

} // namespace tessarine::viewer
