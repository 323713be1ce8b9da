/*
 * Lets the player pick a thing up in a scene, keep it in an inventory and drag it onto a target. A
 * press reports it to the inventory and leaves it in Extract, the state in which captured moves
 * may drag it. A release or a second click leads to drop(), which tries the listed targets, then
 * the zones, and otherwise sends the thing back with stateAdd(true). The pointer handlers share
 * m_pressed, m_dragging and m_stuck: button down, moved from its place, and following the pointer
 * without a button. The inventory is looked up from "inv" at each use and may be missing.
 */
#include "viewer/games/hiddenobject/tools/GTool.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/scene/OwnSettings.h"
#include "viewer/core/scene/Targets.h"
#include "viewer/games/hiddenobject/tools/GActiveZone.h"
#include "viewer/games/hiddenobject/tools/GInventory.h"
#include "viewer/media/GameConfig.h"
#include "viewer/widgets/basic/text/GText.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer {

StateNames GTool::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Add, "add", "Goes into the inventory when it is clicked"},
        {State::ForcedAdd, "forced_add", "Goes into the inventory at once"},
        {State::Extract, "extract", "Can be dragged onto a zone"},
        {State::Return, "return", "Goes back into the inventory"},
        {State::Remove, "remove", "Leaves the inventory for good; another Set has to hide it"},
        {State::Hint, "hint", "Shows it in the inventory"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GTool::readParams() {
    m_savedScale = designedScale();
    // Sticking needs both the game-wide setting at exactly 1 and the tool's own "stick".
    m_sticks = engine().config.getIcfInt("Game", "mouseOver") == 1 && getParamBool("stick");
}

void GTool::reset() {
    letGo();
    // Scripts may ask for it before the inventory has taken it back.
    if (!begins() || !GInventory::isHeld(*this)) {
        state(getParamStr("state", "add"));
        return;
    }
    // Reached only at a beginning with the tool already held, so the designed "state" is passed
    // over and the tool isn't added a second time.
    state(State::Extract);
    // What its own inventory has on another screen can be used from here, too. What was put into another one can't.
    const auto& settings = engine().services.registerService<OwnSettings>(engine());
    const auto* own = getObject<GInventory>(toInt(settings.designOf(*this, "inv").value_or("-1")));
    if (own && !own->stores(*this))
        visible = false;
}

void GTool::enterState(int code) {
    // Hint is never recorded. The tool keeps the state it had, so one in Extract can still be
    // dragged while its hint plays.
    if (static_cast<State>(code) == State::Hint)
        return stateHint();
    recordState(code);
    // In a cell the tool has the scale that makes it fit, which is not the one to come back to.
    if (!is(State::Remove) && !getParamBool("in_table"))
        saveScale();
    // Both states are only passed through. Extract is recorded directly, because state() would run
    // this method again and save the scale after the inventory was told of the tool.
    if (is(State::ForcedAdd) || is(State::Return)) {
        stateAdd(is(State::Return));
        recordState(State::Extract);
    } else if (is(State::Remove)) {
        // Remove is left out of the saving above because stateRemove() puts the last saved scale
        // back.
        stateRemove();
    }
}

void GTool::forceInit(GObject& object, const char* operation, const char* deed, const char* what) const {
    if (object.initCount() > 0)
        return;
    object.init();
    logMessage("\nGTool::%s: WARNING: Tool id = %d is %s not-inited %s %d. Forced init performed", operation, id(),
               deed, what, object.id());
}

// Null when "inv" leads to no inventory, which callers have to allow for. One that is found has
// been initialised by the time it is returned.
GInventory* GTool::inventory(const char* operation, const char* deed) const {
    auto* found = getParamObject<GInventory>("inv");
    if (found)
        forceInit(*found, operation, deed, "inventory object");
    return found;
}

void GTool::stateAdd(bool isReturn) {
    // A hint flyer that still hangs on this tool goes back to its former parent first, or it would
    // travel along into the inventory.
    if (m_hintFlyer && m_hintFlyer->parent() == this && m_hintFlyerHome)
        m_hintFlyerHome->insert(*m_hintFlyer);
    GInventory* owner = inventory("stateAdd");
    if (!owner)
        return;
    owner->say(this, GInventory::kAdd, isReturn);
    // Only a first add sets these objects. A tool that comes back from a failed drop doesn't set
    // them again.
    if (!isReturn)
        setStateParamObjects(*this, "add");
}

void GTool::stateRemove() {
    if (GInventory* owner = inventory("stateRemove")) {
        // The last argument tells the two kinds of taking apart: 0 for leaving for good, 1 for
        // being picked up in drag().
        owner->say(this, GInventory::kTake, 0);
        owner->noteGone(*this, true);
        restoreScale();
        // Else a bar that has given it would do so again.
        OnceTold::of(*this).handOn(*this, "", true);
    }
}

void GTool::restoreScale() {
    if (getParamBool("savesc"))
        setScale(m_savedScale.x, m_savedScale.y);
}

void GTool::stateHint() {
    if (GInventory* owner = inventory("stateHint", "trying to hint itself from"))
        owner->scrollToItem(id());
    m_hintFlyer = getParamObject<GFlyer>("flyer");
    GFlyer* flyer = m_hintFlyer;
    if (!flyer)
        return;
    forceInit(*flyer, "stateHint", "trying to use", "flyer object");
    // A second hint may find the flyer still on this tool. Recording the tool as its home would
    // make stateAdd() put it back here.
    if (flyer->parent() != this)
        m_hintFlyerHome = flyer->parent();
    insert(*flyer);
    flyer->setPosition({});
    flyer->state(GFlyer::State::Begin);
}

bool GTool::mouseDn(const PointerEvent& event) {
    const bool taken = routePointer(&GObject::mouseDn, event, listens(), [&](GVec2f point) {
        // One that is carried is put down wherever the next click is: its picture may be transparent there.
        if (!m_stuck && !(clip.hasImage() && hitTest(point)))
            return false;
        engine().press.touch(this);
        // A table passes moves on only while it scrolls, and anything may lie over the place of the drop.
        engine().press.follower = this;
        m_pressed = event.pressed;
        // Its way into the inventory turns it, but not in the hand.
        m_grabOffset = GVec2f{-sx() * point.x, -sy() * point.y}.rotated(getParamFloat("ang") * kRadiansPerDegree);
        m_dragging = false;
        // Read before toggleStuck(), which clears m_stuck by dropping the tool.
        const bool putsDown = m_stuck;
        // A tool in Add sticks too, so its first click both adds it to the inventory and takes it
        // up.
        if (m_stuck || (m_sticks && (is(State::Add) || is(State::Extract))))
            toggleStuck();
        // Extract follows within the same press, so that the player can go on to drag the tool
        // without letting go: capturedMove() drags in no other state.
        if (is(State::Add)) {
            stateAdd(false);
            state(State::Extract);
        }
        // The drop has ended this click. With m_pressed still set, further moves before the
        // release would drag the tool away again.
        if (putsDown)
            m_pressed = false;
        else
            showText();
        return true;
    });
    return taken && keepsInput();
}

void GTool::toggleStuck() {
    if (m_stuck)
        drop();
    else
        m_stuck = true;
    // drop() has cleared m_stuck by now, so this stops the cursor's clip on taking up and lets it
    // run on putting down.
    engine().cursor.clip.stopped = m_stuck;
}

void GTool::letGo() {
    m_pressed = m_dragging = false;
    if (std::exchange(m_stuck, false))
        engine().cursor.clip.stopped = false;
}

bool GTool::capturedMove(GVec2f screenPoint) {
    // The hand may tremble in the click that makes it stick.
    const bool isClick = m_stuck && !m_dragging && !engine().press.isDrag(screenPoint);
    if (listens() && m_pressed && is(State::Extract) && !isClick)
        drag(screenToParent(screenPoint));
    return m_dragging;
}

bool GTool::capturedRelease(GVec2f screenPoint) {
    if (!m_dragging && !m_sticks)
        return false;
    // What lies under the place of the drop would take this for a click. Only the table that the press began in must
    // hear of its end.
    const GInventory* owner = getParamObject<GInventory>("inv");
    const Handle<GTable> table = owner ? owner->getParamObject<GTable>("table") : nullptr;
    // The table is looked up before this call, because the drop can set off scripts that change
    // what "inv" leads to.
    mouseUp({screenToParent(screenPoint)});
    if (table)
        table->endPress(screenPoint);
    return keepsInput();
}

bool GTool::mouseUp(const PointerEvent& event) {
    if (!listens())
        return false;
    // Cleared before the children are asked, so the press is over even when one of them takes the
    // release.
    const bool wasPressed = std::exchange(m_pressed, false);
    if (pointerRoute().offerToChildren(&GObject::mouseUp, toLocal(event)))
        return keepsInput();
    if (!wasPressed)
        return false;
    if (m_dragging) {
        drop();
    } else if (m_stuck) {
        // This is the release of the click that took the tool up. It moves to the pointer now and
        // stays in the hand until the next click.
        state(State::Extract);
        drag(event.pos);
    } else if (!m_textTimeLeft) {
        hideText();
    }
    return keepsInput();
}

bool GTool::mouseOver(const PointerEvent& event) {
    if (!listens())
        return false;
    // A carried tool gets its moves here while no button is down, since capturedMove() needs
    // m_pressed.
    if (!m_stuck || m_pressed)
        return GObject::mouseOver(event);
    drag(event.pos);
    applyCursor();
    engine().cursor.clip.stopped = true;
    return keepsInput();
}

void GTool::onPressLost() {
    // The exchange comes first so that m_pressed is cleared whether or not a drag was on. A stuck
    // tool that hasn't moved yet stays in the hand with its text.
    if (std::exchange(m_pressed, false) && m_dragging)
        drop();
    else if (!m_stuck && !m_textTimeLeft)
        hideText();
}

void GTool::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (message != Broadcast::Leave)
        return;
    // Else the next press, perhaps another player's, would drop it where it hung.
    const bool wasOut = m_dragging;
    letGo();
    if (wasOut) {
        stateAdd(true);
        hideText();
    }
}

