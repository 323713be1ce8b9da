/*
 * Holds the picture, pivot and shapes being edited and turns changes into states that can be
 * undone. Crop, rotate, transform and erase go through apply(), which trims the outcome, places
 * the pivot, records the state and shows it by restore(). Pivot and shapes may also change freely
 * between steps; endStep() gathers such changes into one step, and undo(), redo() and apply() call
 * it first so that none is lost.
 */
#include "assetcomposer/views/editor/document/ImageDocument.h"

namespace tessarine::assets {

using Kind = THistoryItem::Kind;

void ImageDocument::load(const QImage& file, int border, QPointF pivot, HitShapes shapes) {
    const QImage whole = stripBorder(file.convertToFormat(QImage::Format_ARGB32), border);
    const MovedImage trimmed = trimTransparentBorder({whole, {}});
    // With margins of 10 on the left and 5 on top the origin maps to (-10, -5), so the picture
    // starts at (10, 5).
    m_loadedStart = -trimmed.mapping.map(QPointF());
    m_shapes = std::move(shapes);
    m_shapes.translate(trimmed.mapping.map(QPointF()));
    const QPointF place = trimmed.mapping.map(pivot);
    m_loaded = {Kind::Loaded, {}, place, place, trimmed.image, m_shapes};
    m_history.clear();
    restore(m_loaded);
}

void ImageDocument::setPivot(QPointF pivot) {
    m_pivot = pivot;
    emit pivotChanged();
}

void ImageDocument::anchorPivot(PivotAnchor anchor) {
    endStep();
    m_lastAnchor = anchor;
    setPivot(anchorPoint(anchor, m_image.size()));
}

void ImageDocument::applyCrop(const QPolygonF& outline, bool cropAlpha, PivotRule rule) {
    apply(Kind::Crop, outline, cropToPolygon(m_image, outline, cropAlpha), rule);
}

void ImageDocument::applyRotate(double degrees) {
    apply(Kind::Rotate, degrees, rotatePixmap(m_image, degrees), PivotRule::KeepOnPicture);
}

void ImageDocument::applyTransform(double scaleX, double scaleY) {
    apply(Kind::Transform, QPointF(scaleX, scaleY), scalePixmap(m_image, scaleX, scaleY), PivotRule::KeepOnPicture);
}

void ImageDocument::applyErase(const Eraser& eraser, PivotRule rule) {
    apply(Kind::Erase, eraser.strokeTexts(), {eraser.image(), {}}, rule);
}

void ImageDocument::endStep() {
    const THistoryItem& last = m_history.current() ? *m_history.current() : m_loaded;
    // Without this check a second call would record an equal state and clear the redo list.
    if (m_pivot != last.pivot || m_shapes != last.shapes)
        m_history.push({Kind::Marks, {}, m_pivot, m_formerPivot, m_image, m_shapes});
}

void ImageDocument::undo() {
    endStep();
    restore(m_history.undo().value_or(m_loaded));
}

void ImageDocument::redo() {
    // A pending change becomes a step here, which clears the undone states, so redo then finds
    // nothing.
    endStep();
    if (const std::optional<THistoryItem> state = m_history.redo())
        restore(*state);
}

void ImageDocument::apply(Kind kind, const QVariant& data, const MovedImage& outcome, PivotRule rule) {
    endStep();
    const MovedImage trimmed = trimTransparentBorder(outcome);
    // LastAnchor ignores the old pivot: Centre on a 100 by 60 picture gives (50, 30).
    const QPointF pivot = rule == PivotRule::KeepOnPicture ? trimmed.mapping.map(m_pivot)
                                                           : anchorPoint(m_lastAnchor, trimmed.image.size());
    const THistoryItem state{kind, data, pivot, trimmed.mapping.map(m_formerPivot), trimmed.image, m_shapes};
    m_history.push(state);
    restore(state);
}

void ImageDocument::restore(const THistoryItem& state) {
    m_image = state.image;
    m_shapes = state.shapes;
    m_formerPivot = state.formerPivot;
    // Listeners to this signal still read the old pivot; the new one follows with pivotChanged.
    emit imageChanged();
    setPivot(state.pivot);
}

} // namespace tessarine::assets
