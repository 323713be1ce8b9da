#pragma once

#include "levelcomposer/sceneview/SceneViewState.h"

namespace tessarine::level {

/// Turns the mouse and the keys of the scene view into picking, dragging and building. Positions are canvas pixels.
class SceneViewInput {
public:
    explicit SceneViewInput(SceneViewState& state) : m_state(state) {}

    void mousePress(QPoint position);
    void mouseMove(QPoint position, Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers);
    void mouseRelease();
    /// Picks for a context menu. True when there is an object to show one for.
    bool contextPress(QPoint position);
    void arrowPress(QPoint step, Qt::KeyboardModifiers modifiers);

    /// Starts to drag a new guide, which appears once the pointer is inside the view.
    void pullGuide(bool vertical, GuideType type);
    /// The visible guide under the pointer, or GuidesContainer::kNoGuide.
    [[nodiscard]] int guideAt(QPoint position) const;

    /// Whether the mouse is moving or transforming the selection, so that nothing else changes.
    [[nodiscard]] bool isChangingSelection() const { return m_drag == Drag::Object || m_drag == Drag::Handle; }
    /// Whether the last press has become a drag.
    [[nodiscard]] bool hasMoved() const { return m_hasMoved; }
    /// The pointer's coordinates for the status bar.
    [[nodiscard]] QString describe(QPoint position) const;

private:
    enum class Drag { None, Object, Handle, Guide, NewGuide, Building };

    void pick(SceneObject* object);
    void pressOnObjects(QPoint position);
    void dragObject(QPoint position);
    void dragGuide(QPoint position);
    [[nodiscard]] bool isMovable(const SceneObject* object) const;
    [[nodiscard]] bool isInView(QPoint position) const;
    [[nodiscard]] QPoint inBuildingFrame(QPoint position) const;
    /// How far from a knot or node a click may be to hit it.
    [[nodiscard]] double buildingReach() const;
    void updateCursor(QPoint position);

    SceneViewState& m_state;
    Drag m_drag = Drag::None;
    QPoint m_lastPosition;
    QPoint m_pressPosition;
    bool m_hasMoved = false;
    /// Where the pointer was on the screen, and the object in its parent, when the drag began.
    QPointF m_pressPoint;
    QPointF m_startPosition;
    Guide m_newGuide;
};

} // namespace tessarine::level
