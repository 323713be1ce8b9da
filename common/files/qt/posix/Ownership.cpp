#include "common/files/qt/Ownership.h"

#include <sys/stat.h>
#include <unistd.h>

namespace tessarine {

bool belongsToThisUser(const QFileInfo& file) {
    return file.ownerId() == geteuid();
}

bool onlyThisUserWrites(const QFileInfo& file) {
    constexpr uint kRoot = 0;
    if (!belongsToThisUser(file) && file.ownerId() != kRoot)
        return false;
    // Many systems give each user a group of the same name, with nobody else in it.
    const bool sharesGroup = file.permission(QFile::WriteGroup) && file.group() != file.owner();
    if (sharesGroup || file.permission(QFile::WriteOther)) {
        // In a folder such as /tmp everybody may add files, but not replace those of others.
        struct stat status {};
        const bool isSticky = stat(QFile::encodeName(file.filePath()), &status) == 0 && (status.st_mode & S_ISVTX) != 0;
        if (!file.isDir() || !isSticky)
            return false;
    }
    return file.isRoot() || onlyThisUserWrites(QFileInfo(file.absolutePath()));
}

QString accountTag() {
    return QString::number(geteuid());
}

} // namespace tessarine
