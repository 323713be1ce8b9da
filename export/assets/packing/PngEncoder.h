#pragma once

#include <QByteArray>
#include <QImage>

namespace tessarine::exporting {

enum class PngSize {
    /// As small as it gets in reasonable time.
    Small,
    /// For a picture that another step replaces.
    Quick,
};

/// The PNG file of a picture with 32 bits a pixel; empty when there is not enough memory.
///
/// Flat, drawn art packs best as it is, photographs and soft gradients as the differences between neighbours. Which
/// suits a picture is tried on a few of its rows.
[[nodiscard]] QByteArray encodePng(const QImage& picture, PngSize size);

} // namespace tessarine::exporting
