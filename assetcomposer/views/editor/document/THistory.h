#pragma once

#include "assetcomposer/base/resources/HitShapes.h"

#include <QImage>
#include <QPointF>
#include <QVariant>

#include <optional>
#include <vector>

namespace tessarine::assets {

/// The state of an image after one step of the user's.
struct THistoryItem {
    /// `Marks` stands for a new pivot or new shapes.
    enum class Kind { Loaded, Marks, Transform, Rotate, Crop, Erase };

    Kind kind = Kind::Loaded;
    /// What was applied: the two factors, the angle, the outline or the strokes.
    QVariant data;
    QPointF pivot;
    QPointF formerPivot;
    QImage image;
    HitShapes shapes;
};

/// The states of the image editor. The state before the first step is not among them.
class THistory {
public:
    void push(THistoryItem item);
    /// The state to go back to; nothing when that is the state as loaded.
    [[nodiscard]] std::optional<THistoryItem> undo();
    /// Nothing when no state was undone.
    [[nodiscard]] std::optional<THistoryItem> redo();
    /// The state on show; null when that is the state as loaded.
    [[nodiscard]] const THistoryItem* current() const { return m_done.empty() ? nullptr : &m_done.back(); }
    void clear();

private:
    std::vector<THistoryItem> m_done;
    std::vector<THistoryItem> m_undone;
};

} // namespace tessarine::assets
