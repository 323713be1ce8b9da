#include "common/ui/Windows.h"

#include <QByteArray>

namespace tessarine {

void allowRunningWithoutDisplay() {
    if (qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
}

} // namespace tessarine
