/*
 * Keeps four views of one pivot in step: a draggable handle, two number fields and a grid of
 * anchors. Each of them writes to the document only, and the document's pivotChanged signal brings
 * the new value back through showPivot(), which sets them all. start() and end() do no more than
 * show and hide the handle.
 */
#include "assetcomposer/views/editor/modes/PivotMode.h"

#include "assetcomposer/views/PivotGrid.h"
#include "assetcomposer/views/editor/items/DraggableItem.h"
#include "common/ui/Controls.h"

namespace tessarine::assets {

PivotMode::PivotMode(EditorCanvas& canvas)
    : EditorMode(canvas, "groupBox_pivot", tr("PIVOT")), m_handle(new DraggableItem(&canvas.imageItem())),
      m_x(spinBox("spinBox_pivotX", -kFieldLimit, kFieldLimit)),
      m_y(spinBox("spinBox_pivotY", -kFieldLimit, kFieldLimit)), m_grid(new PivotGrid) {
    auto* lock = named<QCheckBox>("checkBox_pivot_lock", tr("lock"));
    auto* caption = new QLabel(tr("Pivot anchors:"));
    caption->setAlignment(Qt::AlignCenter);
    setLayout(form({{tr("Pivot X:"), m_x}, {tr("Pivot Y:"), m_y}, {{}, lock}, {{}, caption}, {{}, m_grid}}));
    m_handle->hide();

    // Takes the other coordinate from the document, not from its field, which holds a whole
    // number: with y at 12.7, a new x leaves 12.7 and not 12.
    connect(m_x, kSpinBoxChanged, this, [this](int x) { document().setPivot(QPointF(x, document().pivot().y())); });
    connect(m_y, kSpinBoxChanged, this, [this](int y) { document().setPivot(QPointF(document().pivot().x(), y)); });
    connect(lock, &QCheckBox::toggled, this, [this](bool on) { on ? m_handle->lock() : m_handle->unlock(); });
    connect(m_grid, &PivotGrid::anchorChosen, &document(), &ImageDocument::anchorPivot);
    connect(m_handle, &DraggableItem::moved, this, [this] { document().setPivot(m_handle->pos()); });
    connect(m_handle, &DraggableItem::mouseDown, this, [this] {
        // Closes the open step first, so that the drag does not join an earlier edit.
        document().endStep();
        askForCursor(Qt::SizeAllCursor);
    });
    connect(m_handle, &DraggableItem::stoped, this, [this] { askForCursor(Qt::ArrowCursor); });
    connect(&canvas, &EditorCanvas::handleScaleChanged, this, [this](double scale) { m_handle->setScale(scale); });
    connect(&document(), &ImageDocument::pivotChanged, this, &PivotMode::showPivot);
}

void PivotMode::start() {
    showHandle(true);
}

void PivotMode::end() {
    showHandle(false);
}

void PivotMode::showHandle(bool visible) {
    m_handle->setVisible(visible);
}

void PivotMode::showPivot() {
    const QPointF pivot = document().pivot();
    m_handle->setPos(pivot);
    // Quietly, or the field's own signal would write the truncated value back: a drag to 12.7
    // would become 12 in the document.
    setQuietly(*m_x, static_cast<int>(pivot.x()));
    setQuietly(*m_y, static_cast<int>(pivot.y()));
    m_grid->highlight(pivot.toPoint(), document().image().size());
}

} // namespace tessarine::assets
