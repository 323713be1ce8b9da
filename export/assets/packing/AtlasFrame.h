#pragma once

#include <QRect>
#include <QString>

namespace tessarine::exporting {

/// One picture to be placed in an atlas. It holds no pixels: they are read when its page is rendered.
struct AtlasFrame {
    QString path;
    /// The resource that the picture belongs to.
    int imageId = 0;
    /// Empty when the file cannot be read.
    QSize size;
    bool canRotate = true;

    // Set by packing.
    int page = -1;
    /// Its sides are exchanged when the frame is turned.
    QRect placedRect;
    /// 0, or 90 for a quarter turn clockwise.
    int rotation = 0;

    /// Takes the size from the file's header.
    [[nodiscard]] static AtlasFrame fromFile(const QString& path, int imageId, bool canRotate = true);
};

} // namespace tessarine::exporting
