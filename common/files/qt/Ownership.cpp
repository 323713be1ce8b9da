#include "common/files/qt/Ownership.h"

#ifndef Q_OS_WIN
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

bool belongsToRoot(const QFileInfo& file) {
    return file.ownerId() == 0;
}

QString accountTag() {
    return QString::number(thisUser());
}

} // namespace tessarine
