/*
 * Grows pictures, either by a border of repeated edge pixels on all sides or by room on the right
 * and below. The border is made in memory, while the padding reads a file and writes it back under
 * the same path. Both bring the pixels to 32 bits first, because they then rely on that layout.
 * setImageSizePower2 works out the size and leaves the rest to extendPicture.
 */
#include "export/assets/resources/PictureSizes.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "export/assets/packing/PageImages.h"
#include "export/assets/resources/PictureMemory.h"
#include "export/assets/state/ExportSettings.h"

#include <QFileInfo>
#include <bit>

namespace tessarine::exporting {

namespace {

/// A picture with a palette has no zero pixel of its own.
QImage withFullColours(const QImage& picture) {
    return picture.convertToFormat(picture.hasAlphaChannel() ? QImage::Format_ARGB32 : QImage::Format_RGB32);
}

/// A JPEG loses something each time it is written, and how much is for the conversion of textures to decide.
constexpr int kNearlyLossless = 100;

/// Repeats the last column and row, since a JPEG mixes the colours of neighbouring pixels.
void fillRoom(QImage& picture, QSize present) {
    // The rows must go from top to bottom: those below the picture copy its last row, which has to
    // be filled to the full width by then. `present` may not be empty, as its last column and row
    // are read.
    for (int y = 0; y < picture.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(picture.scanLine(y));
        if (y < present.height())
            std::fill(row + present.width(), row + picture.width(), row[present.width() - 1]);
        else
            std::copy_n(reinterpret_cast<const QRgb*>(picture.constScanLine(present.height() - 1)), picture.width(),
                        row);
    }
}

// A side that is a power of two stays: 100 gives 128, and 128 gives 128.
int paddedSide(int side) {
    return static_cast<int>(std::bit_ceil(static_cast<unsigned>(side)));
}

} // namespace

QImage addBorder(const QImage& picture, int width) {
    if (width <= 0 || picture.isNull())
        return picture;
    const QImage source = withFullColours(picture);
    QImage grown(source.size().grownBy({width, width, width, width}), source.format());
    for (int y = 0; y < grown.height(); ++y) {
        // Rows outside the picture take its nearest row, so the corners repeat the corner pixels.
        // With a width of 2, rows 0 to 2 of the result all come from row 0.
        const auto* from =
            reinterpret_cast<const QRgb*>(source.scanLine(std::clamp(y - width, 0, source.height() - 1)));
        auto* to = reinterpret_cast<QRgb*>(grown.scanLine(y));
        to = std::fill_n(to, width, from[0]);
        to = std::copy_n(from, source.width(), to);
        std::fill_n(to, width, from[source.width() - 1]);
    }
    return grown;
}

bool needsSquareTextures(int platformTypeId, int quality, int optimization) {
    return platformTypeId == platform::kIos &&
           (quality == kLowQuality || (quality == kMediumQuality && optimization == kOptimizeForSpeed));
}

Status extendPicture(const QString& path, QSize size) {
    const QSize present = pictureSize(path);
    // Each side takes the larger value, so nothing shrinks: 300 x 100 asked for 256 x 256 becomes
    // 300 x 256. A file that is large enough is not written again, which spares a JPEG a further
    // loss.
    if (present.expandedTo(size) == present)
        return {};
    // Counts the grown size, which is the larger of the two pictures.
    const PictureMemory memory(present.expandedTo(size));
    const Result<QImage> picture = readPicture(path);
    if (!picture)
        return failure("Cannot read the picture " + path + '\n' + reasonOf(picture));
    // Copying a rectangle that reaches beyond the picture fills the rest with zero pixels:
    // transparent with an alpha channel, black without.
    QImage extended = withFullColours(*picture).copy(QRect({}, present.expandedTo(size)));
    const bool isPng = QFileInfo(path).suffix().toLower() == "png";
    if (!isPng)
        fillRoom(extended, picture->size());
    return savePicture(extended, path, isPng ? -1 : kNearlyLossless);
}

Status setImageSizePower2(const QString& path, bool square) {
    const QSize size = pictureSize(path);
    if (size.isEmpty() || !QStringList{"png", "jpg", "jpeg"}.contains(QFileInfo(path).suffix().toLower()))
        return {};
    const QSize padded(paddedSide(size.width()), paddedSide(size.height()));
    // 100 x 300 is padded to 128 x 512, or to 512 x 512 if it has to be square.
    return extendPicture(path, square ? padded.expandedTo(padded.transposed()) : padded);
}

} // namespace tessarine::exporting
