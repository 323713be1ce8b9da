#pragma once

#include <QPoint>

#include <optional>

namespace tessarine::assets {

/// The widest transparent border that the dialogs offer for a new image.
inline constexpr int kLargestNewBorder = 4;

/// How a file becomes an image resource.
struct ImageParameters {
    /// Instead of the project's rule.
    std::optional<QPoint> pivot;
    /// Where the image's former pivot lies in the file, if that shows the same picture.
    std::optional<QPoint> formerPivot;
    /// Instead of the former image's transparent border size, or else the project's.
    std::optional<int> border;
    /// Whether fully transparent margins are cut off. By default they are, unless the former image shows its own.
    std::optional<bool> crop;
    /// The image of id 0: whole, without border, its pivot in the corner.
    bool systemImage = false;
    /// The new file is a touched-up copy of the old: the name, "texture" and the source link stay as well.
    bool keepName = false;
};

} // namespace tessarine::assets
