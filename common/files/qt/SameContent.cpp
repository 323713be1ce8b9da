/*
 * Compares the sizes first and then the bytes in pieces of 64 KiB, so neither file is held as a
 * whole.
 */
#include "common/files/qt/SameContent.h"

#include "common/files/qt/OpenToRead.h"

#include <QFileInfo>

namespace tessarine {

bool haveSameContent(const QString& first, const QString& second) {
    constexpr qint64 kChunk = 1 << 16;
    const qint64 size = QFileInfo(first).size();
    if (size != QFileInfo(second).size())
        return false;
    QFile one;
    QFile other;
    // Two files of size 0 are equal without being opened, which a missing one could not be.
    if (size > 0 && (!openToRead(one, first) || !openToRead(other, second)))
        return false;
    for (qint64 compared = 0; compared < size;) {
        const QByteArray bytes = one.read(kChunk);
        // Nothing read before `size` is reached means an error or a file that has shrunk; without
        // this check the loop would not end.
        if (bytes.isEmpty() || bytes != other.read(kChunk))
            return false;
        compared += bytes.size();
    }
    return true;
}

} // namespace tessarine
