#include "common/files/qt/VanishedFolder.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"
#include "common/files/qt/QtFiles.h"

#include <QObject>

#include <algorithm>

namespace tessarine {

Status checkNotVanished(const QString& projectFolder) {
    std::error_code error;
    const std::vector<std::filesystem::path> entries = entriesWithin(toPath(projectFolder), error);
    if (error == std::errc::permission_denied)
        return fileFailure("read", toPath(projectFolder), error);
    // The lock of the save that asks is no part of the project. On Windows such a name alone hides nothing.
    if (std::ranges::any_of(entries, [](const auto& entry) { return !pathToUtf8(entry.filename()).starts_with('.'); }))
        return {};
    return failure(QObject::tr("Nothing is left in %1. Has it been renamed or moved, or its disk been disconnected?")
                       .arg(projectFolder));
}

} // namespace tessarine
