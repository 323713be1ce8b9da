/*
 * Interprets the mouse and keys of the canvas as one drag at a time. A press decides what is
 * dragged and stores where it began, moves are dispatched by that kind of drag, and a release ends
 * it. Objects are placed from the stored start rather than from the previous move, so rounding
 * does not add up. Changes to objects go through the shared modifier, while guides and building
 * points go to their own containers.
 */
#include "levelcomposer/sceneview/SceneViewInput.h"

#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/building/BuildingMode.h"
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"
#include "project/model/Messages.h"

#include <cmath>

namespace tessarine::level {

namespace {

constexpr int kShiftStep = 10;
/// A hand that only clicks may slip by less.
constexpr int kLeastDragPixels = 3;
constexpr double kGuideReachPixels = 3;
/// In units, and at least as many pixels.
constexpr double kKnotReach = 3;

} // namespace

// Ends a drag whose release never arrived. This must precede the new positions, because
// mouseRelease() judges by the old m_lastPosition whether a guide is thrown away.
void SceneViewInput::mousePress(QPoint position) {
    mouseRelease();
    const Screen* screen = m_state.screen();
    if (!screen)
        return;
    m_lastPosition = position;
    m_pressPosition = position;
    m_hasMoved = false;

    if (m_state.modifier.mode() != TransformMode::None) {
        if (m_state.mayChange(m_state.selected()) && m_state.modifier.hitHandle(position, m_state.viewMatrix())) {
            m_drag = Drag::Handle;
            return;
        }
        // While handles are showing, a press beside the selected object does nothing, so a missed
        // handle does not change the selection.
        if (findObjectAt(*screen, m_state.toScreen(position)) != m_state.selected())
            return;
    }

    // Guides come before building and objects, so one that lies over an object can still be
    // grasped.
    if (const int guide = guideAt(position); guide != GuidesContainer::kNoGuide) {
        m_state.guides()->setActiveGuide(guide);
        m_drag = Drag::Guide;
        emit m_state.overlayChanged();
    } else if (!m_state.building) {
        pressOnObjects(position);
    } else if (m_state.building->press(inBuildingFrame(position), buildingReach())) {
        m_drag = Drag::Building;
    }
}

void SceneViewInput::pressOnObjects(QPoint position) {
    const Screen& screen = *m_state.screen();
    m_pressPoint = m_state.toScreen(position);
    Scene* current = m_state.context.document.currentScene();
    // When scenes are to be moved, the current scene is taken wherever the press lands, unless it
    // is hidden in the game; only then does the scene under the pointer count.
    if (!m_state.context.options.moveScene)
        pick(findObjectAt(screen, m_pressPoint));
    else
        pick(current && !current->isHiddenInGame() ? current : findSceneAt(screen, m_pressPoint));

    if (const SceneObject* object = m_state.selected(); isMovable(object)) {
        m_startPosition = {object->getX(), object->getY()};
        m_drag = Drag::Object;
    }
}

// Null removes the frame, but the host is not told of it.
void SceneViewInput::pick(SceneObject* object) {
    m_state.select(object);
    if (object)
        m_state.context.host.selectObject(*object);
    // Selecting the row may have given the tree the keyboard.
    m_state.canvas.setFocus();
}

bool SceneViewInput::isMovable(const SceneObject* object) const {
    return m_state.mayChange(object) && (object->kind() != ItemKind::Scene || m_state.context.options.moveScene);
}

void SceneViewInput::mouseMove(QPoint position, Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers) {
    m_lastPosition = position;
    if (buttons == Qt::NoButton)
        updateCursor(position);
    // The left button must be the only one down; pressing a second button pauses the drag.
    if (buttons != Qt::LeftButton || !m_state.screen())
        return;

    // Stays true until the next press, even if the pointer returns. The distance is the sum of
    // both axes: 2 across and 1 down make 3 and count, 1 and 1 do not.
    m_hasMoved = m_hasMoved || (position - m_pressPosition).manhattanLength() >= kLeastDragPixels;
    // Guides are tested before movementsEnabled, so they can still be dragged when object
    // movements are off.
    if (m_drag == Drag::Guide || m_drag == Drag::NewGuide)
        dragGuide(position);
    else if (!m_state.movementsEnabled)
        return;
    else if (m_drag == Drag::Object)
        dragObject(position);
    else if (m_drag == Drag::Handle)
        m_state.modifier.dragHandle(position, m_state.viewMatrix(), modifiers.testFlag(Qt::ShiftModifier));
    else if (m_drag == Drag::Building && m_state.building)
        m_state.building->drag(inBuildingFrame(position));
}

void SceneViewInput::dragObject(QPoint position) {
    SceneObject* object = m_state.selected();
    if (!m_hasMoved || !isMovable(object))
        return;
    // The whole way since the press is converted to the parent's coordinates and rounded. From a
    // start of (10, 20), a way of (3.4, -1.6) gives (13, 18).
    const QPointF way = wayInParent(*object, m_state.toScreen(position) - m_pressPoint);
    m_state.modifier.moveTo(*object, m_startPosition + QPointF(std::round(way.x()), std::round(way.y())));
}

// Nothing is added to the container yet. If the button is released before the pointer enters the
// view, the drag just ends and no guide remains.
void SceneViewInput::pullGuide(bool vertical, GuideType type) {
    mouseRelease();
    m_newGuide = {vertical, 0, type, true};
    m_drag = Drag::NewGuide;
}

void SceneViewInput::dragGuide(QPoint position) {
    GuidesContainer& guides = *m_state.guides();
    // On first entering the view the guide is added at 0 and becomes the active one. From then on
    // it is an ordinary guide drag, and the move below brings it to the pointer at once.
    if (m_drag == Drag::NewGuide && isInView(position)) {
        guides.setActiveGuide(guides.addGuide(m_newGuide.vertical, 0, m_newGuide.type));
        m_drag = Drag::Guide;
    }
    guides.moveGuide(guides.activeGuide(), m_state.toScreen(position).toPoint());
    emit m_state.overlayChanged();
}

// Also called when no drag is on, by mousePress() and pullGuide(). The drag is cleared first, so
// the handlers of the signal below already find none.
void SceneViewInput::mouseRelease() {
    const Drag drag = std::exchange(m_drag, Drag::None);
    if (GuidesContainer* guides = m_state.guides(); guides && drag == Drag::Guide) {
        // A guide that is dragged back out of the view is thrown away.
        if (!isInView(m_lastPosition))
            guides->removeGuide(guides->activeGuide());
        guides->setActiveGuide(GuidesContainer::kNoGuide);
    }
    m_state.modifier.releaseHandle();
    if (drag != Drag::None)
        emit m_state.overlayChanged();
}

bool SceneViewInput::contextPress(QPoint position) {
    if (m_state.building || !m_state.screen())
        return false;
    // With handles showing, the menu is for the object that has them, so nothing new is picked.
    if (m_state.modifier.mode() != TransformMode::None)
        return true;
    pick(m_state.context.options.moveScene ? nullptr : findObjectAt(*m_state.screen(), m_state.toScreen(position)));
    return m_state.selected() && m_state.selected()->kind() == ItemKind::Object;
}

void SceneViewInput::arrowPress(QPoint step, Qt::KeyboardModifiers modifiers) {
    if (m_state.building) {
        m_state.building->nudge(step);
    } else if (SceneObject* object = m_state.selected(); isMovable(object)) {
        const QPoint way = modifiers.testFlag(Qt::ShiftModifier) ? step * kShiftStep : step;
        m_state.modifier.moveTo(*object, QPointF(object->getX(), object->getY()) + way);
    }
}

int SceneViewInput::guideAt(QPoint position) const {
    const GuidesContainer* guides = m_state.guides();
    if (!guides || !m_state.context.options.drawGuides)
        return GuidesContainer::kNoGuide;
    // The reach grows with the line's width and is divided by the zoom to stay constant in pixels.
    // A width of 2 gives 4 pixels, which at zoom 0.5 are 8 units.
    const double reach = kGuideReachPixels + m_state.context.options.guidesWidth / 2.0;
    return guides->guideAt(m_state.toScreen(position), reach / m_state.canvas.zoom());
}

bool SceneViewInput::isInView(QPoint position) const {
    return m_state.canvas.parentWidget()->rect().contains(m_state.canvas.mapToParent(position));
}

QPoint SceneViewInput::inBuildingFrame(QPoint position) const {
    return m_state.buildingMatrix().inverted().map(m_state.toScreen(position)).toPoint();
}

double SceneViewInput::buildingReach() const {
    // The root of the determinant is the mean scale of both axes; abs() allows for mirrored
    // frames. At scale 0.5 the reach is 6 units, or 3 pixels; at scale 2 it stays at 3 units, or 6
    // pixels. A frame scaled to nothing gets 3 units instead of a division by zero.
    const double pixelsPerUnit = std::sqrt(std::abs((m_state.buildingMatrix() * m_state.viewMatrix()).determinant()));
    return pixelsPerUnit > 0 ? std::max(kKnotReach, kKnotReach / pixelsPerUnit) : kKnotReach;
}

void SceneViewInput::updateCursor(QPoint position) {
    Qt::CursorShape shape = m_state.building ? Qt::CrossCursor : Qt::ArrowCursor;
    // Handles win over guides, in the same order as mousePress() tries them.
    if (m_state.modifier.handleAt(position, m_state.viewMatrix()) >= 0)
        shape = Qt::SizeAllCursor;
    else if (const int guide = guideAt(position); guide != GuidesContainer::kNoGuide)
        shape = m_state.guides()->at(guide).vertical ? Qt::SplitHCursor : Qt::SplitVCursor;
    m_state.canvas.setCursor(shape);
}

QString SceneViewInput::describe(QPoint position) const {
    const auto coordinates = [](QPointF point) { return QString("x=%1, y=%2").arg(point.x()).arg(point.y()); };
    const QPointF point = m_state.toScreen(position);
    QString text = message(Message::GlobalCoordinates) + coordinates(point.toPoint());
    if (const Scene* scene = m_state.context.document.currentScene()) {
        text += "    " + message(Message::SceneCoordinates) +
                coordinates(point - QPointF(scene->getGlobalX(), scene->getGlobalY()));
    }
    return text;
}

} // namespace tessarine::level
