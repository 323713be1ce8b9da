/*
 * Turns the window's pointer, wheel, key and text events into calls on the current screen, its
 * controls and its edit field. A press runs through onMouseDown, onMouseDrag and onMouseUp, which
 * share the engine's press object; a tap found at the release may wait in m_tapDelay until timer
 * delivers it or a second press turns it into a double touch. Pointer handlers ask listeningScreen
 * or pressedScreen first, so a paused or loading game gets nothing from them. timer has to run
 * once a frame, as double presses, waiting taps and late key releases depend on it.
 */
#include "viewer/app/InputRouter.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/core/scene/GControls.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/sound/ISoundManager.h"
#include "viewer/widgets/basic/controls/GEdit.h"
#include "viewer/widgets/table/GTable.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// How far a drag stays inside the picture when the pointer has left it.
constexpr float kDragMargin = 10;
/// In place of the time since a press: no frame has begun after it.
constexpr int kJustPressed = -1;

// The squared length loses its fraction before the comparison: with a limit of 100, an offset of
// (10, 0.9) gives 100.81, hence 100, and is close, while (10, 1) gives 101 and is not.
bool areClose(GVec2f point, GVec2f other, int squaredDistance) {
    return truncateToInt((point - other).lengthSquared()) <= squaredDistance;
}

/// What is not drawn is not there for the pointer.
bool isDrawnAt(const GScreen& screen, GVec2f point) {
    return screen.visibleArea.contains(screen.globalToLocal(point));
}

/// What is dragged to where nothing is drawn could never be pressed again.
GVec2f keptInPicture(const GScreen& screen, GVec2f point) {
    // A point inside is returned untouched, even within the margin. Once it is outside on one
    // axis, both are clamped: with an area from 0 to 800, an x of 950 becomes 790 and one of 795
    // becomes 790 too.
    if (isDrawnAt(screen, point))
        return point;
    const GRectf& seen = screen.visibleArea;
    const GVec2f wanted = screen.globalToLocal(point);
    return screen.localToScreen({std::max(std::min(wanted.x, seen.right() - kDragMargin), seen.x + kDragMargin),
                                 std::max(std::min(wanted.y, seen.bottom() - kDragMargin), seen.y + kDragMargin)});
}

} // namespace

bool InputRouter::inputBlocked() const {
    const IStore* store = m_engine.singletons.store;
    return !m_player.screenLoader.isLoaded() || m_player.loadingScreen ||
           (store && store->getState() == IStore::kStateBuying);
}

GScreen* InputRouter::listeningScreen() const {
    // A pause stops the pointer here but not the typing, since onText asks inputBlocked alone.
    return inputBlocked() || m_player.paused || m_player.reloadRequested ? nullptr : m_player.currentScreen.get();
}

GScreen* InputRouter::pressedScreen() const {
    GScreen* screen = listeningScreen();
    return screen == m_engine.press.tree() ? screen : nullptr;
}

void InputRouter::onMouseDown(const PointerEvent& event) {
    if (m_player.debug->onMouseDown(event))
        return;
    if (m_engine.sound)
        m_engine.sound->setMuted(false);
    GScreen* screen = listeningScreen();
    if (screen && !isDrawnAt(*screen, event.pos))
        screen = nullptr;
    // The second press of a double click belongs to the screen, windows, rows and players for which the first was made.
    if (screen && isSecondPress(*screen, event) && m_firstSituation != situation(m_downPoint))
        screen = nullptr;
    // This comes before the next isSecondPress: with the time forgotten, a press on another screen
    // counts as a first one, and a tap that still waits for the old screen is dropped.
    if (m_engine.press.tree() != screen) {
        m_sinceFirstPress.reset();
        m_tapDelay = 0;
    }
    if (!screen) {
        endPress();
        if (m_engine.debugMode)
            logMessage("\npress refused: it is beside the layout or ends a double click on another screen, window or "
                       "row or by another player, or the game is paused, loads a screen or waits for a purchase");
        return;
    }
    if (!isSecondPress(*screen, event)) {
        // The tap before this press can no longer become a double touch.
        if (m_tapDelay > 0)
            deliverTap();
        // Taken after the waiting tap is delivered, so that what this tap changes already belongs
        // to the situation in which the new press begins.
        m_firstSituation = situation(event.pos);
    }
    m_engine.press.begin(*screen, event);
    countPress(*screen, event);
    // Has to follow countPress, whose isSecondPress still measures from the earlier point.
    m_downPoint = event.pos;
    m_screens.changeScreen();
}

// Needs a current screen. Two situations are equal only when windows and tables also come in the
// same order, so a window that is still in sight but has been told something new makes them
// differ, as does a row that has left a table under the point.
InputRouter::Situation InputRouter::situation(GVec2f point) const {
    const GOptions* options = m_engine.options();
    Situation now{m_engine.navigation.visit, options ? options->currentPlayer() : 0,
                  options ? options->countPlayers() : 0};
    for (GObject* object : m_player.currentScreen->descendants()) {
        // The debug tools lie beside the scenes, and their lists change in each frame.
        if (object->getStage().getType() != TypeCode::Stage)
            continue;
        const auto* machine = object->as<GMachine>();
        if (object->getParamBool("iswindow") && object->isInSight())
            now.windows.emplace_back(object, machine ? machine->toldState() : "");
        if (auto* table = object->as<GTable>();
            table && table->isInSight() && table->hitTest(table->screenToLocal(point)))
            now.tables.emplace_back(table, table->grid().removals());
    }
    return now;
}

