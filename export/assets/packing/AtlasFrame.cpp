/*
 * Makes an unplaced frame from a picture file, leaving the fields that packing sets at their
 * defaults.
 */
#include "export/assets/packing/AtlasFrame.h"

#include "common/formats/pictures/PictureFile.h"

namespace tessarine::exporting {

AtlasFrame AtlasFrame::fromFile(const QString& path, int imageId, bool canRotate) {
    return {path, imageId, pictureSize(path), canRotate};
}

} // namespace tessarine::exporting
