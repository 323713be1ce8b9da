/*
 * Carries one press from `begin` through `move` to `release` or `end`. `deliver` sets the phase,
 * asks the follower first if the event has a captured form, and then sends the event down the
 * tree, where objects hand it on through `offer` and `pass`. On the way `pass` marks who has taken
 * the press and adds them to the held ones. At the end `letGo` tells those whom the release did
 * not reach and raises the number, which makes the old marks unknown.
 */
#include "viewer/core/Press.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Extent.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// A drag that ends here has been dropped on nothing.
constexpr GVec2f kNowhere{-1e6F, -1e6F};
constexpr float kDragThreshold = 20;

} // namespace

bool Press::begin(GObject& tree, const PointerEvent& event) {
    // The release of the last one may have been lost.
    if (m_lasts)
        end();
    m_tree = &tree;
    m_begin = event.pos;
    m_lasts = true;
    m_pressedOn = nullptr;
    dragsStage = false;
    m_isReported = tree.engine().debugMode;
    const bool taken = deliver(Phase::Begins, &GObject::mouseDn, event);
    m_isReported = false;
    return taken;
}

bool Press::move(const PointerEvent& event) {
    return deliver(Phase::Moves, &GObject::mouseMv, event, &GObject::capturedMove);
}

bool Press::release(const PointerEvent& event) {
    // This has to come before `letGo`: it finds `m_releasedOn`, and the marks match only until the
    // number is raised.
    const bool taken = deliver(Phase::Ends, &GObject::mouseUp, event, &GObject::capturedRelease);
    letGo();
    return taken;
}

bool Press::tap(const PointerEvent& event) {
    // A press marked 1 leaves the number at 2 once it is released. Going back to 1 makes its marks
    // match again for the tap. The phase is that of a move, so that no new marks are set.
    --number;
    const bool taken = deliver(Phase::Moves, &GObject::tap, event);
    ++number;
    return taken;
}

void Press::end() {
    // Emptied first, so that `isTakenBack` already holds when the follower hears
    // `capturedRelease`.
    m_tree = nullptr;
    touch(nullptr);
    if (GObject* holder = std::exchange(follower, nullptr))
        holder->capturedRelease(kNowhere);
    letGo();
}

void Press::letGo() {
    m_lasts = false;
    m_dragged = nullptr;
    const GObject* released = std::exchange(m_releasedOn, nullptr);
    // The list is taken out first, so that a call back into this class from `onPressLost` can't
    // disturb the loop. If a button and the panel around it are held, a release taken by the
    // button spares both; one taken by the panel alone spares only the panel.
    for (const Handle<GObject>& each : std::exchange(m_held, {})) {
        if (each && !(released && released->isWithin(*each)))
            each->onPressLost();
    }
    ++number;
}

bool Press::deliver(Phase phase, Handler handler, const PointerEvent& event, Captured captured) {
    GObject* tree = m_tree;
    if (!tree)
        return false;
    const Handle<GObject> holder = captured ? follower.get() : nullptr;
    if (phase == Phase::Ends)
        follower = nullptr;
    // Settled before `capturedRelease` runs, since that may change the holder. The keeper itself
    // is set only afterwards, for the way down the tree, which is taken if the follower has not
    // taken the release.
    const bool isKept = phase == Phase::Ends && holder && holder->keepsInput() && isDrag(event.pos);
    m_phase = phase;
    bool taken = holder && (holder.get()->*captured)(event.pos);
    if (isKept)
        m_keeper = holder;
    taken = taken || (tree->*handler)(event);
    m_keeper = nullptr;
    m_phase = Phase::None;
    return taken;
}

void Press::touch(GObject* object) {
    // What is touched as the press begins is held. What is touched as it ends leaves the list, and
    // so doesn't hear `onPressLost`.
    if (object && m_phase == Phase::Begins)
        hold(*object);
    else if (m_phase == Phase::Ends)
        std::erase_if(m_held, [object](const GObject* held) { return held == object; });
    if (GObject* former = std::exchange(m_touched, object); former && former != object)
        former->onHoverLost();
}

void Press::hold(GObject& object) {
    if (m_lasts && std::ranges::find(m_held, &object, &Handle<GObject>::get) == m_held.end())
        m_held.emplace_back(&object);
}

bool Press::isDrag(GVec2f point) const {
    const GObject* tree = m_tree;
    // Both points are turned into the tree's units, so the threshold grows with its scale: if one
    // unit covers two pixels, 30 pixels make 15 units and still count as a click, while 40 make 20
    // and are a drag.
    return tree && (tree->globalToLocal(point) - tree->globalToLocal(m_begin)).length() >= kDragThreshold;
}

