#include "viewer/games/puzzles/patchwork/portion/Handling.h"

#include "viewer/core/scene/GScreen.h"
#include "viewer/games/puzzles/patchwork/GPatchwork.h"
#include "viewer/games/puzzles/patchwork/portion/Joining.h"

namespace tessarine::viewer::patchwork {
namespace {

using State = Portion::State;

constexpr float kClickDistance = 15;

/// Whether its middle is in sight.
bool isSeen(Portion* portion) {
    const auto* screen = portion->getRoot().as<GScreen>();
    return !screen || screen->visibleArea.contains(screen->screenToLocal(portion->localToScreen()));
}

void moveGroup(Portion& portion, Pose change) {
    for (Portion* member : portion.group()) {
        member->move(change.position.x, change.position.y);
        member->angle = wrappedAngle(member->angle + change.angle);
        member->state(member == &portion ? State::Dragged : State::Free);
    }
}

/// The angle that the pointer has gone round the origin, clockwise.
float sweptAngle(GVec2f from, GVec2f to) {
    const float sine = from.x * to.y - from.y * to.x;
    const float cosine = from.x * to.x + from.y * to.y;
    return sine == 0 && cosine == 0 ? 0 : std::atan2(sine, cosine) / kRadiansPerDegree;
}

} // namespace

void Handling::press(Portion& portion, GVec2f point) {
    // The release of the former press has gone astray, or a hint takes over.
    if (m_held && m_held.get() != &portion)
        drop();
    portion.finishTurn();
    m_held = &portion;
    m_pressPoint = m_lastPoint = point;
    if (portion.is(State::InTable)) {
        portion.state(State::PressedInTable);
        m_game.raise(portion, GPatchwork::Depth::Top);
    } else if (portion.is(State::Free)) {
        m_game.playSound("sDr");
        if (m_game.settings().jumpsToPointer)
            moveGroup(portion, {point - portion.position() + m_game.settings().takeOffset});
        lift(portion);
    }
}

void Handling::lift(Portion& portion) {
    // Where the player has to find the angle, the press must not give it away.
    const bool keepsAngle = m_game.settings().rotates || m_game.settings().staysInPlace();
    m_savedAngle = keepsAngle ? std::nullopt : std::optional(std::exchange(portion.angle, 0));
    portion.state(State::Dragged);
    m_game.raise(portion, GPatchwork::Depth::Top);
}

void Handling::drag(GVec2f point) {
    Portion* portion = m_held;
    if (!portion)
        return;
    if (portion->is(State::PressedInTable))
        portion->state(State::DraggedInTable);
    if (portion->is(State::DraggedInTable) && m_game.tray().letsGo(point - portion->position()))
        point = takeFromTable(*portion, point);
    if (portion->is(State::Dragged))
        dragFree(*portion, point);
}

void Handling::dragFree(Portion& portion, GVec2f point) {
    const PatchworkSettings& settings = m_game.settings();
    const GVec2f last = std::exchange(m_lastPoint, point);
    Pose change{settings.jumpsToPointer ? point - portion.position() + settings.takeOffset : point - last};
    if (settings.staysInPlace())
        change = {{}, sweptAngle(last - portion.position(), point - portion.position())};
    moveGroup(portion, change);
    if (settings.staysInArea) {
        const GVec2f correction = m_game.area().correctionFor(portion.group());
        moveGroup(portion, {correction});
        // The pointer has to come back to where it holds the portion.
        m_lastPoint = m_lastPoint + correction;
    }
    m_game.startDrag();
}

GVec2f Handling::takeFromTable(Portion& portion, GVec2f point) {
    const GObject& holder = *portion.parent();
    m_game.tray().takeOut(portion);
    m_lastPoint = m_pressPoint = m_game.screenToLocal(holder.localToScreen(m_pressPoint));
    portion.px = portion.w / 2;
    portion.py = portion.h / 2;
    portion.state(State::Free);
    lift(portion);
    return m_game.screenToLocal(holder.localToScreen(point));
}

void Handling::release(GVec2f point) {
    const Handle<Portion> portion = m_held;
    drop();
    if (portion && !m_game.settings().gestureIsDoubleTap &&
        (point - m_pressPoint).lengthSquared() < kClickDistance * kClickDistance)
        gesture(*portion);
}

void Handling::drop() {
    Portion* portion = std::exchange(m_held, nullptr);
    if (portion && portion->is(State::Dragged)) {
        const Portions group = portion->group();
        // Held beside the pointer, it may have left the screen, and no press would reach it there.
        if (m_game.settings().jumpsToPointer && !m_game.tray().claims(*portion) && std::ranges::none_of(group, isSeen))
            moveGroup(*portion, {m_game.area().correctionFor(group)});
        portion->state(State::Free);
        settle(m_game, *portion, m_savedAngle);
    } else if (portion && portion->isInTable()) {
        portion->state(State::InTable);
    }
}

void Handling::gesture(Portion& portion) {
    // The second press of a double tap has picked it up.
    if (portion.is(State::Dragged)) {
        portion.angle = m_savedAngle.value_or(portion.angle);
        portion.state(State::Free);
    }
    const bool isMovable = portion.is(State::Free) || (portion.is(State::Placed) && !portion.fixed && !m_game.isOver());
    const bool hasBack = portion.look[Side::Back].hasImage();
    // Where the gesture can do both, it rotates only what lies face up and askew; else no portion could be righted.
    const bool rotates = m_game.settings().rotates && portion.is(State::Free) &&
                         (!hasBack || (portion.side == Side::Front && portion.angle != 0));
    if (!isMovable || !(rotates || hasBack))
        return;
    m_game.raise(portion, GPatchwork::Depth::Top);
    if (!rotates)
        return portion.turnOver();
    // No step leads past the upright position.
    portion.target.angle = std::min(portion.angle + m_game.settings().rotationStep, float{kFullTurn});
    portion.state(State::Rotating);
}

} // namespace tessarine::viewer::patchwork
