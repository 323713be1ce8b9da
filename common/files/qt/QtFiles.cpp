/*
 * Offers the file operations on standard paths to callers with `QString`. Functions such as
 * `copyFile` only convert their arguments with `toPath`, by way of UTF-8, and return what the
 * overload of the same name tells. Others do work of their own: `readFile` fills a `QByteArray`
 * directly, `writeFile` goes through an `AtomicFile`, and `storedNames` gives files with
 * `kReplacedEnding` their plain names back.
 */
#include "common/files/qt/QtFiles.h"

#include "common/files/Entries.h"
#include "common/files/LargestFile.h"
#include "common/files/ResolvedPath.h"

#include <QDir>

#include <cerrno>
#include <string_view>

namespace tessarine {

std::filesystem::path toPath(const QString& path) {
    return pathFromUtf8(path.toStdString());
}

QString fromPath(const std::filesystem::path& path) {
    return QString::fromStdString(pathToUtf8(path));
}

bool isStored(const QString& path) {
    // The second check runs only for a file that Qt does not find under its own name.
    return QFileInfo::exists(path) || isStored(toPath(path));
}

QStringList storedNames(const QString& folder, const QString& pattern) {
    QStringList names = QDir(folder).entryList({pattern, pattern + kReplacedEnding}, QDir::Files);
    for (QString& name : names) {
        if (name.endsWith(kReplacedEnding))
            name.chop(static_cast<int>(std::string_view(kReplacedEnding).size()));
    }
    // A file that is there both with and without the ending has now given the same name twice.
    names.removeDuplicates();
    return names;
}

Result<QByteArray> readFile(const QString& path) {
    const Result<OpenFile> file = openToRead("read", toPath(path));
    if (!file)
        return file.failure();
    const auto failed = [&](std::error_code error) { return fileFailure("read", toPath(path), error); };
    // Read in place, a large file is not held twice. With room for one more byte, its end shows at once.
    qint64 room = static_cast<qint64>(sizeOfOpen(file->get())) + 1;
    QByteArray content;
    for (int length = 0;;) {
        // Checked anew after each growth, so that a file without end fails instead of being read
        // forever.
        if (room > kLargestFile)
            return failed(std::make_error_code(std::errc::file_too_large));
        content.resize(static_cast<int>(room));
        length += static_cast<int>(
            std::fread(content.data() + length, 1, static_cast<std::size_t>(room - length), file->get()));
        if (std::ferror(file->get()))
            return failed({errno, std::generic_category()});
        // A file of 10 bytes gets room for 11. If 10 arrive, the gap shows the end; if all 11 are
        // filled, there may be more, and the loop goes on behind them.
        if (length < room) {
            content.truncate(length);
            return content;
        }
        // It has grown meanwhile, or is one of the system's, which tell no size.
        constexpr int kPiece = 64 * 1024;
        room += kPiece;
    }
}

Status writeFile(const QString& path, const QByteArray& bytes, Durability durability,
                 const BeforeReplacing& mayReplace) {
    AtomicFile file(toPath(path), durability);
    file.write({bytes.constData(), static_cast<std::size_t>(bytes.size())});
    // The status is that of `commit`, which also gets `mayReplace`; `write` reports nothing here.
    return file.commit(mayReplace);
}

Status copyFile(const QString& source, const QString& target, IfExists ifExists, Durability durability) {
    return copyFile(toPath(source), toPath(target), ifExists, durability);
}

Status makeFolder(const QString& folder) {
    return makeFolder(toPath(folder));
}

Status copyFolder(const QString& source, const QString& target, IfExists ifExists) {
    return copyFolder(toPath(source), toPath(target), ifExists);
}

Status removeFolder(const QString& folder) {
    return removeFolder(toPath(folder));
}

Status removeEmptyFolders(const QString& folder) {
    return removeEmptyFolders(toPath(folder));
}

std::optional<QString> containedPath(const QString& folder, const QString& name) {
    const auto path = containedPath(toPath(folder), name.toStdString());
    return path ? std::optional(fromPath(*path)) : std::nullopt;
}

bool isPlainName(const QString& name) {
    return isPlainName(name.toStdString());
}

bool isWithinFolder(const QString& folder, const QString& path) {
    return isWithinFolder(toPath(folder), toPath(path));
}

QString replaceSuffix(const QString& fileName, const QString& suffix) {
    const int dot = fileName.lastIndexOf('.');
    // Only a dot behind the last slash starts a suffix: with "png", "a.tar.gz" gives "a.tar.png",
    // but "maps.old/pic" gives "maps.old/pic.png". Without dot and slash both searches give -1,
    // and the whole name is the stem.
    const QString stem = dot > fileName.lastIndexOf('/') ? fileName.left(dot) : fileName;
    return suffix.startsWith('.') ? stem + suffix : stem + '.' + suffix;
}

} // namespace tessarine