void Press::drag(GObject& object) {
    m_dragged = &object;
    touch(&object);
}

bool Press::isDraggedAlong(const GObject& object) const {
    const GObject* dragged = m_dragged;
    // Outside a delivery nothing is held back, so the wheel still reaches what lies in the dragged
    // object.
    return dragged && dragged != &object && m_phase != Phase::None && object.isWithin(*dragged);
}

bool Press::isWithin(const GObject& object) const {
    const auto isInside = [&](const GObject* held) { return held && held->isWithin(object); };
    return isInside(follower) || std::ranges::any_of(m_held, isInside);
}

bool Press::offer(GObject& object, Mark& mark, Handler handler, const PointerEvent& event) {
    if (!m_isReported)
        return pass(object, mark, handler, event);
    // Worked out before the handler runs, as that may move the object.
    const GVec2f point = object.globalToLocal(event.pos);
    const bool taken = pass(object, mark, handler, event);
    if (m_isReported)
        report(object, taken, point);
    return taken;
}

bool Press::pass(GObject& object, Mark& mark, Handler handler, const PointerEvent& event) {
    if (object.isMarker || isDraggedAlong(object))
        return false;
    const auto isTouched = [&] { return m_touched && m_touched->isWithin(object); };
    // While a keeper is set, handlers run only for the objects around it, for itself and for what
    // it hands the release on to. It is put back after the handler, so that the objects tried next
    // are still kept out.
    const Handle<GObject> keeper = m_keeper;
    // It is not worked, but may lie in the way.
    if (keeper && !keeper->isWithin(object))
        return isTouched() && object.pointerRoute().coversAt(event.pos);
    // To whom the follower hands it on is for him to say.
    if (keeper == &object)
        m_keeper = nullptr;
    // Who passes presses on doesn't tell whether this one was made on him.
    if (m_phase == Phase::Begins)
        mark = {number, object.takesInput() && !object.keepsInput()};
    bool taken = (object.*handler)(event);
    m_keeper = keeper;
    // Who passes presses on does so with his own only.
    if (m_phase == Phase::Begins)
        taken = taken || (m_pressedOn && m_pressedOn->isWithin(object));
    // Inner objects return before those around them, so the first to get here is the innermost.
    // The ones around it then find `m_pressedOn` within them and count as having taken the press
    // too.
    if (m_phase == Phase::Begins && taken && !m_pressedOn)
        m_pressedOn = &object;
    if (m_phase == Phase::Begins && taken) {
        mark.isOwn = true;
        hold(object);
    } else if (m_phase == Phase::Ends && isKnown(mark) && !mark.isOwn) {
        // The pointer may have been moved onto a button since.
        taken = taken && isTouched();
    }
    if (m_phase == Phase::Ends && taken && !m_releasedOn)
        m_releasedOn = &object;
    return taken;
}

bool Press::wasAbove(GObject& object, const Mark& mark) const {
    // The place where the press began is tested against the object as it lies now, so one that has
    // since come under that point counts as well.
    return (m_phase == Phase::Moves || m_phase == Phase::Ends) && !(isKnown(mark) && mark.isOwn) && !isWithin(object) &&
           object.hitTest(object.screenToLocal(m_begin));
}

void Press::report(const GObject& object, bool taken, GVec2f point) {
    const std::string state(object.getStateName());
    const std::string inState = state.empty() ? "" : " in state \"" + state + '"';
    if (taken) {
        // The objects that it lies in have only passed the press on.
        m_isReported = false;
        return object.log("press taken%s", inState.c_str());
    }
    // What it holds has spoken for itself, unless the press never came to it.
    if (!object.visible || !(object.takesInput() ? extentOf(object).contains(point) : covers(object, point)))
        return;
    // Only the first reason that fits is logged, so the order of these tests decides what is said.
    if (object.passClk == PassClick::Ignore)
        object.log("press refused: it takes no clicks");
    else if (!object.takesInput())
        object.log("press refused: it has faded out");
    else if (object.clip.hasImage() && !object.clip.hitTest(point))
        object.log("press refused: its picture is transparent there");
    else if (object.passClk == PassClick::PassOn)
        object.log("press passed on to what lies below");
    else if (object.getType() != TypeCode::Stage) // A scene only hands presses on.
        object.log("press refused%s", inState.c_str());
}

} // namespace tessarine::viewer
