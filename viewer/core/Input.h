#pragma once

#include "viewer/base/Math.h"

namespace tessarine::viewer {

/// Where the pointer is, in the coordinates of whoever hands the event on, and whether its button is held.
struct PointerEvent {
    GVec2f pos;
    bool pressed = false;
};

/// The key codes of scene files. Digits, letters, function keys and pad digits count on from their first.
enum class Key {
    None = 0,
    Escape = 1,
    Tab = 2,
    Space = 8,
    Left = 9,
    Up = 10,
    Right = 11,
    Down = 12,
    Digit0 = 13,
    A = 23,
    F1 = 49,
    F2 = 50,
    F5 = 53,
    F6 = 54,
    F10 = 58,
    Pad0 = 59,
    F11 = 97,
};

/// `Key::A + 2` is the key C.
[[nodiscard]] constexpr Key operator+(Key first, int offset) {
    return static_cast<Key>(static_cast<int>(first) + offset);
}

enum class Wheel { TowardUser, AwayFromUser };

} // namespace tessarine::viewer
