/*
 * Shows the editor's scene, zooms it and offers input to the editor. Delete goes to the editor's
 * own handler, and a mouse press reaches the base view only when the editor turns it down. Ctrl
 * with a key or the wheel ends in zoomTo, which changes the step and the transform together and
 * announces the new step.
 */
#include "assetcomposer/views/editor/TImageShapeViewer.h"

#include "assetcomposer/views/editor/TImageEditor.h"

#include <QKeyEvent>

#include <cmath>

namespace tessarine::assets {

namespace {

// The steps are exponents of two, so the zoom runs from 1/8 to 32 times.
constexpr int kSmallestStep = -3;
constexpr int kLargestStep = 5;
constexpr QRectF kLeastArea(-1024, -1024, 2048, 2048);
constexpr double kMargin = 64;
constexpr QSize kLeastSize(200, 200);

} // namespace

TImageShapeViewer::TImageShapeViewer(QWidget* parent) : QGraphicsView(parent) {
    setObjectName("viewerWidget");
    setMinimumSize(kLeastSize);
    setScene(new QGraphicsScene(kLeastArea, this));
    setSceneRect(kLeastArea);
    setTransformationAnchor(AnchorViewCenter);
    setResizeAnchor(AnchorViewCenter);
    connect(scene(), &QGraphicsScene::sceneRectChanged, this, &TImageShapeViewer::keepInReach);
}

void TImageShapeViewer::keyPressEvent(QKeyEvent* event) {
    const bool control = event->modifiers().testFlag(Qt::ControlModifier);
    if (event->matches(QKeySequence::Delete) && m_editor)
        m_editor->deleteKeyPressed();
    else if (control && event->key() == Qt::Key_Plus)
        zoomTo(m_scaleStep + 1);
    else if (control && event->key() == Qt::Key_Minus)
        zoomTo(m_scaleStep - 1);
    else if (control && event->key() == Qt::Key_0)
        zoomTo(0);
    else if (!event->matches(QKeySequence::Close))
        QGraphicsView::keyPressEvent(event);
}

void TImageShapeViewer::mousePressEvent(QMouseEvent* event) {
    if (m_editor && !m_editor->mousePressEvent(mapToScene(event->pos())))
        QGraphicsView::mousePressEvent(event);
}

void TImageShapeViewer::wheelEvent(QWheelEvent* event) {
    // At a limit zoomTo returns false and the event stays unaccepted, as it does without Ctrl.
    event->setAccepted(event->modifiers().testFlag(Qt::ControlModifier) &&
                       zoomTo(m_scaleStep + (event->angleDelta().y() > 0 ? 1 : -1)));
}

bool TImageShapeViewer::zoomTo(int step) {
    if (step < kSmallestStep || step > kLargestStep)
        return false;
    m_scaleStep = step;
    // Sets the scale afresh instead of multiplying the present one, so step and transform cannot
    // drift apart.
    setTransform(QTransform::fromScale(std::exp2(step), std::exp2(step)));
    emit scaleChanged(step);
    return true;
}

void TImageShapeViewer::keepInReach(const QRectF& picture) {
    // A picture 3000 wide at x = 0 makes -1024 to 3064 reachable.
    setSceneRect(kLeastArea | picture.adjusted(-kMargin, -kMargin, kMargin, kMargin));
}

} // namespace tessarine::assets
