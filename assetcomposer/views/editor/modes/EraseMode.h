#pragma once

#include "assetcomposer/views/editor/modes/EditorMode.h"

class QCheckBox;
class QFormLayout;
class QLabel;
class QSlider;
class QSpinBox;

namespace tessarine::assets {

class MouseTrackItem;

/// Erases with a soft brush. Undo and redo step through the strokes until they are applied.
class EraseMode : public EditorMode {
    Q_OBJECT

public:
    explicit EraseMode(EditorCanvas& canvas);

    void start() override;
    void end() override;
    [[nodiscard]] bool hasUnappliedChanges() const override { return m_painted; }
    void undo() override;
    void redo() override;

private:
    /// A field and a slider for one value of the brush; the slider's range bounds it.
    void addBrushControl(QFormLayout& layout, const QString& label, QSpinBox* field, QSlider* bar, int& value);
    void updateBrushPreview();
    void showWorkingCopy();
    void applyErase();

    MouseTrackItem* m_track;
    QCheckBox* m_keepPivot;
    QLabel* m_preview;
    Brush m_brush;
    Eraser m_eraser;
    bool m_painted = false;
};

} // namespace tessarine::assets
