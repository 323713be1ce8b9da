#include "viewer/core/Press.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Extent.h"

namespace tessarine::viewer {

bool Press::offer(GObject& object, Mark& mark, Handler handler, const PointerEvent& event) {
    if (!isReported)
        return pass(object, mark, handler, event);
    const GVec2f point = object.globalToLocal(event.pos);
    const bool taken = pass(object, mark, handler, event);
    if (isReported)
        report(object, taken, point);
    return taken;
}

bool Press::pass(GObject& object, Mark& mark, Handler handler, const PointerEvent& event) {
    if (object.isMarker)
        return false;
    if (phase == Phase::Begins)
        mark.number = number;
    bool taken = (object.*handler)(event);
    if (phase == Phase::Begins) {
        mark.isTaken = taken;
    } else if (phase == Phase::Ends && isKnown(mark) && !mark.isTaken) {
        // The pointer may have been moved onto a button since.
        const GObject* pressed = object.engine().pressed();
        taken = taken && pressed && pressed->isWithin(object);
    }
    if (taken && !taker)
        taker = &object;
    return taken;
}

void Press::report(const GObject& object, bool taken, GVec2f point) {
    const std::string state(object.getStateName());
    const std::string inState = state.empty() ? "" : " in state \"" + state + '"';
    if (taken) {
        // The objects that it lies in have only passed the press on.
        isReported = false;
        return object.log("press taken%s", inState.c_str());
    }
    // What it holds has spoken for itself, unless the press never came to it.
    if (!object.visible || !(object.canBeTouched() ? extentOf(object).contains(point) : covers(object, point)))
        return;
    if (object.passClk == PassClick::Ignore)
        object.log("press refused: it takes no clicks");
    else if (!object.canBeTouched())
        object.log("press refused: it has faded out");
    else if (object.clip.hasImage() && !object.clip.hitTest(point))
        object.log("press refused: its picture is transparent there");
    else if (object.passClk == PassClick::PassOn)
        object.log("press passed on to what lies below");
    else if (object.getType() != TypeCode::Stage) // A scene only hands presses on.
        object.log("press refused%s", inState.c_str());
}

} // namespace tessarine::viewer
