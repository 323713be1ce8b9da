/*
 * Swaps the canvas's picture for the mask in start() and back in end(); setHitMask() only changes
 * the pixmap and its centred offset, so the mask stays shown or hidden as it was.
 */
#include "assetcomposer/views/editor/modes/HitMaskMode.h"

namespace tessarine::assets {

HitMaskMode::HitMaskMode(EditorCanvas& canvas)
    : EditorMode(canvas, "groupBox_hitmask", {}), m_mask(canvas.addHidden<QGraphicsPixmapItem>()) {}

void HitMaskMode::start() {
    canvas().imageItem().hide();
    m_mask->show();
}

void HitMaskMode::end() {
    m_mask->hide();
    canvas().imageItem().show();
}

void HitMaskMode::setHitMask(const QPixmap& mask) {
    m_mask->setPixmap(mask);
    m_mask->setOffset(EditorCanvas::centred(mask.size()).topLeft());
}

} // namespace tessarine::assets
