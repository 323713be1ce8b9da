#pragma once

#include "levelcomposer/mainwindow/workbench/WindowActions.h"
#include "levelcomposer/sceneview/SceneViewActions.h"
#include "levelcomposer/tree/TreeActions.h"

#include <QMainWindow>
#include <QToolBar>

namespace tessarine::level {

/// Places the actions of the window, the tree and the scene view in the menus and the tool bar.
class WindowMenus {
public:
    WindowMenus(QMainWindow& window, const WindowActions& own, TreeActions& tree, const SceneViewActions& scene,
                QMenu& recentProjects);

    [[nodiscard]] QToolBar& mainToolBar() const { return *m_toolBar; }
    void retranslate();

private:
    /// A null action stands for a separator.
    using Entries = std::initializer_list<QAction*>;

    void createMenus(const WindowActions& own, const TreeActions& tree, const SceneViewActions& scene,
                     QMenu& recentProjects);
    void fillToolBar(const WindowActions& own, const TreeActions& tree, const SceneViewActions& scene);
    QAction* createMenu(const char* title, Entries entries);
    static void addEntries(QWidget& widget, Entries entries);

    QMainWindow& m_window;
    QToolBar* m_toolBar;
    /// With their untranslated titles.
    std::vector<std::pair<QMenu*, const char*>> m_menus;
};

} // namespace tessarine::level
