#pragma once

// The way of an image resource into the image editor's document and back.

#include "assetcomposer/base/resources/TImageResource.h"
#include "assetcomposer/views/editor/document/ImageDocument.h"

#include <functional>

namespace tessarine::assets {

/// A file that cannot be read gives an empty picture.
void loadImage(const TImageResource& image, ImageDocument& document);

/// Writes picture, pivot and shapes and requests a save. False, after telling the user, when nothing has changed.
/// `mayReplace` is asked right before the picture's file is replaced.
[[nodiscard]] bool saveImage(
    const ImageDocument& document, TImageResource& image,
    const std::function<bool()>& mayReplace = [] { return true; });

/// The images of the same plain folder that have a morph outline, this one included.
[[nodiscard]] std::vector<TImageResource*> morphUnderlayImages(const TImageResource& image);

} // namespace tessarine::assets
