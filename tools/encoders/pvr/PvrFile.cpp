/*
 * Writes and reads PVR files in memory. Encoding first brings the picture to RGBA8888, then joins
 * a fixed header to compressed blocks, the pixels as they are, or their red bytes. Decoding takes
 * back the two uncompressed forms, checking the header and the file's length before it touches a
 * pixel. Both directions are little-endian and share the format constants.
 */
#include "tools/encoders/pvr/PvrFile.h"

#include "common/files/qt/QtFiles.h"

#include <QDataStream>
#include <QThreadPool>
#include <squish.h>

#include <algorithm>
#include <array>

namespace tessarine::encoders {

namespace {

constexpr quint32 kMagic = 0x03525650;
constexpr int kHeaderSize = 52;
constexpr int kBlockSide = 4;
constexpr int kBc3BlockSize = 16;

// An uncompressed format is named by its channels' letters in the low half and their bits in the high half.
constexpr quint64 kBc3 = 11;
// Little-endian order puts the low half first, as the bytes 72 67 62 61, which are the letters r,
// g, b and a. The high half then gives 8 bits to each.
constexpr quint64 kRgba8888 = 0x08080808'61626772;
constexpr quint64 kRed8 = 0x00000008'00000072;

// The widths of the fields matter: 4 + 4 + 8 + 4 + 4 + 4 + 4 + 16 + 4 bytes make the 52 of
// kHeaderSize, where the decoder starts counting. Height goes before width.
QByteArray header(quint64 pixelFormat, QSize size) {
    constexpr quint32 kNone = 0;
    constexpr quint32 kOne = 1;
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    out.setByteOrder(QDataStream::LittleEndian);
    out << kMagic << kNone << pixelFormat; // flags
    out << kNone << kNone;                 // colour space and channel type
    out << size.height() << size.width();
    out << kOne << kOne << kOne << kOne; // depth, surfaces, faces and mip levels
    out << kNone;                        // size of the metadata
    return bytes;
}

QByteArray redChannel(const QByteArray& rgba) {
    QByteArray red(rgba.size() / 4, Qt::Uninitialized);
    for (int i = 0; i < red.size(); ++i)
        red[i] = rgba[i * 4];
    return red;
}

/// The row of blocks whose first line of pixels is `top`.
void encodeBc3Row(const QImage& rgba, int top, squish::u8* blocks) {
    for (int left = 0; left < rgba.width(); left += kBlockSide, blocks += kBc3BlockSize) {
        std::array<squish::u8, kBlockSide * kBlockSide * 4> pixels{};
        int inside = 0;
        for (int i = 0; i < kBlockSide * kBlockSide; ++i) {
            const QPoint at(left + i % kBlockSide, top + i / kBlockSide);
            // Blocks at the right and bottom edges may reach past the picture. With a width of 6,
            // the second block has two real columns, so each full row sets bits 0011 and the mask
            // is 0x3333; the encoder ignores the other pixels.
            if (!rgba.valid(at))
                continue;
            std::copy_n(rgba.constScanLine(at.y()) + at.x() * 4, 4, &pixels[i * 4]);
            inside |= 1 << i;
        }
        squish::CompressMasked(pixels.data(), inside, blocks, squish::kDxt5);
    }
}

/// The library would give each core a fixed part of the page, though the empty parts take no time.
QByteArray bc3Blocks(const QImage& rgba) {
    // The size counts whole blocks: a width of 6 takes two, so 32 bytes for each row of blocks.
    QByteArray blocks(squish::GetStorageRequirements(rgba.width(), rgba.height(), squish::kDxt5), Qt::Uninitialized);
    const int rowSize = squish::GetStorageRequirements(rgba.width(), kBlockSide, squish::kDxt5);
    auto* row = reinterpret_cast<squish::u8*>(blocks.data());
    QThreadPool cores;
    // `top` and `row` are captured by value because the loop moves them on while tasks run. Each
    // task writes its own `rowSize` bytes, so no lock is needed.
    for (int top = 0; top < rgba.height(); top += kBlockSide, row += rowSize)
        cores.start([&rgba, top, row] { encodeBc3Row(rgba, top, row); });
    // The tasks use `rgba` and the buffer of `blocks`, so all must end before either goes away.
    cores.waitForDone();
    return blocks;
}

} // namespace

Result<QByteArray> encodePvr(const QImage& picture, const QString& format) {
    const QImage rgba = picture.convertToFormat(QImage::Format_RGBA8888);
    // Borrows the pixels of `rgba` without copying; joining them to a header below makes the copy
    // that is returned. Four bytes a pixel leave no padding between rows.
    const auto pixels =
        QByteArray::fromRawData(reinterpret_cast<const char*>(rgba.constBits()), static_cast<int>(rgba.sizeInBytes()));
    if (format == "BC3")
        return header(kBc3, rgba.size()) + bc3Blocks(rgba);
    if (format == "r8g8b8a8")
        return header(kRgba8888, rgba.size()) + pixels;
    if (format == "r8")
        return header(kRed8, rgba.size()) + redChannel(pixels);
    return failure("The format " + format +
                   " needs PVRTexToolCL of Imagination Technologies: install it in place of this program.");
}

// Reading past the end yields zeros, so a file cut off before its width fails the first check.
QImage decodeUncompressedPvr(const QByteArray& file) {
    QDataStream in(file);
    in.setByteOrder(QDataStream::LittleEndian);
    quint32 magic = 0, ignored = 0, metadataSize = 0;
    quint64 pixelFormat = 0;
    qint32 height = 0, width = 0;
    in >> magic >> ignored >> pixelFormat >> ignored >> ignored >> height >> width;
    in >> ignored >> ignored >> ignored >> ignored >> metadataSize;
    if (magic != kMagic || (pixelFormat != kRgba8888 && pixelFormat != kRed8) || width <= 0 || height <= 0)
        return {};

    const int pixelSize = pixelFormat == kRed8 ? 1 : 4;
    const qint64 start = qint64{kHeaderSize} + metadataSize;
    // Dividing avoids the overflow that multiplying large sizes could cause. For 10 by 3 RGBA
    // pixels, 119 bytes give 119 / 4 / 10 = 2 rows, fewer than 3, and the file is refused.
    if ((file.size() - start) / pixelSize / width < height)
        return {};
    // The row length is passed because one-byte rows need not fill QImage's usual multiple of
    // four. copy() gives the result its own pixels, as the wrapped ones belong to `file`.
    return QImage(reinterpret_cast<const uchar*>(file.constData()) + start, width, height, width * pixelSize,
                  pixelFormat == kRed8 ? QImage::Format_Grayscale8 : QImage::Format_RGBA8888)
        .copy();
}

} // namespace tessarine::encoders
