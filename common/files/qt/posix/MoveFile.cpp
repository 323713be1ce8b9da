#include "common/files/qt/Entries.h"

#include <QFile>

namespace tessarine {

bool moveFile(const QString& source, const QString& target) {
    return QFile::rename(source, target);
}

} // namespace tessarine
