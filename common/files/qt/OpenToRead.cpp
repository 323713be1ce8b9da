/*
 * Has the overload for standard paths open the file, and passes the handle on to the `QFile`.
 */
#include "common/files/qt/OpenToRead.h"

#include "common/files/ResolvedPath.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine {

Status openToRead(QFile& file, const QString& path) {
    Result<OpenFile> opened = openToRead("read", toPath(path));
    if (!opened)
        return opened.failure();
    // `release` gives the handle away, so `AutoCloseHandle` has to make the `QFile` close it.
    file.open(opened->release(), QIODevice::ReadOnly | QIODevice::Unbuffered, QFileDevice::AutoCloseHandle);
    return {};
}

} // namespace tessarine
