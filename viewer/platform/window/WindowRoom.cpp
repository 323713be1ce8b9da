/*
 * Shrinks and centres a window that sticks out of the usable part of its display. SDL places and
 * measures a window without its frame, so the frame is first taken off the room.
 */
#include "viewer/platform/window/WindowRoom.h"

#include <algorithm>
#include <utility>

#include <SDL.h>

namespace tessarine::viewer {

void fitIntoRoom(SDL_Window* window) {
    // A window manager tells the size of the frame in a message.
    SDL_PumpEvents();
    SDL_Rect room{};
    int top = 0;
    int left = 0;
    int bottom = 0;
    int right = 0;
    // Without both measures the window stays as it is.
    if (SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(window), 0), &room) != 0 ||
        SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) != 0)
        return;
    // With a frame of 31 above and 8 on the other sides, a room of 1920 x 1040 at 0, 0 becomes
    // 1904 x 1001 at 8, 31.
    room = {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};

    SDL_Rect taken{};
    SDL_GetWindowPosition(window, &taken.x, &taken.y);
    SDL_GetWindowSize(window, &taken.w, &taken.h);
    SDL_Rect inRoom{};
    // It is on the screen already, and would jump.
    if (SDL_IntersectRect(&taken, &room, &inRoom) && SDL_RectEquals(&taken, &inRoom))
        return;

    auto [width, height] = std::pair(taken.w, taken.h);
    const double scale = std::min(static_cast<double>(room.w) / width, static_cast<double>(room.h) / height);
    // A window that is merely out of place keeps its size and is just moved.
    if (scale < 1) {
        width = static_cast<int>(width * scale);
        height = static_cast<int>(height * scale);
        SDL_SetWindowSize(window, width, height);
    }
    SDL_SetWindowPosition(window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
}

} // namespace tessarine::viewer
