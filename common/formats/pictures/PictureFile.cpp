/*
 * Turns picture files or bytes into images and back, and tells a file's size without decoding it.
 * Both ways of reading end in one routine that checks the format, then the size, and decodes only
 * after that. Reads by path also note that path per thread for as long as they last, so that a
 * message handler can ask for it.
 */
#include "common/formats/pictures/PictureFile.h"

#include "common/files/qt/OpenToRead.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/PictureLimits.h"

#include <QBuffer>
#include <QFile>
#include <QImageReader>
#include <QScopedValueRollback>

namespace tessarine {

namespace {

// Points at the caller's own string, so it may be set only while that call runs.
thread_local const QString* currentFile = nullptr;

/// A drawing may show any other file of this machine, and some desktops have PostScript drawn by another program.
bool isPicture(QImageReader& reader) {
    static const QList<QByteArray> kFormats{"png", "jpg", "jpeg", "bmp", "gif", "tga", "tif", "tiff", "webp"};
    // Content decides, so a PNG named "a.jpg" is read as a PNG. Unknown content yields an empty
    // format, which the list lacks.
    reader.setDecideFormatFromContent(true);
    return kFormats.contains(reader.format());
}

Result<QImage> read(QImageReader& reader) {
    if (!isPicture(reader))
        return failure("The file is no picture that a game can show.");
    if (const Status fits = checkPictureSize(reader.size(), "The image"); !fits)
        return fits.failure();
    QImage picture = reader.read();
    if (picture.isNull())
        return failure("The file cannot be read as an image: " + reader.errorString());
    return picture;
}

} // namespace

Status checkPictureSize(QSize size, const QString& picture) {
    if (!isPictureTooLarge(size.width(), size.height()))
        return {};
    return failure(QString("%1 is too large: %2 x %3 pixels. A game can show %4 million, and %5 on a side.")
                       .arg(picture, QString::number(size.width()), QString::number(size.height()),
                            QString::number(kMostPicturePixels / 1'000'000), QString::number(kLongestPictureSide)));
}

QString pictureBeingRead() {
    return currentFile ? *currentFile : QString();
}

Result<QImage> readPicture(const QString& path) {
    // Puts the earlier value back on each way out, the early return included.
    const QScopedValueRollback naming(currentFile, &path);
    // By the name alone, it would look for other endings beside a file that is missing.
    QFile file;
    if (const Status opened = openToRead(file, path); !opened)
        return opened.failure();
    QImageReader reader(&file);
    return read(reader);
}

Result<QImage> decodePicture(const QByteArray& bytes) {
    QBuffer buffer;
    buffer.setData(bytes);
    QImageReader reader(&buffer);
    return read(reader);
}

QByteArray encodePicture(QImage picture, const QByteArray& format, int quality) {
    // Qt gives a picture without a resolution that of this machine's screen, and would note it in the file.
    constexpr int kUsualDotsPerMeter = 3780;
    // A fresh image carries the default resolution. Equal values therefore count as none set, and
    // 3780 dots per meter, about 96 per inch, replace them.
    const QImage plain(1, 1, picture.format());
    if (picture.dotsPerMeterX() == plain.dotsPerMeterX() && picture.dotsPerMeterY() == plain.dotsPerMeterY()) {
        picture.setDotsPerMeterX(kUsualDotsPerMeter);
        picture.setDotsPerMeterY(kUsualDotsPerMeter);
    }
    QBuffer encoded;
    return picture.save(&encoded, format.constData(), quality) ? encoded.data() : QByteArray();
}

QSize pictureSize(const QString& path, QByteArray* format) {
    const QScopedValueRollback naming(currentFile, &path);
    QFile file;
    if (!openToRead(file, path))
        return {};
    QImageReader reader(&file);
    const QSize size = isPicture(reader) ? reader.size() : QSize();
    // Told even when the format is refused and the size invalid. Only a file that cannot be opened
    // leaves it untouched.
    if (format)
        *format = reader.format();
    return size;
}

} // namespace tessarine
