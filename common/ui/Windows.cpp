#include "common/ui/Windows.h"

#include "common/ui/HelpBrowser.h"

#include <QApplication>
#include <QWidget>

namespace tessarine {

void bringToFront(QWidget& window) {
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized);
    window.show();
    window.raise();
    window.activateWindow();
}

bool isUnattended() {
    return QGuiApplication::platformName() == "offscreen";
}

void allowRunningWithoutDisplay() {
#if defined(Q_OS_UNIX) && !defined(Q_OS_MACOS)
    if (qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
#endif
}

void openHelpPage(const QString& page, QWidget* parent) {
    auto* browser = new HelpBrowser(parent);
    browser->setAttribute(Qt::WA_DeleteOnClose);
    browser->showPage(page);
    browser->show();
}

} // namespace tessarine
