#include "common/files/qt/PathToOpen.h"

#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine {

Result<QString> pathToOpen(const QString& path) {
    const Result<std::filesystem::path> real = pathToOpen("read", toPath(path));
    return real ? Result<QString>(fromPath(*real)) : real.failure();
}

} // namespace tessarine