void GTool::drag(GVec2f point) {
    const GData* element = params().findChild("drag");
    if (!element)
        return;
    // The bounds are exclusive and each axis is judged alone. With x from 0 to 100 and y from 0 to
    // 50, the point (120, 30) changes only y. A point outside on both axes is ignored.
    const bool followsX = element->getFloat("x1") < point.x && point.x < element->getFloat("x2");
    const bool followsY = element->getFloat("y1") < point.y && point.y < element->getFloat("y2");
    if (!followsX && !followsY)
        return;
    // With "piv" 0 the grabbed spot stays under the pointer. At scale 2 and angle 0, a press at
    // (10, 5) gives the offset (-20, -10), so a pointer at (100, 100) puts the tool at (80, 90).
    // Otherwise its origin goes to the pointer.
    const GVec2f place = element->getInt("piv", 1) == 0 ? point + m_grabOffset : point;
    setPosition({followsX ? place.x : x, followsY ? place.y : y});
    if (!m_textTimeLeft)
        m_dragging ? showText() : hideText();
    const std::string watcherState = element->getStr("st");
    if (GObject* watcher = getObject(element->getInt("obj", kNoId))) {
        forceInit(*watcher, "drag", "using Drag on");
        if (!watcherState.empty())
            watcher->state(watcherState, this);
    }
    // What follows happens once in a drag: the inventory gives the tool up, and the scale from
    // before the cell comes back.
    if (std::exchange(m_dragging, true))
        return;
    if (GInventory* owner = inventory("drag")) {
        owner->say(this, GInventory::kTake, 1);
        restoreScale();
    }
}

