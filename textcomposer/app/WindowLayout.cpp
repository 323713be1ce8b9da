/*
 * Stores the places of the main window and its docks in the settings and applies them at the next
 * start. Defaults are set first and stored values laid over them, so a missing entry leaves the
 * default. Each dock's object name forms its keys, which saving, restoring and resetting must
 * build alike.
 */
#include "textcomposer/app/WindowLayout.h"

#include "common/ui/Windows.h"
#include "textcomposer/app/Settings.h"

#include <QDockWidget>
#include <QMainWindow>

#include <bit>

namespace tessarine::texts {

namespace {

constexpr char kWindowKeys[] = "MainWindow/";
/// Wide enough for the tool bar and the five columns of the table.
constexpr QSize kFirstSize(960, 640);
constexpr QPoint kFirstPosition(200, 200);
constexpr int kDockWidth = 620;
// One height for each dock, in the order in which they were added.
const QList<int> kDockHeights{340, 200};

// The dock "project_dock" thus has keys such as "project_dock_floating".
QString keysOf(const QDockWidget& dock) {
    return dock.objectName() + '_';
}

} // namespace

void WindowLayout::addDock(const QString& name, const QString& title, QWidget* content) {
    auto* dock = new QDockWidget(title, &m_window);
    dock->setObjectName(name);
    dock->setWidget(content);
    m_window.addDockWidget(Qt::RightDockWidgetArea, dock);
    m_docks << dock;
}

void WindowLayout::restoreWindowState() {
    m_window.resizeDocks({m_docks.front()}, {kDockWidth}, Qt::Horizontal);
    m_window.resizeDocks(m_docks, kDockHeights, Qt::Vertical);
    const QRect place = withinScreen(m_window, {kFirstPosition, kFirstSize});
    m_window.resize(place.size());
    m_window.move(place.topLeft());
    restorePlace(m_window, Settings(), kWindowKeys);
    for (QDockWidget* dock : std::as_const(m_docks))
        restoreDock(*dock);
}

void WindowLayout::restoreDock(QDockWidget& dock) {
    const Settings store;
    const QString keys = keysOf(dock);
    // A missing entry reads as 0 and has no bit set, and a value such as 3 names two areas at
    // once; both fail the test for a single bit, and the dock stays where it is.
    const auto area = static_cast<Qt::DockWidgetArea>(store.value(keys + "dockarea").toInt() & Qt::AllDockWidgetAreas);
    if (std::has_single_bit<unsigned>(area) && area != m_window.dockWidgetArea(&dock))
        m_window.addDockWidget(area, &dock);
    // This must come before the size is applied, since that step depends on whether the dock
    // floats.
    dock.setFloating(store.value(keys + "floating").toBool());
    restorePlace(dock, store, keys);
    // A docked widget gets its size from the window.
    if (const QSize size = store.value(keys + "size").toSize(); size.isValid() && !dock.isFloating()) {
        m_window.resizeDocks({&dock}, {size.width()}, Qt::Horizontal);
        m_window.resizeDocks({&dock}, {size.height()}, Qt::Vertical);
    }
}

void WindowLayout::saveWindowState() const {
    Settings store;
    storePlace(m_window, store, kWindowKeys);
    for (QDockWidget* dock : m_docks) {
        storePlace(*dock, store, keysOf(*dock));
        store.setValue(keysOf(*dock) + "floating", dock->isFloating());
        store.setValue(keysOf(*dock) + "dockarea", static_cast<int>(m_window.dockWidgetArea(dock)));
    }
}

void WindowLayout::resetDocks() {
    Settings store;
    for (QDockWidget* dock : std::as_const(m_docks)) {
        // Closing the window stores the places anew, so what is forgotten here is replaced by the
        // places at that time.
        for (const char* key : {"floating", "pos", "size", "dockarea"})
            store.remove(keysOf(*dock) + key);
        dock->setFloating(false);
        m_window.addDockWidget(Qt::RightDockWidgetArea, dock);
        // The user may have closed the dock, and docking it does not make it visible again.
        dock->show();
    }
}

} // namespace tessarine::texts
