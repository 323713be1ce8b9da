#pragma once

#include "levelcomposer/sceneview/building/BuildingMode.h"
#include "levelcomposer/sceneview/building/GBreakedSpline.h"
#include "levelcomposer/sceneview/building/PositionEditors.h"

#include <functional>

namespace tessarine::level {

/// Builds a path of knots with the mouse, and has the tool bar for it.
class SplineMode : public BuildingMode {
    Q_OBJECT

public:
    using Receiver = std::function<void(const QString& knotsXY)>;

    /// The tool bar starts as a hidden child of `parent`; the window docks it.
    SplineMode(Prompts& prompts, QWidget* parent);

    [[nodiscard]] QToolBar* toolBar() const { return m_toolBar; }

    /// `origin` is where the knots' (0, 0) lies in the scene. `save` gets them back in their own coordinates.
    void startSplineBuilding(const QString& knotsXY, QPoint origin, Receiver save);
    void stopSplineBuildingWithSave();
    void closeUncloseSpline();
    void deleteAllSplineKnots();

    bool press(QPoint point, double reach) override;
    void drag(QPoint point) override;
    void paint(QPainter& painter) const override;
    void abandon() override;

private:
    void buildToolBar();
    void insertKnot(QPoint point);
    void deleteKnot(int knot);
    void removeKnot(int knot);
    void refresh();

    GBreakedSpline m_spline;
    int m_selectedKnot = kNoElement;
    QPoint m_origin;
    Receiver m_save;

    QToolBar* m_toolBar;
    PositionEditors* m_knotEditors = nullptr;
    QAction* m_close = nullptr;
    QAction* m_add = nullptr;
    QAction* m_select = nullptr;
    QAction* m_insert = nullptr;
    QAction* m_delete = nullptr;
};

} // namespace tessarine::level
