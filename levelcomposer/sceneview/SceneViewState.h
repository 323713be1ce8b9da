#pragma once

#include "levelcomposer/properties/PanelContext.h"
#include "levelcomposer/sceneview/OModifyMain.h"
#include "levelcomposer/sceneview/guides/GuidesContainer.h"

#include <map>

namespace tessarine::level {

class BuildingMode;
class RenderWidget;

/// What the parts of the scene view share: the selection, the handles, the guides and the mode.
class SceneViewState : public QObject {
    Q_OBJECT

public:
    SceneViewState(const PanelContext& panelContext, RenderWidget& renderWidget);

    [[nodiscard]] Screen* screen() const { return context.document.currentScreen(); }
    [[nodiscard]] QTransform viewMatrix() const;
    /// From the points of the building mode to the screen.
    [[nodiscard]] QTransform buildingMatrix() const;
    /// From a pixel of the canvas to the screen's coordinates.
    [[nodiscard]] QPointF toScreen(QPoint position) const;

    /// The selected scene or object; null also while it is not on the current screen, as a deleted one is not.
    [[nodiscard]] SceneObject* selected() const;
    /// Moves the green frame, and takes the handles away from the former selection.
    void select(SceneObject* object);
    [[nodiscard]] bool isOnScreen(const SceneObject& object) const;
    [[nodiscard]] bool mayChange(const SceneObject* object) const;

    /// The guides of the current screen, which last as long as the screen is in memory. Null without a screen.
    [[nodiscard]] GuidesContainer* guides();
    [[nodiscard]] GuideStyle guideStyle() const;

    PanelContext context;
    RenderWidget& canvas;
    OModifyMain modifier;
    bool movementsEnabled = true;
    /// The spline or graph mode that is on, the scene or object that its points move with, and where that lies in them.
    BuildingMode* building = nullptr;
    QPointer<SceneObject> buildingFrame;
    QPoint buildingOrigin;

signals:
    /// Something that is drawn over the scenes has changed.
    void overlayChanged();
    void selectionChanged();

private:
    QPointer<SceneObject> m_selected;
    std::map<const QObject*, GuidesContainer> m_guides;
};

} // namespace tessarine::level
