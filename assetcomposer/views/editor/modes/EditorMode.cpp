/*
 * Supplies what the editing modes share: an "Apply" button with its work, and a canvas frame wired
 * to the zoom and the cursor. The work is stored, so a click and a direct call of apply() take the
 * same path.
 */
#include "assetcomposer/views/editor/modes/EditorMode.h"

#include "assetcomposer/views/editor/items/ResizableRect.h"
#include "common/ui/Controls.h"

namespace tessarine::assets {

namespace {

constexpr int kApplyButtonHeight = 40;

} // namespace

EditorMode::EditorMode(EditorCanvas& canvas, const QString& name, const QString& title)
    : QGroupBox(title), m_canvas(canvas) {
    setObjectName(name);
}

// The signal comes after the work has returned, so listeners find it done. applyButton() must have
// run before, as calling an empty std::function throws.
void EditorMode::apply() {
    m_apply();
    emit applied();
}

// There is room for one piece of work: a second call would replace that of the first button too.
QWidget* EditorMode::applyButton(const QString& name, std::function<void()> work) {
    m_apply = std::move(work);
    auto* button = named<QPushButton>(name, tr("Apply"));
    button->setMinimumHeight(kApplyButtonHeight);
    connect(button, &QPushButton::clicked, this, &EditorMode::apply);
    return button;
}

ResizableRect* EditorMode::addFrame() {
    auto* frame = m_canvas.addHidden<ResizableRect>();
    connect(&m_canvas, &EditorCanvas::handleScaleChanged, frame, &ResizableRect::setHandleScale);
    connect(frame, &ResizableRect::anchorStartMove, this, [this](Qt::CursorShape cursor) { askForCursor(cursor); });
    connect(frame, &ResizableRect::anchorEndMove, this, [this] { askForCursor(Qt::ArrowCursor); });
    connect(frame, &ResizableRect::mouseDown, this, [this] { askForCursor(Qt::SizeAllCursor); });
    connect(frame, &ResizableRect::stoped, this, [this] { askForCursor(Qt::ArrowCursor); });
    return frame;
}

} // namespace tessarine::assets
