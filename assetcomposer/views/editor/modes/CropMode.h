/*
 * Declares the crop page, which couples a frame on the canvas with number fields and an angle, and
 * leaves the document alone until the crop is applied.
 */
#pragma once

#include "assetcomposer/views/editor/modes/EditorMode.h"

class QCheckBox;
class QSpinBox;

namespace tessarine::assets {

class AngleField;

/// Cuts the picture to a frame that is moved, resized and turned.
class CropMode : public EditorMode {
    Q_OBJECT

public:
    explicit CropMode(EditorCanvas& canvas);

    void start() override;
    void end() override;
    [[nodiscard]] bool hasUnappliedFrame() const override;
    [[nodiscard]] bool allowsUndo() const override { return false; }

private:
    void updateCropFields();
    void moveFrameToFields();
    void resizeFrameToFields();
    void applyCrop();

    AngleField* m_angle;
    ResizableRect* m_frame;
    // The frame's outline in scene coordinates as start() left it, against which
    // hasUnappliedFrame() compares.
    QPolygonF m_wholePicture;
    QSpinBox* m_x;
    QSpinBox* m_y;
    QSpinBox* m_width;
    QSpinBox* m_height;
    QCheckBox* m_cropAlpha;
    QCheckBox* m_keepPivot;
};

} // namespace tessarine::assets
