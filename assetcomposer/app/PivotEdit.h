#pragma once

#include <QByteArray>
#include <QPoint>

#include <vector>

namespace tessarine::assets {

class TBaseResource;
struct TFrame;

/// The pivots that an image or an animation had when the user began to edit them in memory.
/// The resource and its frames must outlive it.
class PivotEdit {
public:
    explicit PivotEdit(TBaseResource& resource);

    /// Whether a pivot is no longer where it was.
    [[nodiscard]] bool hasChanges() const;
    /// Writes the edited pivots and requests a save.
    void keep() const;
    void restoreItemPivots() const;

private:
    struct FramePivot {
        TFrame* frame;
        QPoint pivot;
        /// It gives way to the pivot while a single frame of an animation is edited.
        QPoint cropOffset;

        bool operator==(const FramePivot&) const = default;
    };

    TBaseResource& m_resource;
    QPoint m_commonPivot;
    std::vector<FramePivot> m_framePivots;
    QByteArray m_elementText;
};

} // namespace tessarine::assets
