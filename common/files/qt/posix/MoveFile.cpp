/*
 * Leaves the work to Qt, whose `rename` refuses a target that exists.
 */
#include "common/files/qt/MoveFile.h"

#include <QFile>

namespace tessarine {

bool renameUnlessTaken(const QString& source, const QString& target) {
    return QFile::rename(source, target);
}

} // namespace tessarine
