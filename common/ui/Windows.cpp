#include "common/ui/Windows.h"

#include "common/environment/Programs.h"
#include "common/ui/Icons.h"

#include <QApplication>
#include <QTextBrowser>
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
    // Shown by Qt itself, since few desktops have a program for Markdown.
    auto* browser = new QTextBrowser(parent);
    browser->setWindowFlag(Qt::Window);
    browser->setAttribute(Qt::WA_DeleteOnClose);
    browser->setWindowTitle(QCoreApplication::translate("Help", "Tessarine Help"));
    browser->setWindowIcon(icon("help"));
    browser->setOpenExternalLinks(true);
    browser->document()->setDocumentMargin(20);
    browser->setSource(QUrl::fromLocalFile(programFolder() + "/docs/" + page), QTextDocument::MarkdownResource);
    browser->resize(980, 720);
    browser->show();
}

} // namespace tessarine
