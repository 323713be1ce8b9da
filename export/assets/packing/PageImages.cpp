/*
 * Draws a packed page from the source files of its frames and writes it out as a picture file.
 * Each source is read, turned if the packer turned it, given colours in its transparent pixels and
 * copied row by row to its place. Saving then chooses between the PNG encoder of the export and
 * the general one by format and pixel depth. Failures go back to the caller, and the loop over the
 * pages stops at the first.
 */
#include "export/assets/packing/PageImages.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "export/assets/packing/PngEncoder.h"

#include <QFileInfo>
#include <QTransform>

namespace tessarine::exporting {

namespace {

constexpr int kBleedRings = 3;

/// The pixels of an ARGB picture by column and row.
struct Pixels {
    // `bits()` detaches a shared image, so writes reach this image alone. The pointer goes stale
    // if the image is reassigned or detached later.
    explicit Pixels(QImage& image)
        : first(reinterpret_cast<QRgb*>(image.bits())), width(image.width()), height(image.height()) {}

    // This holds for 32 bits a pixel, where rows have no padding and follow each other at exactly
    // `width` pixels.
    [[nodiscard]] QRgb& at(int x, int y) const { return first[qsizetype{y} * width + x]; }

    QRgb* first;
    int width;
    int height;
};

/// The mean colour of the visible neighbours; those of this ring, which carry its number as alpha, do not count.
std::optional<QRgb> bledColour(const Pixels& pixels, int x, int y, int ring) {
    int red = 0, green = 0, blue = 0, count = 0;
    for (int row = std::max(y - 1, 0); row <= std::min(y + 1, pixels.height - 1); ++row) {
        for (int column = std::max(x - 1, 0); column <= std::min(x + 1, pixels.width - 1); ++column) {
            const QRgb neighbour = pixels.at(column, row);
            if (qAlpha(neighbour) == 0 || qAlpha(neighbour) == ring)
                continue;
            red += qRed(neighbour);
            green += qGreen(neighbour);
            blue += qBlue(neighbour);
            ++count;
        }
    }
    return count > 0 ? std::optional(qRgba(red / count, green / count, blue / count, ring)) : std::nullopt;
}

} // namespace

void colourTransparentPixels(QImage& picture, ColorCorrosion corrosion) {
    const Pixels pixels(picture);
    std::vector<QRgb*> bled;
    const int rings = corrosion == ColorCorrosion::On ? kBleedRings : 1;
    for (int ring = 1; ring <= rings; ++ring) {
        for (int y = 0; y < pixels.height; ++y) {
            for (int x = 0; x < pixels.width; ++x) {
                QRgb& pixel = pixels.at(x, y);
                if (qAlpha(pixel) != 0)
                    continue;
                // With corrosion off, the single ring just sets the neutral colour. With it on, a
                // pixel that has no coloured neighbour yet turns neutral, keeps alpha 0 and is
                // tried again in the next ring.
                const auto colour = corrosion == ColorCorrosion::On ? bledColour(pixels, x, y, ring) : std::nullopt;
                pixel = colour.value_or(kNeutralTransparent);
                if (colour)
                    bled.push_back(&pixel);
            }
        }
    }
    // The ring numbers must stay in the alpha until all rings are done: ring 2 takes its colours
    // from pixels with alpha 1, which alpha 0 would hide from it.
    for (QRgb* pixel : bled)
        *pixel &= RGB_MASK;
}

Result<QImage> renderPage(const AtlasPage& page, ColorCorrosion corrosion) {
    QImage image(page.size(), QImage::Format_ARGB32);
    if (image.isNull())
        return Failure{"There is not enough memory for an atlas page"};
    image.fill(kNeutralTransparent);
    const Pixels target(image);

    for (const AtlasFrame& frame : page.frames()) {
        QImage picture = readPicture(frame.path).valueOr({}).convertToFormat(QImage::Format_ARGB32);
        // An unreadable file has become a null picture of 0 x 0, which cannot match, as `insert`
        // refuses empty sizes. A picture whose size has changed since packing also stops here,
        // before it could overwrite its neighbours on the page.
        if (picture.size() != frame.size)
            return failure("Cannot read the picture " + frame.path);
        if (frame.rotation != 0)
            picture = picture.transformed(QTransform().rotate(frame.rotation));
        // Done on the single picture before the copy, so that no colour bleeds in from other
        // frames on the page.
        colourTransparentPixels(picture, corrosion);
        const Pixels source(picture);
        // The copy has no bounds check: each placed rectangle must lie within the page, so
        // `setSize` must not cut a page below its `usedSize()`.
        for (int y = 0; y < source.height; ++y)
            std::copy_n(&source.at(0, y), source.width, &target.at(frame.placedRect.x(), frame.placedRect.y() + y));
    }
    return image;
}

QString pageFileName(const QString& atlasName, int pageNumber) {
    // Number 7 gives "_0007.png", and 12345 keeps its five digits.
    return atlasName + QString("_%1.png").arg(pageNumber, 4, 10, QChar('0'));
}

Status savePages(const std::vector<AtlasPage>& pages, const QString& folder, const QString& atlasName,
                 ColorCorrosion corrosion) {
    // One rendered page is held at a time. Pages written before a failure are not removed.
    for (const AtlasPage& page : pages) {
        const Result<QImage> image = renderPage(page, corrosion);
        if (!image)
            return image.failure();
        if (Status saved = savePicture(*image, folder + '/' + pageFileName(atlasName, page.index())); !saved)
            return saved;
    }
    return {};
}

Status savePicture(const QImage& picture, const QString& path, int quality) {
    const QByteArray suffix = QFileInfo(path).suffix().toLatin1();
    // A path without a suffix is encoded as PNG, and nothing is added to the path.
    return savePictureAs(suffix.isEmpty() ? "png" : suffix.constData(), picture, path, quality);
}

Status savePictureAs(const char* format, const QImage& picture, const QString& path, int quality) {
    constexpr int kFullColourBits = 32;
    const bool isOwnPng = picture.depth() == kFullColourBits && QByteArray(format).toLower() == "png";
    // For the export's own PNG just the sign of `quality` counts: the default of -1 packs small,
    // while 0 or 80 packs quickly.
    const QByteArray encoded = isOwnPng ? encodePng(picture, quality < 0 ? PngSize::Small : PngSize::Quick)
                                        : encodePicture(picture, format, quality);
    if (encoded.isEmpty())
        return failure("Cannot encode the picture " + path);
    return writeFile(path, encoded, Durability::Derived);
}

} // namespace tessarine::exporting
