#include "common/environment/SessionFolder.h"

#include <QStandardPaths>

namespace tessarine {

QString sessionDir() {
    // Emptied when the machine starts, as the numbers of processes begin anew.
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/tessarine/";
}

} // namespace tessarine
