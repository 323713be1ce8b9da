#pragma once

#include <QDateTime>
#include <QFileInfo>

#include <utility>

namespace tessarine {

/// Differs once a program has written the file again.
using FileStamp = std::pair<QDateTime, qint64>;

[[nodiscard]] inline FileStamp fileStampOf(const QString& path) {
    const QFileInfo file(path);
    return {file.lastModified(), file.size()};
}

} // namespace tessarine
