#include "export/assets/packing/AtlasFrame.h"

#include <QImageReader>

namespace tessarine::exporting {

AtlasFrame AtlasFrame::fromFile(const QString& path, int imageId, bool canRotate) {
    return {path, imageId, QImageReader(path).size(), canRotate};
}

} // namespace tessarine::exporting
