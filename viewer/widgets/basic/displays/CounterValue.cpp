/*
 * Puts a game's numbers on a counter, a timer or a progress bar, whichever the scene uses. The
 * kind is found by a cast, and counters and timers are driven through their own methods where it
 * matters how they count. Other cases of setting a count or a time go to setObjectValue(). The
 * progress functions write parameters, which the bar reads when it enters its Update state.
 */
#include "viewer/widgets/basic/displays/CounterValue.h"

#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GProgress.h"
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
        // Seconds give way to hours at the limit: 7,199,999 ms still shows seconds, and 7,200,000
        // ms shows hours and minutes.
        timer->face.showHours = value >= kTwoHoursMs;
        timer->face.showSeconds = value < kTwoHoursMs;
        timer->setTime(value);
    } else {
        setObjectValue(display, value, max);
    }
}

void setScoreValue(GObject* display, int score) {
    // The score is its own maximum, so that a counter's limit does not cut it off.
    setCounterValue(display, score, display && display->as<GProgress>() ? 0 : score);
}

void setTimeValue(GObject* display, std::int64_t milliseconds, std::int64_t max) {
    if (auto* timer = display ? display->ensureInit().as<GTimer>() : nullptr)
        timer->stopCounting();
    setObjectValue(display, milliseconds, max);
}

void setTimeLeft(GObject* display, std::int64_t milliseconds) {
    if (auto* timer = display ? display->ensureInit().as<GTimer>() : nullptr)
        timer->showTimeLeft(milliseconds);
    else
        setObjectValue(display, milliseconds);
}

void resetValue(GObject* display) {
    if (!display)
        return;
    if (auto* counter = display->ensureInit().as<GCounter>())
        counter->beginAnew();
    else if (auto* timer = display->as<GTimer>())
        timer->beginAnew();
    else if (auto* bar = display->as<GProgress>())
        bar->beginAnew();
}

void setProgressValue(GObject* display, float value) {
    if (auto* bar = display ? display->ensureInit().as<GProgress>() : nullptr) {
        bar->setParam("val", formatFixed(value, 2));
        // The update takes "new_val" and then sets it back to -1, so it has to be written before
        // each change of state.
        bar->setParam("new_val", formatFixed(value, 2));
        bar->state(GProgress::State::Update);
    }
}

void setProgressRange(GObject* display, float min, float max) {
    if (auto* bar = display ? display->ensureInit().as<GProgress>() : nullptr) {
        bar->setParam("minVal", formatFixed(min, 2));
        bar->setParam("maxVal", formatFixed(max, 2));
    }
}

} // namespace tessarine::viewer
