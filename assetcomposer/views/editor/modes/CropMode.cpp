/*
 * Lets a frame be dragged, typed or turned, and crops the document to it on apply. The frame holds
 * the state and the fields mirror it: changes on the canvas reach the fields through
 * updateCropFields(), and typed values go to the frame through moveFrameToFields() and
 * resizeFrameToFields(). X and Y are the scene position of the frame's first corner, so turning
 * changes them, while W and H are measured along the frame's own sides.
 */
#include "assetcomposer/views/editor/modes/CropMode.h"

#include "assetcomposer/views/editor/items/ResizableRect.h"
#include "assetcomposer/views/editor/modes/AngleField.h"
#include "common/ui/Controls.h"

namespace tessarine::assets {

// The angle field is built before the frame, but its lambda reads m_frame only during a drag, when
// the frame exists. The centre it returns is the frame's origin, about which setRotation() turns
// it too.
CropMode::CropMode(EditorCanvas& canvas)
    : EditorMode(canvas, "groupBox_crop", tr("Crop")),
      m_angle(new AngleField("spinbox_crop_ang", 2, canvas, [this] { return m_frame->pos(); })), m_frame(addFrame()),
      m_x(spinBox("spinbox_crop_x", -kFieldLimit, kFieldLimit, " px")),
      m_y(spinBox("spinbox_crop_y", -kFieldLimit, kFieldLimit, " px")),
      m_width(spinBox("spinbox_crop_w", 0, kFieldLimit, " px")),
      m_height(spinBox("spinbox_crop_h", 0, kFieldLimit, " px")),
      m_cropAlpha(checked<QCheckBox>("checkBox_crop_alpha", tr("Crop alpha"))),
      m_keepPivot(checked<QCheckBox>("checkBox_crop_lockpivot", tr("Save pivot position"))) {
    setLayout(form({{tr("X"), m_x},
                    {tr("Y"), m_y},
                    {tr("W"), m_width},
                    {tr("H"), m_height},
                    {tr("Ang"), m_angle},
                    {{}, m_cropAlpha},
                    {{}, m_keepPivot},
                    {{}, applyButton("button_crop_apply", [this] { applyCrop(); })}}));

    connect(m_angle, &AngleField::angleChanged, this, [this](double degrees) {
        m_frame->setRotation(degrees);
        updateCropFields();
    });
    connect(m_frame, &ResizableRect::anchorMoved, this, &CropMode::updateCropFields);
    connect(m_frame, &ResizableRect::moved, this, &CropMode::updateCropFields);
    for (QSpinBox* field : {m_x, m_y})
        connect(field, kSpinBoxChanged, this, &CropMode::moveFrameToFields);
    for (QSpinBox* field : {m_width, m_height})
        connect(field, kSpinBoxChanged, this, &CropMode::resizeFrameToFields);
}

// The angle and the position are reset before the outline is stored, because mapToScene() includes
// both. A rotation left from the last crop would otherwise become part of m_wholePicture.
void CropMode::start() {
    m_angle->startTracking();
    m_keepPivot->setChecked(true);
    m_frame->setPos(0, 0);
    m_frame->setCorners(EditorCanvas::centred(document().image().size()));
    m_frame->show();
    m_wholePicture = m_frame->mapToScene(m_frame->rect());
    updateCropFields();
}

// Comparing outlines in the scene catches a move, a resize and a turn alike, and a frame put back
// where it started counts as unchanged.
bool CropMode::hasUnappliedFrame() const {
    return m_frame->mapToScene(m_frame->rect()) != m_wholePicture;
}

void CropMode::end() {
    m_angle->stopTracking();
    m_frame->hide();
}

// The casts cut towards zero, so a corner at (-50.7, 20.9) shows as -50 and 20 while the frame
// itself keeps its fractions. The size comes from rect(), which stays positive even when the frame
// is dragged inside out.
void CropMode::updateCropFields() {
    const QPointF corner = m_frame->mapToScene(m_frame->corners().topLeft());
    setQuietly(*m_x, static_cast<int>(corner.x()));
    setQuietly(*m_y, static_cast<int>(corner.y()));
    setQuietly(*m_width, static_cast<int>(m_frame->rect().width()));
    setQuietly(*m_height, static_cast<int>(m_frame->rect().height()));
}

// Only the difference is applied, so size and angle stay. With the corner at (-50, -40), typing 10
// for X moves the frame by (60, 0).
void CropMode::moveFrameToFields() {
    const QPointF shift = QPointF(m_x->value(), m_y->value()) - m_frame->mapToScene(m_frame->corners().topLeft());
    m_frame->moveBy(shift.x(), shift.y());
}

// Starting from rect() turns an inside-out frame the right way round: corners from x = 100 to x =
// 70 with a typed width of 40 become 70 to 110. The first corner may thus be another one than
// before, so X and Y are refreshed as well.
void CropMode::resizeFrameToFields() {
    m_frame->setCorners(QRectF(m_frame->rect().topLeft(), QSizeF(m_width->value(), m_height->value())));
    updateCropFields();
}

void CropMode::applyCrop() {
    using Rule = ImageDocument::PivotRule;
    // mapToItem() gives a polygon in the picture's coordinates, so a turned frame arrives as a
    // turned quadrilateral and not as the upright box around it.
    document().applyCrop(m_frame->mapToItem(&canvas().imageItem(), m_frame->rect()), m_cropAlpha->isChecked(),
                         m_keepPivot->isChecked() ? Rule::KeepOnPicture : Rule::LastAnchor);
}

} // namespace tessarine::assets
