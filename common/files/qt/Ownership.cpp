#include "common/files/qt/Ownership.h"

#ifndef Q_OS_WIN
#include <sys/stat.h>
#include <unistd.h>
#endif

namespace tessarine {

namespace {

/// As `QFileInfo::ownerId` gives it, which on Windows is the same for every file.
uint thisUser() {
#ifdef Q_OS_WIN
    return static_cast<uint>(-2);
#else
    return geteuid();
#endif
}

} // namespace

bool belongsToThisUser(const QFileInfo& file) {
    return file.ownerId() == thisUser();
}

bool onlyThisUserWrites(const QFileInfo& file) {
#ifndef Q_OS_WIN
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
    if (!file.isRoot())
        return onlyThisUserWrites(QFileInfo(file.absolutePath()));
#endif
    return true;
}

QString accountTag() {
    return QString::number(thisUser());
}

} // namespace tessarine
