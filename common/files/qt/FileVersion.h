#pragma once

#include "common/files/qt/FileStamp.h"

namespace tessarine {

/// What a file held when this program last read or wrote it, and the one judge of whether somebody else has written it
/// since. A network folder repeats old times and sizes for a while, and some disks keep whole seconds. So these may
/// tell that a file has changed, but never that it has not.
class FileVersion {
public:
    /// Of a file that is not there.
    FileVersion() = default;

    /// As the file is now. One that cannot be read counts as missing.
    [[nodiscard]] static FileVersion of(const QString& path);
    /// Of a file that is there, and that this program has yet to read.
    [[nodiscard]] static FileVersion unknown();
    /// Of a file that this program has just written.
    [[nodiscard]] static FileVersion ofWritten(const QString& path, const QByteArray& content);

    [[nodiscard]] bool exists() const { return m_stamp.first != std::filesystem::file_time_type(); }

    /// Enough for a look in passing: what it misses shows a while later.
    [[nodiscard]] bool seemsOutdated(const QString& path) const { return fileStampOf(path) != m_stamp; }
    /// Reads the file. To be asked with the file locked, before anything is built on what it held or put in its place.
    [[nodiscard]] bool isOutdated(const QString& path) const { return !of(path).hasContentOf(*this); }
    [[nodiscard]] bool hasContentOf(const FileVersion& other) const {
        return exists() == other.exists() && m_stamp.second == other.m_stamp.second && m_hash == other.m_hash;
    }

private:
    friend Result<QByteArray> readFile(const QString& path, FileVersion& version);

    FileStamp m_stamp;
    uint m_hash = 0;
};

/// Also tells which version of the file that is; a failure leaves it alone.
Result<QByteArray> readFile(const QString& path, FileVersion& version);

} // namespace tessarine
