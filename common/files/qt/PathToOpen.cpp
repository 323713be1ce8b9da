/*
 * Turns a path into the one to open, and opens a file by it. Both functions ask the `pathToOpen`
 * for standard paths first; `openToRead` then opens what that gave, not the path it was called
 * with, and leaves closing to the `QFile`.
 */
#include "common/files/qt/PathToOpen.h"

#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/QtFiles.h"

#include <QFile>

namespace tessarine {

Result<QString> pathToOpen(const QString& path) {
    const Result<std::filesystem::path> real = pathToOpen("read", toPath(path));
    return real ? Result<QString>(fromPath(*real)) : real.failure();
}

Status openToRead(QFile& file, const QString& path) {
    const Result<std::filesystem::path> real = pathToOpen("read", toPath(path));
    if (!real)
        return real.failure();
    std::error_code error;
    OpenFile opened = openResolved(*real, error);
    // The failure names the path that the caller knows, not the resolved one.
    if (!opened)
        return fileFailure("read", toPath(path), error);
    file.open(opened.release(), QIODevice::ReadOnly | QIODevice::Unbuffered, QFileDevice::AutoCloseHandle);
    return {};
}

} // namespace tessarine
