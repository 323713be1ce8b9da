/*
 * Holds what the building modes share: the question before a deletion, the set-up of their tool
 * bars, and the painting of curves and markers. A mode sets up its bar, fills it through
 * addAction() and shortens it last. While painting, setMarkerPen() comes first, since paintCurve()
 * and paintMarker() draw with the pen and brush they find.
 */
#include "levelcomposer/sceneview/building/BuildingMode.h"

#include "common/environment/Prompts.h"
#include "common/ui/Icons.h"
#include "levelcomposer/sceneview/building/GBreakedSpline.h"
#include "project/model/Messages.h"

#include <QAction>
#include <QActionGroup>
#include <QPainter>
#include <QToolBar>

namespace tessarine::level {

namespace {

constexpr QSize kIconSize(16, 16);
constexpr int kSamplesPerStretch = 32;
constexpr double kMarkerRadius = 3;
constexpr double kSelectionRadius = 5;
constexpr QPointF kNameOffset(0, -5);

} // namespace

bool BuildingMode::confirmDeletion(const QString& what) {
    // Only Ok counts as consent; Cancel is also the preset answer.
    return m_prompts.ask({Severity::Question, message(Message::Deletion), what + '\n' + tr("Do you want to continue?"),
                          Answer::Ok | Answer::Cancel, Answer::Cancel}) == Answer::Ok;
}

QAction* BuildingMode::addAction(QToolBar& toolBar, const ActionText& text, QActionGroup* tools) {
    auto* action = new QAction(icon(text.icon), text.text, this);
    action->setObjectName(text.name);
    action->setToolTip(text.toolTip);
    // Without a group the action is a plain button; a caller that wants a lone switch makes it
    // checkable afterwards.
    action->setCheckable(tools != nullptr);
    action->setActionGroup(tools);
    toolBar.addAction(action);
    return action;
}

void BuildingMode::setUpToolBar(QToolBar& toolBar, const char* name) {
    toolBar.setObjectName(name);
    toolBar.setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    toolBar.setIconSize(kIconSize);
    // The bar is the only way out of its mode, so the window's context menu must not hide it.
    toolBar.toggleViewAction()->setVisible(false);
    toolBar.hide();
}

void BuildingMode::shortenToolBar(QToolBar& toolBar) {
    constexpr int kWidthOfSmallWindow = 1012;
    // The width depends on the actions added so far, so this has to run after the last of them.
    if (toolBar.sizeHint().width() > kWidthOfSmallWindow)
        toolBar.setToolButtonStyle(Qt::ToolButtonIconOnly);
}

void BuildingMode::setMarkerPen(QPainter& painter, Qt::GlobalColor color) {
    QPen pen(color, 2, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin);
    // A cosmetic pen stays 2 pixels wide however far the view is zoomed.
    pen.setCosmetic(true);
    painter.setPen(pen);
    painter.setBrush(Qt::NoBrush);
}

void BuildingMode::paintCurve(QPainter& painter, const GBreakedSpline& spline) {
    if (spline.count() < 2)
        return;
    QPolygonF curve;
    // Three knots make two stretches, so step runs from 0 to 64 and t from 0 to 2; the last point
    // is the last knot itself.
    for (int step = 0; step <= (spline.count() - 1) * kSamplesPerStretch; ++step)
        curve << spline.sample(static_cast<double>(step) / kSamplesPerStretch);
    painter.drawPolyline(curve);
}

void BuildingMode::paintMarker(QPainter& painter, QPointF position, bool selected, const QString& name) {
    // The position is mapped to pixels before the transform is reset, so that the place follows
    // the zoom but the radii and the name do not.
    const QPointF pixel = painter.worldTransform().map(position);
    painter.save();
    painter.resetTransform();
    painter.drawEllipse(pixel, kMarkerRadius, kMarkerRadius);
    const QPointF corner(kSelectionRadius, kSelectionRadius);
    if (selected)
        painter.drawRect(QRectF(pixel - corner, pixel + corner));
    painter.drawText(pixel + kNameOffset, name);
    painter.restore();
}

} // namespace tessarine::level
