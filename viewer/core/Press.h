#pragma once

#include "viewer/core/Handle.h"
#include "viewer/core/Input.h"

namespace tessarine::viewer {

class GObject;

/// The press of the pointer that is in progress: to which objects it has come, and which has taken it.
class Press {
public:
    using Handler = bool (GObject::*)(const PointerEvent&);
    enum class Phase { Lasts, Begins, Ends };
    /// What an object keeps of the last press that has come to it.
    struct Mark {
        int number = 0;
        bool isTaken = false;
    };

    /// Hands an event on to an object, and tells whether it has taken it. Who has let a press through lets its release
    /// through as well, or a button below would stay pressed.
    bool offer(GObject& object, Mark& mark, Handler handler, const PointerEvent& event);
    [[nodiscard]] bool isKnown(const Mark& mark) const { return mark.number == number; }

    /// Counts the presses, and their ends.
    int number = 1;
    Phase phase = Phase::Lasts;
    /// The innermost object that has taken the press or the release in progress.
    Handle<GObject> taker;
    /// In debug mode, until the press has found the object that takes it.
    bool isReported = false;

private:
    bool pass(GObject& object, Mark& mark, Handler handler, const PointerEvent& event);
    /// Logs that an object took the press at a point of its own, or why not.
    void report(const GObject& object, bool taken, GVec2f point);
};

} // namespace tessarine::viewer
