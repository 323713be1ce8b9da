#pragma once

#include "assetcomposer/views/editor/modes/EditorMode.h"

class QCheckBox;
class QDoubleSpinBox;
class QSpinBox;

namespace tessarine::assets {

/// Scales and mirrors the picture, by size, by factor or by dragging a frame.
class TransformMode : public EditorMode {
    Q_OBJECT

public:
    explicit TransformMode(EditorCanvas& canvas);

    void start() override;
    void end() override;
    [[nodiscard]] bool hasUnappliedChanges() const override;
    [[nodiscard]] bool allowsUndo() const override { return false; }

private:
    /// The two fields of one direction, and the picture's extent that links them.
    struct Axis {
        QSpinBox* size;
        QDoubleSpinBox* scale;
        int extent = 0;

        void showScale(double factor) const;
    };

    void takeSize(const Axis& axis, const Axis& other, int size);
    void takeScale(const Axis& axis, const Axis& other, double factor);
    void takeFrameSize();
    void centreFrame();
    void placeImageOnRect();

    ResizableRect* m_frame;
    Axis m_x;
    Axis m_y;
    QCheckBox* m_sync;
};

} // namespace tessarine::assets
