#pragma once

#include <string_view>

namespace tessarine::viewer {

/// The numbers by which scene classes are known. A class of another folder names its own: `TypeCode{63}`.
enum class TypeCode {
    Any = 0,
    Screen = 1,
    Stage = 2,
    Image = 3,
    Button = 4,
    CheckBox = 5,
    GroupBox = 6,
    Text = 7,
    Machine = 9,
    Flyer = 11,
    Options = 17,
    Group = 57,
    StatesManager = 87,
    GlobalTimer = 98,
};

/// What a scene class says about itself, as its constant `kClass`.
struct ClassInfo {
    const char* name;
    /// The "type" that scene files give its objects.
    std::string_view tag;
    TypeCode type;
};

/// What `GObject::say` carries. Games add their own numbers.
enum class Message {
    ScreenLeaving = 0,
    ScreenLeft = 1,
    CheckBoxOn = 7,
};

/// What `GObject::sayToAll` tells a whole tree.
enum class Broadcast {
    /// The screen is left or the layout reloaded: saved copies are forgotten.
    Leave = 0,
    Resize = 1,
    Pause = 2,
    Resume = 3,
    Persist = 4,
    Close = 5,
    /// The options are about to be written.
    Save = 6,
};

inline constexpr int kNoId = -1;

} // namespace tessarine::viewer
