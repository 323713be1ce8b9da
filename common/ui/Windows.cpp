/*
 * Brings windows to the front, remembers which ones were used, and stores and restores their
 * places. followActiveWindow() must have been called for windowInUse() to know any window: it
 * keeps a list in the order of use, which the other searches from its end. Places are checked
 * against the screens there are now, as these may differ from those of the last run.
 */
#include "common/ui/Windows.h"

#include "common/ui/HelpBrowser.h"

#include <QApplication>
#include <QPointer>
#include <QScreen>
#include <QSettings>
#include <QThread>
#include <QWidget>
#include <QWindow>

#include <algorithm>
#include <iostream>

namespace tessarine {

namespace {

/// The last one to become active comes last.
QList<QPointer<QWidget>>& usedWindows() {
    // A QPointer turns null when its window is deleted, so the list may hold windows it does not
    // own.
    static QList<QPointer<QWidget>> windows;
    return windows;
}

/// Changing the flag makes the window anew, hidden and anywhere.
void setStaysOnTop(QWidget& window, bool onTop, const QByteArray& place) {
    window.setWindowFlag(Qt::WindowStaysOnTopHint, onTop);
    window.restoreGeometry(place);
    window.show();
}

} // namespace

void bringToFront(QWidget& window) {
    // Only this bit is cleared, so a maximized window comes back maximized.
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized);
    window.show();
    window.raise();
    window.activateWindow();
}

void followActiveWindow(const QGuiApplication& application) {
    QObject::connect(&application, &QGuiApplication::focusWindowChanged, [] {
        usedWindows().removeAll(nullptr);
        // There is no active window while another program has the focus, and the order then stays
        // as it was.
        if (QWidget* active = QApplication::activeWindow()) {
            // Taken out before it is added, a window is listed once: after A, B and A again the
            // list is B, A.
            usedWindows().removeAll(active);
            usedWindows() << active;
        }
    });
}

QWidget* windowInUse(QWidget* main) {
    const QList<QPointer<QWidget>>& windows = usedWindows();
    const auto last = std::find_if(windows.crbegin(), windows.crend(),
                                   [](const QWidget* window) { return window && window->isVisible(); });
    return last == windows.crend() ? main : last->data();
}

bool isUserBusy() {
    // The application's own event loop is level 1. A higher level means that something, such as a
    // dialog, runs a loop inside it.
    return QApplication::activeModalWidget() || QApplication::activePopupWidget() ||
           QThread::currentThread()->loopLevel() > 1;
}

void setStaysOnTop(QWidget& window, bool onTop) {
    setStaysOnTop(window, onTop, window.saveGeometry());
}

void comeToFront(QWidget& window) {
    // Asked again in between, the window would not know its new frame yet.
    const QByteArray place = window.saveGeometry();
    // The first pass lifts the window above the others, the second makes it an ordinary one again.
    // One that stayed on top before loses that too.
    for (const bool onTop : {true, false})
        setStaysOnTop(window, onTop, place);
    bringToFront(window);
}

QRect withinScreen(const QWidget& window, QRect wanted) {
    // Room left for the window's frame. On a screen of 1920 x 1040 at 0,0, a wanted 2000 x 500 at
    // 100,800 shrinks to 1908 x 500. The last corner that fits is then 0,500, and the window goes
    // there.
    constexpr QSize kFrame(12, 40);
    const QRect screen = window.screen()->availableGeometry();
    wanted.setSize(wanted.size().boundedTo(screen.size() - kFrame));
    const QPoint last = screen.topLeft() + QPoint(screen.width() - wanted.width(), screen.height() - wanted.height()) -
                        QPoint(kFrame.width(), kFrame.height());
    wanted.moveTopLeft({std::max(screen.left(), std::min(wanted.left(), last.x())),
                        std::max(screen.top(), std::min(wanted.top(), last.y()))});
    return wanted;
}

void storePlace(const QWidget& window, QSettings& store, const QString& prefix) {
    store.setValue(prefix + "size", window.size());
    store.setValue(prefix + "pos", window.pos());
}

void moveToRemembered(QWidget& window, QPoint position) {
    // Whoever can't see the middle of the title bar may have no way to bring the window back.
    constexpr int kInTitleBar = 12;
    // A window 800 wide, remembered at 100,50, is tested at 500,62. If no screen has that point,
    // it stays where it is.
    if (QGuiApplication::screenAt(position + QPoint(window.width() / 2, kInTitleBar)))
        window.move(position);
}

void restorePlace(QWidget& window, const QSettings& store, const QString& prefix) {
    // The size comes first, as moveToRemembered() finds the middle of the title bar from the
    // width.
    if (store.contains(prefix + "size"))
        window.resize(store.value(prefix + "size").toSize());
    if (store.contains(prefix + "pos"))
        moveToRemembered(window, store.value(prefix + "pos").toPoint());
}

bool isUnattended() {
    return QGuiApplication::platformName() == "offscreen";
}

bool canShowWindows() {
    if (isUnattended())
        std::cerr << QCoreApplication::applicationName().toStdString() << " needs a display to show its windows on.\n";
    return !isUnattended();
}

void openHelpPage(const QString& page, QWidget* parent) {
    auto* browser = new HelpBrowser(parent);
    // Each call makes a new browser. Without this, closed ones would pile up until the parent
    // goes, or for good without a parent.
    browser->setAttribute(Qt::WA_DeleteOnClose);
    browser->showPage(page);
    browser->show();
}

} // namespace tessarine
