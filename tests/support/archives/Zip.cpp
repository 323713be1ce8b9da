/*
 * Builds zip archives and PNG pictures in memory and returns their bytes.
 */
#include "tests/support/archives/Zip.h"

#include <QBuffer>
#include <QImage>
#include <quazip5/quazip.h>
#include <quazip5/quazipfile.h>

namespace tessarine::test {

QByteArray zipOf(const ZipEntries& entries) {
    QBuffer buffer;
    QuaZip zip(&buffer);
    zip.open(QuaZip::mdCreate);
    for (const auto& [name, bytes] : entries) {
        // Its destructor closes the entry at the end of the turn, before the next one opens.
        QuaZipFile entry(&zip);
        entry.open(QIODevice::WriteOnly, QuaZipNewInfo(name));
        entry.write(bytes);
    }
    // Closing writes the central directory, without which the bytes are no readable archive.
    zip.close();
    return buffer.data();
}

QByteArray pngOf(QSize size) {
    QImage picture(size, QImage::Format_ARGB32);
    picture.fill(Qt::yellow);
    QBuffer buffer;
    picture.save(&buffer, "PNG");
    return buffer.data();
}

} // namespace tessarine::test
