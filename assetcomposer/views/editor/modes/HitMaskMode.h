#pragma once

#include "assetcomposer/views/editor/modes/EditorMode.h"

namespace tessarine::assets {

/// Shows the image's hit mask in place of its picture. It has no controls.
class HitMaskMode : public EditorMode {
    Q_OBJECT

public:
    explicit HitMaskMode(EditorCanvas& canvas);

    void start() override;
    void end() override;

    void setHitMask(const QPixmap& mask);

private:
    QGraphicsPixmapItem* m_mask;
};

} // namespace tessarine::assets
