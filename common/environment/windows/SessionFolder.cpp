#include "common/environment/SessionFolder.h"

#include <QStandardPaths>

namespace tessarine {

QString sessionDir() {
    // The runtime location is the user's home here, in plain sight.
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/tessarine/";
}

} // namespace tessarine
