#pragma once

#include "common/files/qt/FileStamp.h"

#include <QString>

namespace tessarine {

/// What a file held when this program last read or wrote it.
struct KnownFile {
    /// As the file is now.
    [[nodiscard]] static KnownFile of(const QString& path);

    /// Whether somebody else has written the file since. One that is gone is no change.
    [[nodiscard]] bool isOutdated() const;

    QString path;
    FileStamp stamp;
    uint hash = 0;
};

} // namespace tessarine
