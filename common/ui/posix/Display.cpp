#include "common/ui/Windows.h"

#include <QByteArray>

namespace tessarine {

void prepareForDisplay() {
    // Others, such as "vnc", bring their own.
    const QByteArray platform = qgetenv("QT_QPA_PLATFORM");
    const bool needsDisplay = platform.isEmpty() || platform.contains("xcb") || platform.contains("wayland");
    if (needsDisplay && qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
}

} // namespace tessarine
