#include "common/files/qt/KnownFile.h"

#include "common/files/qt/QtFiles.h"

namespace tessarine {

KnownFile KnownFile::of(const QString& path) {
    // The stamp comes first, so that what is written meanwhile counts as a change.
    const FileStamp stamp = fileStampOf(path);
    return {path, stamp, qHash(readFile(path).valueOr({}))};
}

bool KnownFile::isOutdated() const {
    // A network folder may date a file anew by itself.
    const Result<QByteArray> text = fileStampOf(path) == stamp ? Failure{} : readFile(path);
    return text && qHash(*text) != hash;
}

} // namespace tessarine