bool InputRouter::isSecondPress(const GScreen& screen, const PointerEvent& event) const {
    // Tests whether a time is there, not its value, so a second press in the same frame counts
    // while the time is still kJustPressed. Both points are taken into the screen's own units,
    // which makes the allowed distance grow with its scale.
    return m_sinceFirstPress && areClose(screen.globalToLocal(event.pos), screen.globalToLocal(m_downPoint),
                                         m_player.settings.doubleTouchDistance);
}

void InputRouter::countPress(GScreen& screen, const PointerEvent& event) {
    m_tapPending = !isSecondPress(screen, event);
    // A first press may become a tap. A second one cancels the tap still waiting from the first
    // release, makes none itself, and clears the time so that a third press starts over as a
    // first.
    if (m_tapPending) {
        m_sinceFirstPress = kJustPressed;
    } else {
        m_sinceFirstPress.reset();
        m_tapDelay = 0;
        screen.doubleTouch(event);
    }
}

void InputRouter::onMouseUp(const PointerEvent& event) {
    GScreen* screen = m_player.debug->onMouseUp(event) ? nullptr : pressedScreen();
    if (!screen)
        return endPress();
    m_engine.press.release(event);
    // The flag is taken, so one press gives one tap at most. With a delay below 1 the tap follows
    // the release at once; otherwise timer counts the delay down.
    if (std::exchange(m_tapPending, false)) {
        m_tapPoint = event.pos;
        m_tapDelay = m_player.settings.fingerTapDelay;
        if (m_tapDelay < 1)
            deliverTap();
    }
    m_screens.changeScreen();
}

void InputRouter::onMouseDrag(const PointerEvent& event) {
    m_player.debug->onMouseDrag(event);
    GScreen* screen = pressedScreen();
    if (!screen)
        return;
    m_engine.press.move({keptInPicture(*screen, event.pos), event.pressed});
    const float scale = std::max(m_player.placement.scale.x, m_player.placement.scale.y);
    // Both sides are squared. The setting is in layout units, so a value of 100 at scale 2 gives
    // 400, and the tap is lost from 20 window pixels on. The pointer's real position counts here,
    // not the clamped one, and coming back does not restore the tap.
    if (static_cast<float>(m_player.settings.touchMoveDistance) * scale * scale <=
        (event.pos - m_downPoint).lengthSquared())
        m_tapPending = false;
    m_screens.changeScreen();
}

void InputRouter::deliverTap() {
    m_tapDelay = 0;
    // Asked anew because the game may have been paused or begun to load since the release.
    if (pressedScreen())
        m_engine.press.tap({m_tapPoint});
}

void InputRouter::endPress() {
    m_tapPending = false;
    m_engine.press.end();
}

void InputRouter::onMouseHover(const PointerEvent& event) {
    // Stored before the checks, since drawCursor needs the position even when the screen does not
    // listen.
    m_mouse = event.pos;
    GScreen* screen = listeningScreen();
    if (!screen || !m_player.settings.mouseOver || m_engine.cursor.mode == Cursor::Mode::Disabled)
        return;
    m_engine.cursor.index = kNoId;
    screen->applyCursor();
    if (isDrawnAt(*screen, event.pos))
        screen->mouseOver(event);
    else
        m_engine.setHovered(nullptr);
    applyCursor();
}

void InputRouter::onWheel(Wheel direction, GVec2f point) {
    GScreen* screen = m_engine.wheelEnabled ? listeningScreen() : nullptr;
    if (!screen || !isDrawnAt(*screen, point))
        return;
    if (direction == Wheel::TowardUser)
        screen->mouseWheelUp({point});
    else
        screen->mouseWheelDn({point});
}

GEdit* InputRouter::typingField() const {
    GObject* field = m_engine.singletons.edit;
    const bool shown = field && field->isInSight() && &field->getRoot() == m_player.currentScreen.get();
    return shown ? field->as<GEdit>() : nullptr;
}

void InputRouter::onText(std::string_view text) {
    if (GEdit* field = inputBlocked() ? nullptr : typingField())
        field->type(text);
}

bool InputRouter::onKeyDown(Key key, bool isRepeat) {
    // Relies on the order of the values in Key: the ranges end just before F1 and just before F11.
    const bool writes =
        key == Key::Space || (key >= Key::Digit0 && key < Key::F1) || (key >= Key::Pad0 && key < Key::F11);
    // Such a key is left to onText and not noted in m_heldKeys, so onKeyUp will ignore its
    // release.
    if (writes && typingField())
        return false;
    const bool isHeard = !isRepeat && !m_player.loadingScreen;
    if (isHeard) {
        m_heldKeys[key] = m_engine.navigation.visit;
        // A release kept from loading belongs to an earlier press; left in the list, timer would
        // let go of the key that is down now.
        std::erase(m_lateReleases, key);
    }
    if (m_engine.debugMode)
        handleDebugKey(key);
    GControls* controls = m_engine.singletons.controls;
    return controls && isHeard && controls->onKeyDown(key);
}

