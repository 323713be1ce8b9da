#include "levelcomposer/sceneview/building/BuildingMode.h"

#include "common/ui/Icons.h"
#include "levelcomposer/sceneview/building/GBreakedSpline.h"

#include <QAction>
#include <QActionGroup>
#include <QLabel>
#include <QPainter>
#include <QSpinBox>
#include <QToolBar>

namespace tessarine::level {

namespace {

constexpr int kCoordinateLimit = 4096;
constexpr int kSamplesPerStretch = 32;
constexpr double kMarkerRadius = 3;
constexpr double kSelectionRadius = 5;

} // namespace

PositionEditors::PositionEditors(QToolBar& toolBar, const QString& name, const QString& xToolTip,
                                 const QString& yToolTip)
    : QObject(&toolBar), m_x(new QSpinBox), m_y(new QSpinBox) {
    BuildingMode::addEditor(toolBar, m_x, name + "XSpinBox", xToolTip);
    BuildingMode::addEditor(toolBar, m_y, name + "YSpinBox", yToolTip);
    for (QSpinBox* box : {m_x, m_y}) {
        box->setRange(-kCoordinateLimit, kCoordinateLimit);
        connect(box, qOverload<int>(&QSpinBox::valueChanged), this, [this] {
            emit edited({m_x->value(), m_y->value()});
        });
    }
    reset();
}

void PositionEditors::show(QPointF position) {
    const QSignalBlocker quiet(this);
    for (const auto& [box, coordinate] : {std::pair(m_x, position.x()), std::pair(m_y, position.y())}) {
        // Setting the value that is being typed would reformat the text under the user's fingers.
        if (const int value = static_cast<int>(coordinate); box->value() != value || box->text().isEmpty())
            box->setValue(value);
    }
    setEnabled(true);
}

void PositionEditors::clear() {
    m_x->clear();
    m_y->clear();
}

void PositionEditors::setEnabled(bool enabled) {
    m_x->setEnabled(enabled);
    m_y->setEnabled(enabled);
}

void PositionEditors::reset() {
    setEnabled(false);
    clear();
}

QAction* BuildingMode::addAction(QToolBar& toolBar, const ActionText& text, QActionGroup* tools) {
    auto* action = new QAction(icon(text.icon), text.text, this);
    action->setObjectName(text.name);
    action->setToolTip(text.toolTip);
    action->setCheckable(tools != nullptr);
    action->setActionGroup(tools);
    toolBar.addAction(action);
    return action;
}

void BuildingMode::addEditor(QToolBar& toolBar, QWidget* editor, const QString& name, const QString& toolTip) {
    editor->setObjectName(name);
    editor->setToolTip(toolTip);
    toolBar.addWidget(new QLabel(" "));
    toolBar.addWidget(editor);
}

void BuildingMode::setUpToolBar(QToolBar& toolBar, const char* name) {
    toolBar.setObjectName(name);
    toolBar.setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    toolBar.setIconSize({16, 16});
    // The bar is the only way out of its mode, so the window's context menu must not hide it.
    toolBar.toggleViewAction()->setVisible(false);
    toolBar.hide();
}

void BuildingMode::setMarkerPen(QPainter& painter, Qt::GlobalColor color) {
    painter.setPen(QPen(color, 2, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.setBrush(Qt::NoBrush);
}

void BuildingMode::paintCurve(QPainter& painter, const GBreakedSpline& spline) {
    if (spline.count() < 2)
        return;
    QPolygonF curve;
    for (int step = 0; step <= (spline.count() - 1) * kSamplesPerStretch; ++step)
        curve << spline.sample(static_cast<double>(step) / kSamplesPerStretch);
    painter.drawPolyline(curve);
}

void BuildingMode::paintMarker(QPainter& painter, QPointF position, bool selected) {
    painter.drawEllipse(position, kMarkerRadius, kMarkerRadius);
    const QPointF corner(kSelectionRadius, kSelectionRadius);
    if (selected)
        painter.drawRect(QRectF(position - corner, position + corner));
}

} // namespace tessarine::level
