#pragma once

#include "levelcomposer/sceneview/SceneViewState.h"

class QAction;
class QMenu;

namespace tessarine::level {

/// The commands that lay guides around the selected object and move objects to guides, with their menus.
class GuideCommands : public QObject {
    Q_OBJECT

public:
    explicit GuideCommands(SceneViewState& state);

    /// Appends the three submenus for the selected object.
    void fillObjectMenu(QMenu& menu);
    /// The menu of one guide of the current screen.
    void fillGuideMenu(QMenu& menu, int guide);
    void deleteAllGuides();
    /// Marks the objects that the active guide would take hold of.
    void paintObjectsNearActiveGuide(QPainter& painter);

    /// A line of an object that a guide can lie on.
    enum class Line { Pivot, Start, Centre, End };

private:
    struct Snap;

    void fillAddMenu(QMenu& menu);
    void fillSnapMenu(QMenu& menu, const QList<Snap>& snaps);
    void addGuides(const QList<std::pair<bool, Line>>& lines);
    void deleteObjectGuides();
    void snap(const Snap& snap);
    /// By a way on the screen.
    void shift(SceneObject& object, bool vertical, int offset);

    [[nodiscard]] QVector<SceneObject*> movableObjects() const;
    /// The way that the object has to go to lie on the guide.
    [[nodiscard]] static int offsetTo(const SceneObject& object, const Guide& guide);
    /// The same, if that is within the snap radius.
    [[nodiscard]] std::optional<int> offsetWithinRadius(const SceneObject& object, const Guide& guide) const;
    void snapNearbyObjects(const Guide& guide);
    [[nodiscard]] bool saveBeforeMoving();

    SceneViewState& m_state;
};

} // namespace tessarine::level
