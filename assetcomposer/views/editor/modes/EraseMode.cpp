/*
 * Erases on a working copy in m_eraser and hands it to the document only on apply. Drags on the
 * tracking sheet become strokes in picture coordinates, and after each step the working copy is
 * put on the canvas. start() makes a new eraser from the document's image, and end() drops it and
 * has the canvas refresh its picture. The sliders write the brush values into m_brush, which is
 * passed on when a stroke begins.
 */
#include "assetcomposer/views/editor/modes/EraseMode.h"

#include "assetcomposer/views/editor/items/MouseTrackItem.h"
#include "common/ui/Controls.h"

#include <QPainter>
#include <QRadialGradient>

namespace tessarine::assets {

namespace {

constexpr int kPreviewSize = 195;
/// The field takes more than the slider, which then bounds it.
constexpr int kLargestTypedSize = 1024;
constexpr int kSmallestSize = 2;
constexpr int kLargestSize = 800;
constexpr int kLeastOpacity = 5;

/// The strength of the brush as brightness on black.
QPixmap brushPreview(const Brush& brush) {
    QPixmap preview(kPreviewSize, kPreviewSize);
    preview.fill(Qt::black);
    const QPointF centre = QRectF(preview.rect()).center();
    // Integer division rounds down: opacity 50 gives level 127.
    const int level = brush.opacity * 255 / 100;
    QRadialGradient gradient(centre, brush.size);
    // The black rim has to be set before the loop. At hardness 100 the loop sets stop 1 again and
    // replaces it, so the disc is evenly bright up to its edge; in the other order the rim would
    // win and fade it.
    gradient.setColorAt(1, Qt::black);
    for (double stop : {0.0, brush.hardness / 100.0})
        gradient.setColorAt(stop, QColor(level, level, level));
    QPainter painter(&preview);
    painter.setPen(Qt::NoPen);
    painter.setBrush(gradient);
    painter.drawEllipse(centre, brush.size, brush.size);
    return preview;
}

QCursor brushCursor(int radius) {
    // Radius 10 gives a pixmap of 22 by 22: the circle spans 0 to 20, and its line needs some room
    // beyond that.
    QPixmap ring(2 * radius + 2, 2 * radius + 2);
    ring.fill(Qt::transparent);
    // The temporary painter ends with this statement, so the pixmap is no longer being painted on
    // when the cursor takes it. The hot spot below is the circle's centre.
    QPainter(&ring).drawEllipse(QPoint(radius, radius), radius, radius);
    return QCursor(ring, radius, radius);
}

} // namespace

EraseMode::EraseMode(EditorCanvas& canvas)
    : EditorMode(canvas, "groupBox_erase", tr("Erase")), m_track(canvas.addHidden<MouseTrackItem>()),
      m_keepPivot(checked<QCheckBox>("checkBox_erase_lockpivot", tr("Save pivot position"))),
      m_preview(named<QLabel>("graphicsView_erase_preview")) {
    auto* layout = new QFormLayout(this);
    addBrushControl(*layout, tr("Brush size"), spinBox("spinBox_erase_bsize", 1, kLargestTypedSize),
                    slider("slider_erase_bsize", kSmallestSize, kLargestSize, m_brush.size), m_brush.size);
    addBrushControl(*layout, tr("Hardness"), spinBox("spinBox_erase_bhard", 0, 100),
                    slider("slider_erase_bhard", 0, 100, m_brush.hardness), m_brush.hardness);
    addBrushControl(*layout, tr("Opacity"), spinBox("spinBox_erase_bopacity", kLeastOpacity, 100),
                    slider("slider_erase_bopacity", kLeastOpacity, 100, m_brush.opacity), m_brush.opacity);
    layout->addRow(m_keepPivot);
    layout->addRow(m_preview);
    layout->addRow(applyButton("button_erase_apply", [this] { applyErase(); }));

    connect(m_track, &MouseTrackItem::mouseDown, this, [this, &canvas](QPointF pos) {
        m_eraser.beginStroke(m_brush, canvas.imageItem().mapFromScene(pos));
        m_painted = true;
        showWorkingCopy();
    });
    connect(m_track, &MouseTrackItem::mouseMove, this, [this, &canvas](QPointF pos) {
        m_eraser.continueStroke(canvas.imageItem().mapFromScene(pos));
        showWorkingCopy();
    });
}

// The sheet has to be shown before updateBrushPreview(), which does nothing while it is hidden.
void EraseMode::start() {
    m_eraser = Eraser(document().image());
    m_painted = false;
    m_keepPivot->setChecked(true);
    m_track->show();
    updateBrushPreview();
}

void EraseMode::end() {
    m_eraser = Eraser();
    m_track->hide();
    canvas().refreshImage();
    askForCursor(Qt::ArrowCursor);
}

void EraseMode::undo() {
    m_eraser.undo();
    showWorkingCopy();
}

void EraseMode::redo() {
    m_eraser.redo();
    showWorkingCopy();
}

// `value` is a member of m_brush, so the reference that the slider's handler keeps stays valid as
// long as the mode does. The field gets its first value before the connections exist, so no
// handler runs for it.
void EraseMode::addBrushControl(QFormLayout& layout, const QString& label, QSpinBox* field, QSlider* bar, int& value) {
    field->setValue(value);
    // Typing 150 then reports one change at the end, not 1, 15 and 150 in turn, which the slider's
    // lower bound could overwrite midway.
    field->setKeyboardTracking(false);
    bar->setTickPosition(QSlider::TicksBelow);
    layout.addRow(label, field);
    layout.addRow(bar);
    // The slider clamps the typed value and the field takes the result: 1000 for the size becomes
    // 800. The field is written here as well because a slider already at 800 reports no change,
    // and the field would go on showing 1000.
    connect(field, kSpinBoxChanged, bar, [field, bar](int typed) {
        bar->setValue(typed);
        setQuietly(*field, bar->value());
    });
    connect(bar, &QSlider::valueChanged, this, [this, field, &value](int chosen) {
        value = chosen;
        setQuietly(*field, chosen);
        updateBrushPreview();
    });
}

// While the sheet is hidden the mode is not in use, and a change of the brush must not alter the
// viewer's cursor.
void EraseMode::updateBrushPreview() {
    if (!m_track->isVisible())
        return;
    m_preview->setPixmap(brushPreview(m_brush));
    askForCursor(brushCursor(m_brush.size));
}

// Runs at every mouse move of a stroke, so the conversion skips the search through the pixels for
// transparency that it would otherwise make.
void EraseMode::showWorkingCopy() {
    canvas().imageItem().setPixmap(QPixmap::fromImage(m_eraser.image(), Qt::NoOpaqueDetection));
}

void EraseMode::applyErase() {
    using Rule = ImageDocument::PivotRule;
    document().applyErase(m_eraser, m_keepPivot->isChecked() ? Rule::KeepOnPicture : Rule::LastAnchor);
}

} // namespace tessarine::assets
