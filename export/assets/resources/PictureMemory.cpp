/*
 * Limits the pictures held in memory at once through one semaphore of 256 megabytes that all
 * threads share.
 */
#include "export/assets/resources/PictureMemory.h"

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

// Counts four bytes a pixel in whole megabytes: 4096 x 4096 takes 64. Without the upper limit a
// larger picture would wait forever.
PictureMemory::PictureMemory(QSize size)
    : m_megabytes(static_cast<int>(std::clamp<qint64>(pixelsOf(size) * 4 >> 20, 0, kMegabytes))) {
    freeMegabytes().acquire(m_megabytes);
}

PictureMemory::~PictureMemory() {
    freeMegabytes().release(m_megabytes);
}

} // namespace tessarine::exporting
