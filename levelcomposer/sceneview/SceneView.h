#pragma once

#include "levelcomposer/sceneview/ResourceDropTarget.h"
#include "levelcomposer/sceneview/SceneViewActions.h"
#include "levelcomposer/sceneview/SceneViewInput.h"
#include "levelcomposer/sceneview/building/BuildingModes.h"
#include "levelcomposer/sceneview/guides/GuideCommands.h"
#include "levelcomposer/sceneview/painting/TurboRender.h"

#include <QTimer>
#include <QWidget>

class QPushButton;

namespace tessarine::level {

class RulersWidget;
class ScrollRenderArea;

/// The document's current screen between its two rulers. It follows the document and the model's signals by itself.
class SceneView : public QWidget {
    Q_OBJECT

public:
    SceneView(const PanelContext& context, ObjectEditorDialogs& editors, QWidget* parent = nullptr);
    ~SceneView() override;

    /// Lets the spline and graph modes dock their tool bars in the window. Both arguments outlive the view's use.
    void attachToWindow(QMainWindow& window, QSettings& settings) { m_building.attachToWindow(window, settings); }
    [[nodiscard]] SceneViewActions& commands() { return m_actions; }

    /// The scene or object that has the green frame and takes the handles; null for none.
    void setSelectedObject(SceneObject* object) { m_state.select(object); }
    /// Draws everything anew and brings the commands up to date. Needed after a change that the model does not signal:
    /// of the tree's structure, a lock or visibility flag, the editor's options or the host's answers.
    void refresh();
    /// Ends the drag of a handle as if the mouse button had been released.
    void commitPendingEdit() { m_state.modifier.releaseHandle(); }
    /// Whether a spline or a graph is being built, during which the rest of the window should be disabled.
    [[nodiscard]] bool isBuilding() const { return m_state.building != nullptr; }
    /// Whether nothing is being built, or the user would have it discarded.
    [[nodiscard]] bool mayDiscardBuilding() { return m_building.mayDiscard(); }
    /// Asked before another screen is shown: what the user goes on building for; null when that is over.
    [[nodiscard]] const SceneObject* keptByBuilding();
    void resetZoom100();

    /// Adds what a right click at that pixel of the canvas offers, and picks what is there.
    void fillContextMenu(QMenu& menu, QPoint position);
    [[nodiscard]] SceneViewState& state() { return m_state; }

signals:
    void buildingChanged(bool building);
    /// The pointer's coordinates, for the status bar.
    void statusMessage(const QString& text);

protected:
    void changeEvent(QEvent* event) override;

private:
    void buildLayout();
    void connectCanvas();
    void connectRuler(RulersWidget& ruler);
    void connectDocument();

    void paintScreen(QPainter& painter);
    void screenChanged();
    void refreshOverlay();
    void updateRulers();
    void updateSceneSize();
    void showMousePos(QPoint globalPosition);
    void showRulerMenu(const RulersWidget& ruler, QPoint position);
    void execMenu(QMenu& menu, QPoint globalPosition);

    ScrollRenderArea* m_area;
    RulersWidget* m_topRuler;
    RulersWidget* m_leftRuler;
    QPushButton* m_rulerType;
    ObjectEditorDialogs& m_editors;
    SceneViewState m_state;
    SceneViewInput m_input;
    SceneViewActions m_actions;
    GuideCommands m_guideCommands;
    BuildingModes m_building;
    ResourceDropTarget m_dropTarget;
    TurboRender m_renderer;
    bool m_doubleClicked = false;
    QTimer m_sizeTimer;
    QPointer<Screen> m_shownScreen;
    QSizeF m_shownSize;
    /// No screen of this project has been shown yet.
    bool m_isNewProject = true;
};

} // namespace tessarine::level
