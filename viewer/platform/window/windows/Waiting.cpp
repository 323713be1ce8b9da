#include "viewer/platform/window/Waiting.h"

#include <SDL.h>
#include <windows.h>

namespace tessarine::viewer {

std::int64_t millisecondsAwake() {
    constexpr ULONGLONG kStepsPerMillisecond = 10'000;
    ULONGLONG steps = 0;
    QueryUnbiasedInterruptTime(&steps);
    return static_cast<std::int64_t>(steps / kStepsPerMillisecond);
}

/// SDL would wait for a timer that takes 10 ms at least and often 16, which is too late for the next frame.
bool awaitEvent(SDL_Event& event, int milliseconds) {
    if (SDL_PollEvent(&event))
        return true;
    if (milliseconds == 0)
        return false;
    MsgWaitForMultipleObjectsEx(0, nullptr, static_cast<DWORD>(milliseconds), QS_ALLINPUT, MWMO_INPUTAVAILABLE);
    return SDL_PollEvent(&event) != 0;
}

} // namespace tessarine::viewer
