/*
 * Turns the canvas item as a preview while the angle changes, and leaves the rotation of the
 * document itself to the apply button.
 */
#include "assetcomposer/views/editor/modes/RotateMode.h"

#include "assetcomposer/views/editor/modes/AngleField.h"
#include "common/ui/Controls.h"

namespace tessarine::assets {

RotateMode::RotateMode(EditorCanvas& canvas)
    : EditorMode(canvas, "groupBox_rotate", tr("Rotate")),
      m_angle(new AngleField("spinbox_transform_ang", 1, canvas, [] { return QPointF(); })) {
    QWidget* apply = applyButton("button_rotate_apply", [this] { document().applyRotate(m_angle->value()); });
    setLayout(form({{tr("ANGLE"), m_angle}, {{}, apply}}));
    connect(m_angle, &AngleField::angleChanged, this, &RotateMode::preview);
}

void RotateMode::start() {
    m_angle->startTracking();
}

void RotateMode::end() {
    m_angle->stopTracking();
    canvas().imageItem().resetTransform();
}

bool RotateMode::hasUnappliedChanges() const {
    return m_angle->value() != 0;
}

void RotateMode::preview(double degrees) {
    QGraphicsItem& item = canvas().imageItem();
    // The item sits with its centre on the origin, so its negated position is the centre in its
    // own coordinates: at (-50, -20), a picture of 100 by 40 turns about (50, 20).
    const QPointF centre = -item.pos();
    item.setTransform(
        QTransform::fromTranslate(centre.x(), centre.y()).rotate(degrees).translate(-centre.x(), -centre.y()));
}

} // namespace tessarine::assets
