#include "common/files/qt/QtFiles.h"

#include "common/files/LargestFile.h"
#include "common/files/qt/OpenToRead.h"

#include <QFile>

namespace tessarine {

std::filesystem::path toPath(const QString& path) {
    return pathFromUtf8(path.toStdString());
}

QString fromPath(const std::filesystem::path& path) {
    return QString::fromStdString(pathToUtf8(path));
}

Result<QByteArray> readFile(const QString& path) {
    QFile file;
    if (const Status opened = openToRead(file, path); !opened)
        return opened.failure();
    if (file.size() > kLargestFile)
        return fileFailure("read", toPath(path), std::make_error_code(std::errc::file_too_large));
    // Read in place, a large file is not held twice. The plain reader below can tell why a read fails.
    if (QByteArray content = file.readAll(); file.error() == QFile::NoError && !content.isEmpty())
        return content;
    const Result<std::string> bytes = readFile(toPath(path));
    if (!bytes)
        return bytes.failure();
    return QByteArray::fromStdString(*bytes);
}

Status writeFile(const QString& path, const QByteArray& bytes, Durability durability) {
    return writeFile(toPath(path), {bytes.constData(), static_cast<std::size_t>(bytes.size())}, durability);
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
    const QString stem = dot > fileName.lastIndexOf('/') ? fileName.left(dot) : fileName;
    return suffix.startsWith('.') ? stem + suffix : stem + '.' + suffix;
}

} // namespace tessarine