void GTool::drop() {
    // m_isRemoved is cleared before the targets are tried, so dispose() finds it set only if this
    // very drop led to the removal.
    m_stuck = m_dragging = m_isRemoved = false;
    // Nobody has let go of it where it hangs when the press is taken back, as by another window.
    if (engine().press.isTakenBack() || (!dropOnListedTarget() && !dropOnZone())) {
        // The "fail" objects are set last and find the tool already back and ready for another
        // drag.
        stateAdd(true);
        state(State::Extract);
        setStateParamObjects(*this, "fail");
    }
    hideText();
    m_textTimeLeft.reset();
}

bool GTool::dropOnListedTarget() {
    for (const GDataPtr& element : params().findGroup("drop")) {
        GObject* target = getObject(element->getInt("obj", kNoId));
        if (!target || !target->isInSight())
            continue;
        if (auto* zone = target->as<GActiveZone>(); zone ? !zone->isCoveredBy(*this) : !intersects(*target))
            continue;
        // The answer is not asked for: being listed is enough for the drop to count. dropOnZone()
        // goes on to the next zone when one refuses.
        target->acceptDrop(*this);
        if (GObject* driven = getObject(element->getInt("obj2go", kNoId))) {
            forceInit(*driven, "drop", "using Drop on");
            // The change for "obj2go" is handed on as an element: "par" and "val" go in only as a
            // pair, and "go" becomes its "st".
            const auto change = std::make_shared<GData>("drop");
            change->setAttr("obj", std::to_string(driven->id()));
            if (element->has("par") && element->has("val")) {
                change->setAttr("par", element->getStr("par"));
                change->setAttr("val", element->getStr("val"));
            }
            if (element->has("go"))
                change->setAttr("st", element->getStr("go"));
            OnceTold::of(*this).handOn(*this, GDataGroup{change}, false);
        }
        // The element's own "del" goes before that of the tool.
        dispose(element->getInt("del", getParamInt("del")));
        return true;
    }
    return false;
}

