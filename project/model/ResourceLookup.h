#pragma once

#include <QList>
#include <QSize>

#include <optional>

namespace tessarine::level {

/// What an image gives to the object that shows it: "cw", "ch", "px" and "py" of its record.
struct ImageGeometry {
    int width = 0;
    int height = 0;
    int pivotX = 0;
    int pivotY = 0;
};

/// The resources that the texts base attaches to a text.
struct TextAttachments {
    QList<int> images;
    QList<int> sounds;
};

/// What the model asks of the resource and texts bases.
class ResourceLookup {
public:
    virtual ~ResourceLookup() = default;

    /// Of the image with this id, else of the animation's first frame, else of the 3D model's texture.
    [[nodiscard]] virtual std::optional<ImageGeometry> imageGeometry(int id) const = 0;
    /// The size with its border (cw + 2 bs, ch + 2 bs) of the image, or of every frame of the animation.
    [[nodiscard]] virtual std::optional<QList<QSize>> textureSizes(int id) const = 0;
    /// Empty for an unknown text.
    [[nodiscard]] virtual TextAttachments textAttachments(int textId) const = 0;
};

} // namespace tessarine::level
