#pragma once

#include "common/formats/xml/XmlElement.h"

#include <vector>

namespace tessarine::assets {

/// The file id that a 3D model's texture got.
struct ModelTexture {
    int resourceId = 0;
    int fileId = 0;
};

/// Renews the "files" element of a base's document, by which Export and the Viewer find every file, and writes each
/// file's id into the element that owns it. With `applyContainers` the pictures of dynamic containers become dynamic.
std::vector<ModelTexture> buildFileList(XmlElement& resources, bool applyContainers);

} // namespace tessarine::assets
