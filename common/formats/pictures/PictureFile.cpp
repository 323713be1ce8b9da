#include "common/formats/pictures/PictureFile.h"

#include "common/files/qt/PathToOpen.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/PictureLimits.h"

#include <QBuffer>
#include <QImageReader>

namespace tessarine {

namespace {

/// A drawing may show any other file of this machine, and is no picture here.
bool isPicture(QImageReader& reader) {
    reader.setDecideFormatFromContent(true);
    return !reader.format().startsWith("svg");
}

Result<QImage> read(QImageReader& reader) {
    if (!isPicture(reader))
        return failure("The file is a drawing and no picture.");
    const QSize size = reader.size();
    if (isPictureTooLarge(size.width(), size.height())) {
        return failure(QString("The image is too large: %1 x %2 pixels, where a game can show %3 million.")
                           .arg(size.width())
                           .arg(size.height())
                           .arg(kMostPicturePixels / 1'000'000));
    }
    QImage picture = reader.read();
    if (picture.isNull())
        return failure("The file cannot be read as an image: " + reader.errorString());
    return picture;
}

} // namespace

Result<QImage> readPicture(const QString& path) {
    const Result<QString> real = pathToOpen(path);
    if (!real)
        return real.failure();
    QImageReader reader(*real);
    return read(reader);
}

Result<QImage> decodePicture(const QByteArray& bytes) {
    QBuffer buffer;
    buffer.setData(bytes);
    QImageReader reader(&buffer);
    return read(reader);
}

QSize pictureSize(const QString& path) {
    const Result<QString> real = pathToOpen(path);
    QImageReader reader(real.valueOr({}));
    return real && isPicture(reader) ? reader.size() : QSize();
}

} // namespace tessarine
