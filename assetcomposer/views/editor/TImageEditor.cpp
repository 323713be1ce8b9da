/*
 * Creates the edit modes once and switches between them, with at most one on. Clicks in the tools
 * panel go through activateMode, which asks before unapplied work is lost; a mode's own applied
 * signal and finish go to switchTo without that question. switchTo is the one place where the
 * current mode changes. Undo and redo go to the current mode or, when none is on, to the document.
 */
#include "assetcomposer/views/editor/TImageEditor.h"

#include "assetcomposer/views/editor/modes/CropMode.h"
#include "assetcomposer/views/editor/modes/EraseMode.h"
#include "assetcomposer/views/editor/modes/HitMaskMode.h"
#include "assetcomposer/views/editor/modes/PivotMode.h"
#include "assetcomposer/views/editor/modes/RotateMode.h"
#include "assetcomposer/views/editor/modes/ShapeMode.h"
#include "assetcomposer/views/editor/modes/TransformMode.h"

#include <QVBoxLayout>

namespace tessarine::assets {

namespace {

constexpr int kLeastToolbarWidth = 230;
constexpr int kToolbarLetters = 26;

} // namespace

template <typename Mode>
Mode* TImageEditor::addMode(ImageEditMode id) {
    auto* mode = new Mode(m_canvas);
    m_modes[id] = mode;
    // The layout makes the toolbar the mode's parent. The toolbar is declared after the canvas and
    // so is destroyed first, taking the modes with it while the canvas they were given still
    // exists.
    m_toolbar.layout()->addWidget(mode);
    mode->hide();
    connect(mode, &EditorMode::applied, this, [this] { switchTo(ImageEditMode::None); });
    return mode;
}

TImageEditor::TImageEditor(QGraphicsScene& scene, Prompts& prompts) : m_prompts(prompts), m_canvas(scene, m_document) {
    // Grows with the font: letters of 10 pixels on average give 260, while letters of 8 would give
    // 208 and so get the least width of 230.
    m_toolbar.setFixedWidth(std::max(kLeastToolbarWidth, m_toolbar.fontMetrics().averageCharWidth() * kToolbarLetters));
    (new QVBoxLayout(&m_toolbar))->setContentsMargins({});
    // addMode puts each mode into the toolbar's layout, which therefore has to be set by now.
    m_pivotMode = addMode<PivotMode>(ImageEditMode::Pivot);
    m_shapeMode = addMode<ShapeMode>(ImageEditMode::Shape);
    addMode<TransformMode>(ImageEditMode::Transform);
    addMode<RotateMode>(ImageEditMode::Rotate);
    addMode<CropMode>(ImageEditMode::Crop);
    addMode<EraseMode>(ImageEditMode::Erase);
    m_hitMaskMode = addMode<HitMaskMode>(ImageEditMode::HitMask);
    scene.setBackgroundBrush(TImageEditorToolsPanel::defaultTile());

    using Panel = TImageEditorToolsPanel;
    connect(&m_toolsPanel, &Panel::tileChosen, &scene,
            [&scene](const QPixmap& tile) { scene.setBackgroundBrush(tile); });
    connect(&m_toolsPanel, &Panel::undoClicked, this, [this] { current() ? current()->undo() : m_document.undo(); });
    connect(&m_toolsPanel, &Panel::redoClicked, this, [this] { current() ? current()->redo() : m_document.redo(); });
    // A click on the button of the current mode leaves that mode.
    connect(&m_toolsPanel, &Panel::modeClicked, this,
            [this](ImageEditMode mode) { activateMode(mode == m_mode ? ImageEditMode::None : mode); });
    connect(&m_canvas, &EditorCanvas::changeViewerCursor, this, &TImageEditor::changeViewerCursor);
}

void TImageEditor::setHitMask(const QPixmap& mask) {
    m_hitMaskMode->setHitMask(mask);
    m_toolsPanel.enableHitMask();
}

void TImageEditor::setUnderlayImages(std::vector<Underlay> underlays) {
    m_shapeMode->setUnderlayImages(std::move(underlays));
}

bool TImageEditor::activateMode(ImageEditMode mode) {
    if (mode == m_mode)
        return true;
    if (hasUnappliedWork() &&
        m_prompts.ask({Severity::Warning, "Внимание!", "Все внесенные изменения будут отменены. Продолжить?",
                       Answer::Yes | Answer::No, Answer::No}) == Answer::No)
        return false;
    switchTo(mode);
    return true;
}

bool TImageEditor::hasUnappliedWork() const {
    return current() && (current()->hasUnappliedChanges() || current()->hasUnappliedFrame());
}

bool TImageEditor::finish() {
    // Applying may leave the mode through the applied signal, so the current mode is looked up
    // again below.
    if (current() && current()->hasUnappliedChanges())
        current()->apply();
    // When the user declines, the mode stays on with its frame, but changes applied above remain
    // applied.
    if (current() && current()->hasUnappliedFrame() &&
        !m_prompts.confirm(
            "Внимание!", tr("The crop frame has not been applied. Save the picture without cropping it?"), Answer::No))
        return false;
    // Runs even when no mode is on, which then hides the pivot handle that leaving the hit mask
    // may have shown.
    switchTo(ImageEditMode::None);
    return true;
}

void TImageEditor::sceneScaleChanged(double scale) {
    // At a scale of 2 a screen pixel covers 0.5 scene units.
    emit m_canvas.handleScaleChanged(1 / scale);
}

bool TImageEditor::mousePressEvent(QPointF scenePos) {
    // Passed on whatever the current mode is, so takePress itself has to decide whether the press
    // is used.
    return m_shapeMode->takePress(scenePos);
}

void TImageEditor::deleteKeyPressed() {
    m_shapeMode->removeLastPoint();
}

EditorMode* TImageEditor::current() const {
    // A mode that was not registered with addMode makes at() throw.
    return m_mode == ImageEditMode::None ? nullptr : m_modes.at(m_mode);
}

// The old mode is ended first, while m_mode still names it, and the new one starts only when
// m_mode names that. The choice about the pivot handle needs both values, so it too comes before
// the assignment.
void TImageEditor::switchTo(ImageEditMode mode) {
    if (EditorMode* old = current()) {
        old->end();
        old->hide();
    }
    m_document.endStep();
    // Whoever has looked at the hit mask sees where the pivot lies in the picture.
    m_pivotMode->showHandle(m_mode == ImageEditMode::HitMask && mode == ImageEditMode::None);
    m_mode = mode;
    EditorMode* next = current();
    if (next) {
        next->start();
        // A mode without a layout has no controls to show, so it is started but stays hidden.
        next->setVisible(next->layout() != nullptr);
    }
    // With no mode on, undo and redo are enabled, since they then act on the document.
    m_toolsPanel.showMode(mode, !next || next->allowsUndo());
}

} // namespace tessarine::assets
