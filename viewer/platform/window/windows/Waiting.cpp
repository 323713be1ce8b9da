#include "viewer/platform/window/Waiting.h"

#include <SDL.h>
#include <windows.h>

namespace tessarine::viewer {
namespace {

std::int64_t millisecondsHeld = 0;

/// Windows keeps the program in this call for as long as the player holds the window by its title bar.
bool pollEvent(SDL_Event& event) {
    // To fetch an event takes no time to speak of. What is shorter counts on, or a busy game's clock would run slow.
    constexpr std::int64_t kLongestPoll = 100;
    const std::int64_t start = millisecondsAwake();
    const bool found = SDL_PollEvent(&event) != 0;
    if (const std::int64_t spent = millisecondsAwake() - start; spent > kLongestPoll)
        millisecondsHeld += spent;
    return found;
}

} // namespace

std::int64_t millisecondsAwake() {
    constexpr ULONGLONG kStepsPerMillisecond = 10'000;
    ULONGLONG steps = 0;
    QueryUnbiasedInterruptTime(&steps);
    return static_cast<std::int64_t>(steps / kStepsPerMillisecond) - millisecondsHeld;
}

/// SDL would wait for a timer that takes 10 ms at least and often 16, which is too late for the next frame.
bool awaitEvent(SDL_Event& event, int milliseconds) {
    if (pollEvent(event))
        return true;
    if (milliseconds == 0)
        return false;
    MsgWaitForMultipleObjectsEx(0, nullptr, static_cast<DWORD>(milliseconds), QS_ALLINPUT, MWMO_INPUTAVAILABLE);
    return pollEvent(event);
}

} // namespace tessarine::viewer
