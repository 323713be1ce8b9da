/*
 * Loads, checks and encodes picture files, and works on their pixels: it finds the part that is
 * not transparent and puts a border around a picture. loadNewPicture builds on loadPicture and
 * then looks at the raw bytes, since decoding alone does not show that the end of a file is
 * missing. The pixel functions convert to 32-bit ARGB first, because the row helpers read each
 * scan line as QRgb values.
 */
#include "assetcomposer/base/resources/Pictures.h"

#include "common/files/qt/OpenToRead.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/PictureLimits.h"
#include "common/formats/pictures/PictureFile.h"

#include <QFileInfo>
#include <QtEndian>

#include <algorithm>

namespace tessarine::assets {

namespace {

// Both constants have to change together; raising one alone stops the build.
static_assert(kLargestPictureSide == kLongestPictureSide);

constexpr QRgb kTransparentWhite = qRgba(255, 255, 255, 0);

// A fully transparent pixel can hide any colour, which texture filtering would blend in. The
// border gets white in its place, still with alpha 0.
QRgb edgeColour(QRgb pixel) {
    return qAlpha(pixel) == 0 ? kTransparentWhite : pixel;
}

QRgb average(QRgb a, QRgb b) {
    return qRgba((qRed(a) + qRed(b)) / 2, (qGreen(a) + qGreen(b)) / 2, (qBlue(a) + qBlue(b)) / 2,
                 (qAlpha(a) + qAlpha(b)) / 2);
}

QRgb* rowOf(QImage& picture, int y) {
    return reinterpret_cast<QRgb*>(picture.scanLine(y));
}

const QRgb* rowOf(const QImage& picture, int y) {
    return reinterpret_cast<const QRgb*>(picture.constScanLine(y));
}

/// Fills the corners of the rows from `firstRow` on from the strips beside them; `sideRow` is the nearest inner row.
void fillCorners(QImage& picture, int border, int firstRow, int sideRow) {
    const int last = picture.width() - 1;
    const QRgb left = average(rowOf(picture, firstRow)[border], rowOf(picture, sideRow)[0]);
    const QRgb right = average(rowOf(picture, firstRow)[last - border], rowOf(picture, sideRow)[last]);
    for (int y = firstRow; y < firstRow + border; ++y) {
        std::fill_n(rowOf(picture, y), border, left);
        std::fill_n(rowOf(picture, y) + picture.width() - border, border, right);
    }
}

/// Qt scrambles such a file when it has a colour key, here and in every program that would read the base's copy.
bool is16BitRgbPng(const QString& path) {
    // A PNG header has the bit depth at byte 24 and the colour type at byte 25; 16 and 2 stand for
    // 16-bit RGB without alpha. A shorter or unreadable file gives false.
    constexpr int kDepthAndColourType = 24;
    QFile file;
    const QByteArray head = openToRead(file, path) ? file.read(kDepthAndColourType + 2) : QByteArray();
    return head.startsWith("\x89PNG") && head.mid(kDepthAndColourType) == "\x10\x02";
}

/// From the first scan of a JPEG on, only its end mark has these bytes. Before that, a small preview may have its own.
bool hasEndOfJpeg(const QByteArray& bytes) {
    constexpr char kMark = '\xFF';
    constexpr char kScan = '\xDA';
    constexpr int kMarkLength = 2;
    int at = kMarkLength;
    // A segment is a two-byte mark and a big-endian length that counts its own two bytes: FF E0 00
    // 10 at 2 leads to 2 + 2 + 16 = 20. FF FF is padding and moves on by one byte. Going by whole
    // segments passes over the end mark of an embedded preview. A length that points beyond the
    // data makes the search below find nothing.
    while (at + 2 * kMarkLength <= bytes.size() && bytes[at] == kMark && bytes[at + 1] != kScan)
        at += bytes[at + 1] == kMark ? 1 : kMarkLength + qFromBigEndian<quint16>(bytes.constData() + at + kMarkLength);
    return bytes.indexOf("\xFF\xD9", at) >= 0;
}

// A JPEG needs its end mark, a BMP at least as many bytes as its header states, and a GIF its
// closing ';'. Other formats pass without a check.
bool isWhole(const QByteArray& bytes) {
    constexpr int kSizeField = 2;
    constexpr int kAfterSize = 6;
    if (bytes.startsWith("\xFF\xD8"))
        return hasEndOfJpeg(bytes);
    if (bytes.startsWith("BM") && bytes.size() >= kAfterSize)
        return qFromLittleEndian<quint32>(bytes.constData() + kSizeField) <= static_cast<quint32>(bytes.size());
    return !bytes.startsWith("GIF8") || bytes.endsWith(';');
}

} // namespace

Result<QImage> loadPicture(const QString& path) {
    Result<QImage> picture = readPicture(path);
    // This kind of PNG has no alpha channel of its own, so alpha in the decoded picture shows that
    // a colour key was applied.
    if (picture && picture->hasAlphaChannel() && is16BitRgbPng(path))
        return failure("A 16-bit PNG with a transparent colour cannot be read. Save it with an alpha channel.");
    return picture;
}

Result<QImage> loadNewPicture(const QString& path) {
    Result<QImage> picture = loadPicture(path);
    if (picture && !isWhole(readFile(path).valueOr({})))
        return failure("The file is incomplete: its end is missing.");
    return picture;
}

bool isPngOrJpeg(const QString& path) {
    constexpr int kLongestMark = 4;
    QFile file;
    const QByteArray start = openToRead(file, path) ? file.read(kLongestMark) : QByteArray();
    return start.startsWith("\x89PNG") || start.startsWith("\xFF\xD8");
}

bool isWholePngOrJpeg(const QString& path) {
    const QByteArray bytes = readFile(path).valueOr({});
    return bytes.startsWith("\x89PNG") ? bytes.lastIndexOf("IEND") >= 0
                                       : bytes.startsWith("\xFF\xD8") && hasEndOfJpeg(bytes);
}

QSize pictureSize(const QString& path) {
    return tessarine::pictureSize(path);
}

QByteArray encodePicture(const QImage& picture, const QString& fileName) {
    return tessarine::encodePicture(picture, QFileInfo(fileName).suffix().toLatin1());
}

bool isJpegName(const QString& fileName) {
    return fileName.endsWith(".jpg", Qt::CaseInsensitive) || fileName.endsWith(".jpeg", Qt::CaseInsensitive);
}

QString pictureIconName(const QString& fileName) {
    if (isJpegName(fileName))
        return "image-jpg";
    return fileName.endsWith(".png", Qt::CaseInsensitive) ? "image-png" : "image";
}

QRect opaqueBounds(const QImage& picture) {
    if (!picture.hasAlphaChannel())
        return picture.rect();
    const QImage pixels = picture.convertToFormat(QImage::Format_ARGB32);
    QRect bounds;
    for (int y = 0; y < pixels.height(); ++y) {
        const QRgb* row = rowOf(pixels, y);
        // left and end close in from both sides and meet in a row that is fully transparent, which
        // then adds nothing. With pixels 2 to 6 visible in a row of 10, left is 2 and end is 7,
        // which gives a width of 5.
        int left = 0;
        int end = pixels.width();
        while (left < end && qAlpha(row[left]) == 0)
            ++left;
        while (left < end && qAlpha(row[end - 1]) == 0)
            --end;
        if (left < end)
            bounds |= QRect(left, y, end - left, 1);
    }
    return bounds;
}

QImage withBorder(const QImage& picture, int border) {
    if (border <= 0)
        return picture;
    const QImage inner = picture.convertToFormat(QImage::Format_ARGB32);
    const int width = inner.width();
    const int height = inner.height();
    QImage framed(width + 2 * border, height + 2 * border, QImage::Format_ARGB32);
    framed.fill(0U);
    // An empty picture has no edge pixels to repeat, and a frame that could not be allocated has
    // no rows to write.
    if (inner.isNull() || framed.isNull())
        return framed;

    for (int y = 0; y < height; ++y) {
        const QRgb* source = rowOf(inner, y);
        QRgb* target = rowOf(framed, border + y);
        std::fill_n(target, border, edgeColour(source[0]));
        std::copy_n(source, width, target + border);
        std::fill_n(target + border + width, border, edgeColour(source[width - 1]));
    }
    const QRgb* top = rowOf(inner, 0);
    const QRgb* bottom = rowOf(inner, height - 1);
    for (int y = 0; y < border; ++y) {
        std::transform(top, top + width, rowOf(framed, y) + border, edgeColour);
        std::transform(bottom, bottom + width, rowOf(framed, border + height + y) + border, edgeColour);
    }
    // Corners come last, since they average the finished strips next to them. With a border of 2
    // and a height of 5, the top corners fill rows 0 and 1 from rows 0 and 2, the bottom ones rows
    // 7 and 8 from rows 7 and 6.
    fillCorners(framed, border, 0, border);
    fillCorners(framed, border, border + height, border + height - 1);
    return framed;
}

} // namespace tessarine::assets
