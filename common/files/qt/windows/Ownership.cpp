/*
 * Answers both questions about owners with yes without a look at the file, and takes the account's
 * name from the environment.
 */
#include "common/files/qt/Ownership.h"

namespace tessarine {

bool belongsToThisUser(const QFileInfo&) {
    return true;
}

bool onlyThisUserWrites(const QFileInfo&) {
    return true;
}

QString accountTag() {
    return qEnvironmentVariable("USERNAME");
}

} // namespace tessarine
