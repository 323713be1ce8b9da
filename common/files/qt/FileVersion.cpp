/*
 * Describes a file's state by a stamp of write time and size and by a hash of its content. Reading
 * and hashing go through `readSettled`, which pairs the content with a stamp taken after the read.
 */
#include "common/files/qt/FileVersion.h"

#include "common/files/qt/OpenToRead.h"

#include <algorithm>

namespace tessarine {

namespace {

constexpr int kPieceSize = 64 * 1024;

// Must cut the content as `hashOfFile` does, each hash seeding the next, or equal content would
// give different hashes. 150,000 bytes make pieces of 65,536, 65,536 and 18,928.
uint hashOf(const QByteArray& content) {
    uint hash = 0;
    for (int start = 0; start < content.size(); start += kPieceSize) {
        const int size = std::min(kPieceSize, content.size() - start);
        hash = qHash(QByteArray::fromRawData(content.constData() + start, size), hash);
    }
    return hash;
}

/// Never holds a large file as a whole.
Result<uint> hashOfFile(const QString& path) {
    QFile file;
    if (const Status opened = openToRead(file, path); !opened)
        return opened.failure();
    uint hash = 0;
    for (QByteArray piece = file.read(kPieceSize); !piece.isEmpty(); piece = file.read(kPieceSize))
        hash = qHash(piece, hash);
    return hash;
}

/// Reads until the file has held still. Only a read to its end makes a network folder learn of a colleague's write, and
/// may itself have been cut to the former length.
template <typename Read>
auto readSettled(const QString& path, FileStamp& stamp, const Read& read) {
    constexpr int kAttempts = 5;
    stamp = fileStampOf(path);
    for (int attempt = 1;; ++attempt) {
        auto content = read(path);
        // `former` is the stamp from before the read, `stamp` the one after it. If they differ,
        // the content is read again; the fifth read is returned even then.
        const FileStamp former = std::exchange(stamp, fileStampOf(path));
        if (stamp == former || attempt == kAttempts)
            return content;
    }
}

} // namespace

FileVersion FileVersion::of(const QString& path) {
    FileVersion version;
    const Result<uint> hash = readSettled(path, version.m_stamp, hashOfFile);
    if (!hash)
        return {};
    version.m_hash = *hash;
    return version;
}

FileVersion FileVersion::unknown() {
    FileVersion version;
    // No real file has a size of -1, so this stamp equals none that `fileStampOf` gives.
    version.m_stamp = {std::filesystem::file_time_type::min(), -1};
    return version;
}

FileVersion FileVersion::ofWritten(const QString& path, const QByteArray& content) {
    FileVersion version;
    // The size is that of the content, not of the disk, so a different length written by somebody
    // else since then shows.
    version.m_stamp = {fileStampOf(path).first, content.size()};
    version.m_hash = hashOf(content);
    return version;
}

Result<QByteArray> readFile(const QString& path, FileVersion& version) {
    FileStamp stamp;
    Result<QByteArray> content =
        readSettled(path, stamp, [](const QString& settled) -> Result<QByteArray> { return readFile(settled); });
    // On failure the caller's `version` keeps its former value.
    if (content) {
        version.m_stamp = stamp;
        version.m_hash = hashOf(*content);
    }
    return content;
}

} // namespace tessarine
