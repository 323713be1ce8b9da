#pragma once

#include "common/files/qt/FileVersion.h"

namespace tessarine {

/// A file that this program has read or written, and may write again.
struct KnownFile {
    /// As the file is now.
    [[nodiscard]] static KnownFile of(const QString& path) { return {path, FileVersion::of(path)}; }

    /// Whether somebody else has written the file since. One that is gone is no change.
    [[nodiscard]] bool isOutdated() const {
        const FileVersion now = FileVersion::of(path);
        return now.exists() && !now.hasContentOf(version);
    }

    QString path;
    FileVersion version;
};

} // namespace tessarine
