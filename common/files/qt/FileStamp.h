#pragma once

#include "common/files/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>

#include <utility>

namespace tessarine {

/// Differs once a program has written the file again. For each time that Qt tells, it looks up the time zone.
using FileStamp = std::pair<std::filesystem::file_time_type, qint64>;

[[nodiscard]] inline FileStamp fileStampOf(const QString& path) {
    std::error_code missing;
    const std::filesystem::file_time_type time = writeTimeAt(toPath(path), missing);
    return missing ? FileStamp() : FileStamp(time, QFileInfo(path).size());
}

} // namespace tessarine
