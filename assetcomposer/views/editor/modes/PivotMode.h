#pragma once

#include "assetcomposer/views/editor/modes/EditorMode.h"

class QSpinBox;

namespace tessarine::assets {

class DraggableItem;
class PivotGrid;

/// Moves the pivot by its handle, its two fields or the grid of anchors.
class PivotMode : public EditorMode {
    Q_OBJECT

public:
    explicit PivotMode(EditorCanvas& canvas);

    void start() override;
    void end() override;
    void showHandle(bool visible);

private:
    void showPivot();

    DraggableItem* m_handle;
    QSpinBox* m_x;
    QSpinBox* m_y;
    PivotGrid* m_grid;
};

} // namespace tessarine::assets
