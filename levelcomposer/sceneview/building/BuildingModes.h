#pragma once

#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "levelcomposer/sceneview/SceneViewState.h"

class QMainWindow;
class QSettings;

namespace tessarine::level {

class GraphMode;
class SplineMode;

/// Starts spline and graph building when an editor asks for it, and hands the result back to where it came from.
class BuildingModes : public QObject {
    Q_OBJECT

public:
    BuildingModes(SceneViewState& state, ObjectEditorDialogs& editors, QWidget* toolBarParent);

    /// Docks the tool bars of both modes in the window. `settings` keeps the place of the graph's.
    void attachToWindow(QMainWindow& window, QSettings& settings);
    /// Whether nothing is being built, or the user would have it discarded.
    [[nodiscard]] bool mayDiscard() const;
    /// Ends the mode, and drops its work, when its scene is no longer shown.
    void abandonIfSceneIsGone();

signals:
    void buildingChanged(bool building);

private:
    void startSplineBuilding(SceneObject* frame, const QString& knotsXY,
                             const ObjectEditorDialogs::SplineReceiver& save);
    void startGraphBuilding(SceneObject* isomap);
    /// False, with a word to the user, when the object is not on the current screen.
    [[nodiscard]] bool enter(BuildingMode& mode, SceneObject& frame);
    void leave();

    SceneViewState& m_state;
    ObjectEditorDialogs& m_editors;
    SplineMode* m_spline;
    GraphMode* m_graph;
    QMainWindow* m_window = nullptr;
    QSettings* m_settings = nullptr;
};

} // namespace tessarine::level
