#include "common/files/qt/KnownFile.h"

#include "common/files/qt/PathToOpen.h"

#include <QFile>

#include <optional>

namespace tessarine {

namespace {

/// Nothing for a file that cannot be read. A large one is never held as a whole.
std::optional<uint> hashOf(const QString& path) {
    constexpr int kPieceSize = 64 * 1024;
    QFile file(pathToOpen(path).valueOr({}));
    if (!file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        return std::nullopt;
    uint hash = 0;
    for (QByteArray piece = file.read(kPieceSize); !piece.isEmpty(); piece = file.read(kPieceSize))
        hash = qHash(piece, hash);
    return hash;
}

} // namespace

KnownFile KnownFile::of(const QString& path) {
    // The stamp comes first, so that what is written meanwhile counts as a change.
    const FileStamp stamp = fileStampOf(path);
    return {path, stamp, hashOf(path).value_or(0)};
}

bool KnownFile::isOutdated() const {
    // A network folder may date a file anew by itself.
    return fileStampOf(path) != stamp && hashOf(path).value_or(hash) != hash;
}

} // namespace tessarine
