/*
 * Moves a file by the system's own call, made through `tryPatiently`.
 */
#include "common/files/qt/MoveFile.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/windows/Patience.h"

namespace tessarine {

bool renameUnlessTaken(const QString& source, const QString& target) {
    const std::filesystem::path place = toPath(target);
    const std::wstring from = systemPath(toPath(source));
    const std::wstring to = systemPath(place);
    // Without `MOVEFILE_REPLACE_EXISTING` a taken target makes the move fail. `tryPatiently`
    // returns an error, so none means success.
    return !tryPatiently(place, [&] { return MoveFileExW(from.c_str(), to.c_str(), MOVEFILE_COPY_ALLOWED) != 0; });
}

} // namespace tessarine