bool GTool::dropOnZone() {
    for (GActiveZone* zone : getRoot().findByType<GActiveZone>()) {
        if (zone->isInSight() && zone->isCoveredBy(*this) && zone->acceptDrop(*this)) {
            dispose(getParamInt("del"));
            return true;
        }
    }
    return false;
}

void GTool::dispose(int how) {
    if (how > 0) {
        state(State::Remove);
        visible = false;
    } else if (how < 0) {
        if (!m_isRemoved)
            state(State::Return);
    } else if (const auto* owner = getParamObject<GInventory>("inv")) {
        // The tool stays where it was dropped and enters no state, so the inventory is asked to
        // save here.
        owner->save();
    }
}

void GTool::showText() {
    m_text = getParamObject<GText>("text");
    if (GText* text = m_text) {
        forceInit(*text, "stateHint", "trying to use", "_text_hint object");
        text->passClk = PassClick::Ignore;
        insert(*text);
        text->setPosition({getParamFloat("txt_x"), getParamFloat("txt_y")});
        text->visible = true;
        text->setTextId(getParamInt("str", kNoId));
    }
    const int duration = getParamInt("textv");
    m_textTimeLeft = duration > 0 ? std::optional(static_cast<float>(duration)) : std::nullopt;
}

void GTool::hideText() {
    // Another tool may show it by now.
    if (GText* text = std::exchange(m_text, nullptr); text && text->parent() == this)
        text->visible = false;
}

void GTool::timer(float dt) {
    GObject::timer(dt);
    // An empty time is never above 0, so it isn't read. One that has run out stays set at 0 or
    // below, which keeps drag() from showing the text again.
    if (m_textTimeLeft > 0 && (*m_textTimeLeft -= dt) <= 0)
        hideText();
    // No time passes in a bag that the player has closed, and this may still be on its way there.
    if (auto* owner = getParamObject<GInventory>("inv"); owner && !owner->isVisible())
        owner->moveFlights(dt);
}

void GTool::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    // Children come after the picture, so the text and the hint flyer lie on top of it.
    clip.draw(render);
    GObject::draw(render);
}

} // namespace tessarine::viewer
