#include "viewer/widgets/basic/displays/CounterValue.h"

#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer {

void setCounterValue(GObject* display, int value, int max) {
    constexpr int kTwoHoursMs = 7'200'000;
    if (!display)
        return;
    if (auto* counter = display->ensureInit().as<GCounter>()) {
        counter->countTo(value, max);
    } else if (auto* timer = display->as<GTimer>()) {
        timer->face.showMinutes = true;
        timer->face.showHours = value >= kTwoHoursMs;
        timer->face.showSeconds = value < kTwoHoursMs;
        timer->setTime(value);
    } else {
        setObjectValue(display, value, max);
    }
}

} // namespace tessarine::viewer
