#pragma once

#include <cstdint>

namespace tessarine::viewer {

class GObject;

/// Shows a value on a counter, which counts to it, on a timer or on a progress bar. Other objects, and none, are left
/// alone. A `max` that is not above 0 leaves the maximum as it is.
void setCounterValue(GObject* display, int value, int max = -1);
/// The same for a score. A counter makes room for it, and a bar keeps its maximum.
void setScoreValue(GObject* display, int score);
/// Shows a time that somebody else counts, so that a timer does not count by itself as well.
void setTimeValue(GObject* display, std::int64_t milliseconds, std::int64_t max = 0);
/// Shows what is left of a time that ends by the clock of the device. A timer goes on to count it down.
void setTimeLeft(GObject* display, std::int64_t milliseconds);
/// Shows on any of the three what it shows before a game has set it.
void resetValue(GObject* display);
/// Both initialise any object that never was, and act on a progress bar only. The range takes effect with the next
/// value.
void setProgressValue(GObject* display, float value);
void setProgressRange(GObject* display, float min, float max);

} // namespace tessarine::viewer