void InputRouter::handleDebugKey(Key key) {
    constexpr int kDefaultTimeStepMs = 1000;
    if (key == Key::Space || key == Key::F5) {
        m_player.paused = !m_player.paused;
        m_player.pauseCountdown = -1;
        logMessage("\n\n\n GViewer::onKeyDown aKey=%d, pause = %d \n\n\n", static_cast<int>(key), m_player.paused);
    } else if (key == Key::F10 || key == Key::F11) {
        const int step = m_engine.config.getIcfInt("Game", "time_step").value_or(0);
        m_player.paused = false;
        // F10 leaves no time until the next pause, F11 a step: a time_step of 250 gives 250 ms,
        // and one that is absent, zero or negative gives 1000.
        m_player.pauseCountdown = key == Key::F10 ? 0 : (step > 0 ? step : kDefaultTimeStepMs);
    }
    m_player.debug->onKeyDown(key);
}

void InputRouter::onKeyUp(Key key) {
    if (m_player.loadingScreen)
        return m_lateReleases.push_back(key);
    const auto held = m_heldKeys.extract(key);
    if (held.empty())
        return;
    // A key pressed at visit 4 and released at visit 5 is still let go in the controls, but Escape
    // then does not run the "btnesc" entries of a screen on which it was not pressed.
    const bool isSameVisit = held.mapped() == m_engine.navigation.visit;
    if (GControls* controls = m_engine.singletons.controls)
        controls->onKeyUp(key, isSameVisit);
    if (GOptions* options = key == Key::Escape && isSameVisit ? m_engine.options() : nullptr) {
        for (const GDataPtr& entry : options->params().findGroup("btnesc"))
            actOnKey(*options, *entry);
    }
}

void InputRouter::timer(int dt) {
    if (m_knownPlayer.follow(m_engine))
        endPress();
    if (!m_player.loadingScreen) {
        // The list is swapped out before the loop. Should one of these releases start a load,
        // onKeyUp can put the remaining keys into the new list without disturbing the iteration.
        for (const Key key : std::exchange(m_lateReleases, {}))
            onKeyUp(key);
    }
    if (m_engine.cursor.mode == Cursor::Mode::Variable)
        m_engine.cursor.clip.timer(static_cast<float>(dt));
    if (m_sinceFirstPress && !m_player.loadingScreen) {
        // The time of the frame in which the press came lies before it.
        *m_sinceFirstPress = *m_sinceFirstPress == kJustPressed ? 0 : *m_sinceFirstPress + dt;
        // With a limit of 300 and frames of 16 ms the time goes 0, 16, 32 and so on; 288 still
        // allows a double press, 304 ends it.
        if (*m_sinceFirstPress > m_player.settings.doubleTouchTime)
            m_sinceFirstPress.reset();
    }
    if (m_tapDelay > 0 && (m_tapDelay -= dt) <= 0)
        deliverTap();
}

void InputRouter::refreshCursor() {
    Cursor& cursor = m_engine.cursor;
    // Done on each call, even without a request, because the cursor's texture may have reached
    // video memory since the last one.
    showOneCursor();
    // The request is cleared before the work, so one that is raised during it is kept for the next
    // call.
    if (!std::exchange(cursor.updateRequested, false))
        return;
    cursor.index = kNoId;
    if (m_player.currentScreen && cursor.mode != Cursor::Mode::Disabled) {
        m_player.currentScreen->applyCursor();
        if (isDrawnAt(*m_player.currentScreen, m_mouse))
            m_player.currentScreen->mouseOverTick({m_mouse});
    }
    applyCursor();
}

void InputRouter::applyCursor() {
    Cursor& cursor = m_engine.cursor;
    // A negative index means that nothing under the pointer has chosen a cursor.
    if (cursor.index < 0 || cursor.mode == Cursor::Mode::Invariant)
        cursor.index = cursor.defaultIndex;
    if (cursor.index != cursor.clip.res() && cursor.clip.setRes(cursor.index))
        m_player.screenLoader.addImage(cursor.index);
    showOneCursor();
}

void InputRouter::showOneCursor() {
    const auto* image = m_engine.images.findImage(m_engine.cursor.clip.res(), 0);
    const bool showSystemCursor = !image || !image->texture || !image->texture->inVram;
    // The host is told only of a change, not on each call.
    if (std::exchange(m_systemCursorShown, showSystemCursor) != showSystemCursor)
        m_engine.host.setCursorVisible(showSystemCursor);
}

void InputRouter::drawCursor(IGRender& render) const {
    const GClip& clip = m_engine.cursor.clip;
    if (clip.hasImage())
        clip.drawEx(render, {0, 0, clip.w(), clip.h()}, m_mouse);
}

} // namespace tessarine::viewer
