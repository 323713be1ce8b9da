/*
 * Builds the docks around the window's panels and carries their geometry from one run to the next.
 * The constructor makes the default arrangement, and readWindowSettings lays the stored one over
 * it: first the window, then each dock, then the saved arrangement as a whole. writeWindowSettings
 * stores the same keys again, and reset drops the docks' own keys and returns to the default.
 */
#include "levelcomposer/mainwindow/WindowDocks.h"

#include "common/ui/Windows.h"

#include <QAction>
#include <QBoxLayout>
#include <QCoreApplication>
#include <QScreen>
#include <QToolBar>

namespace tessarine::level {

namespace {

constexpr QSize kFirstWindowSize(1280, 800);
/// What the window manager's frame may take of the screen.
constexpr QSize kFrameAllowance(8, 40);
constexpr int kProjectDockWidth = 260;
constexpr int kPropertiesDockWidth = 320;
constexpr int kLeastDockWidth = 200;

} // namespace

// createDock uses m_window, so that member has to be initialized before the dock pointers.
WindowDocks::WindowDocks(QMainWindow& window, QSettings& store, const Contents& contents)
    : m_window(window), m_store(store), m_project(createDock("projectDockWidget", {contents.layoutBox, contents.tree})),
      m_properties(createDock("propertiesDockWidget", {contents.properties})),
      m_draggable(createDock("draggableSceneObjectsDockWidget", {contents.draggableObjects})) {
    window.setDockNestingEnabled(true);
    arrangeAsNew();
    m_draggable->hide();
    retranslate();
}

QDockWidget* WindowDocks::createDock(const char* name, std::initializer_list<QWidget*> widgets) {
    auto* content = new QWidget;
    content->setMinimumWidth(kLeastDockWidth);
    auto* layout = new QVBoxLayout(content);
    layout->setContentsMargins(0, 0, 2, 0);
    layout->setSpacing(4);
    for (QWidget* widget : widgets)
        layout->addWidget(widget);

    auto* dock = new QDockWidget(&m_window);
    // saveState and restoreState recognize docks by their object names. A changed name would lose
    // the stored place.
    dock->setObjectName(name);
    dock->setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea);
    dock->setWidget(content);
    return dock;
}

/// The tree and the properties are both long lists, so each gets the window's whole height.
void WindowDocks::arrangeAsNew() {
    // A floating dock is brought back first, so that the splits below work on docked widgets.
    for (const Dock& dock : m_docks)
        dock.widget->setFloating(false);
    m_window.addDockWidget(Qt::RightDockWidgetArea, m_project);
    // The properties go beside the project dock; the next split puts the draggable objects below
    // the project dock only.
    m_window.splitDockWidget(m_project, m_properties, Qt::Horizontal);
    m_window.splitDockWidget(m_project, m_draggable, Qt::Vertical);
    m_window.resizeDocks({m_project, m_properties}, {kProjectDockWidth, kPropertiesDockWidth}, Qt::Horizontal);
}

void WindowDocks::reset() {
    for (const Dock& dock : m_docks) {
        // Without these keys, restore keeps the geometry a dock already has, until
        // writeWindowSettings stores new values.
        for (const char* setting : {"floating", "pos", "size", "dockarea"})
            m_store.remove(dock.key + setting);
    }
    showMainParts();
    arrangeAsNew();
}

// The draggable objects are left out, so they stay hidden or shown as they were.
void WindowDocks::showMainParts() {
    if (auto* toolBar = m_window.findChild<QToolBar*>("mainToolBar"))
        toolBar->show();
    m_project->show();
    m_properties->show();
}

void WindowDocks::readWindowSettings() {
    const QRect screen = m_window.screen()->availableGeometry();
    // Centres the default size. On 1920 x 1040 usable pixels, 1912 x 1000 remain after the
    // allowance, so 1280 x 800 fits and the spare halves are 316 and 100. On a smaller screen the
    // size shrinks and the spare falls to 0.
    const QSize firstSize = kFirstWindowSize.boundedTo(screen.size() - kFrameAllowance);
    const QSize spare = (screen.size() - kFrameAllowance - firstSize) / 2;
    m_window.resize(m_store.value("editor_size", firstSize).toSize());
    m_window.move(screen.topLeft() + QPoint(spare.width(), spare.height()));
    if (m_store.contains("editor_pos"))
        moveToRemembered(m_window, m_store.value("editor_pos").toPoint());
    if (m_store.value("editor_maximized").toBool())
        m_window.setWindowState(Qt::WindowMaximized);
    for (const Dock& dock : m_docks)
        restore(dock);
    // The docks' own keys cannot say how docks of one area stand to each other.
    QList<QWidget*> hidden;
    for (QWidget* child : m_window.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly)) {
        // restoreState may show what was hidden on purpose, so such children are noted first. The
        // attribute tells them from widgets merely not shown yet. The draggable dock is left out,
        // so that its stored visibility counts.
        if (child != m_draggable && child->isHidden() && child->testAttribute(Qt::WA_WState_ExplicitShowHide))
            hidden << child;
    }
    // With nothing stored the array is empty, and restoreState leaves the arrangement alone.
    m_window.restoreState(m_store.value("editor_dock_arrangement").toByteArray());
    // The debugger's docks and the tool bars of the building modes come only with their commands.
    for (QWidget* child : hidden)
        child->hide();
    // Somebody who has hidden one by mistake gets it back.
    showMainParts();
}

// A missing area reads as 0 and changes nothing. Only the left area needs handling, as
// arrangeAsNew has already put the docks on the right. Floating is set before position and size,
// because the window's layout decides those for a docked widget.
void WindowDocks::restore(const Dock& dock) {
    const auto area = static_cast<Qt::DockWidgetArea>(m_store.value(dock.key + "dockarea").toInt());
    if (area == Qt::LeftDockWidgetArea)
        m_window.addDockWidget(area, dock.widget);
    dock.widget->setFloating(m_store.value(dock.key + "floating").toBool());
    dock.widget->move(m_store.value(dock.key + "pos", dock.widget->pos()).toPoint());
    dock.widget->resize(m_store.value(dock.key + "size", dock.widget->size()).toSize());
}

void WindowDocks::writeWindowSettings() {
    m_store.setValue("editor_pos", m_window.pos());
    m_store.setValue("editor_size", m_window.size());
    m_store.setValue("editor_maximized", m_window.isMaximized());
    m_store.setValue("editor_dock_arrangement", m_window.saveState());
    for (const Dock& dock : m_docks) {
        m_store.setValue(dock.key + "floating", dock.widget->isFloating());
        m_store.setValue(dock.key + "pos", dock.widget->pos());
        m_store.setValue(dock.key + "size", dock.widget->size());
        m_store.setValue(dock.key + "dockarea", static_cast<int>(m_window.dockWidgetArea(dock.widget)));
    }
}

void WindowDocks::retranslate() {
    const std::pair<QDockWidget*, const char*> titles[] = {
        {m_project, QT_TRANSLATE_NOOP("MainWindow", "&Layout")},
        {m_properties, QT_TRANSLATE_NOOP("MainWindow", "&Properties")},
        {m_draggable, QT_TRANSLATE_NOOP("MainWindow", "&Draggable SceneObjects")}};
    for (const auto& [dock, source] : titles) {
        const QString title = QCoreApplication::translate("MainWindow", source);
        // A title bar would show the mnemonic's mark as it is.
        dock->setWindowTitle(QString(title).remove('&'));
        // Set after the window title, because a dock copies a new title into this action. The
        // action keeps the '&' as its mnemonic.
        dock->toggleViewAction()->setText(title);
    }
}

} // namespace tessarine::level
