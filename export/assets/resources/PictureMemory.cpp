#include "export/assets/resources/PictureMemory.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/PictureLimits.h"

#include <QSemaphore>

#include <algorithm>

namespace tessarine::exporting {

namespace {

constexpr int kMegabytes = 256;

QSemaphore& freeMegabytes() {
    static QSemaphore instance(kMegabytes);
    return instance;
}

qint64 pixelsOf(QSize size) {
    return qint64{size.width()} * size.height();
}

} // namespace

Status checkPictureSize(const QString& path, QSize size) {
    if (!isPictureTooLarge(size.width(), size.height()))
        return {};
    return failure(QString("The picture %1 is too large: %2 x %3 pixels, where a game can show %4 million.")
                       .arg(path)
                       .arg(size.width())
                       .arg(size.height())
                       .arg(kMostPicturePixels / 1'000'000));
}

PictureMemory::PictureMemory(QSize size)
    : m_megabytes(static_cast<int>(std::clamp<qint64>(pixelsOf(size) * 4 >> 20, 0, kMegabytes))) {
    freeMegabytes().acquire(m_megabytes);
}

PictureMemory::~PictureMemory() {
    freeMegabytes().release(m_megabytes);
}

} // namespace tessarine::exporting
