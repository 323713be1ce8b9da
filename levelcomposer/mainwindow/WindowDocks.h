#pragma once

#include <QDockWidget>
#include <QMainWindow>
#include <QSettings>

#include <array>

namespace tessarine::level {

/// The window's three docks, and the places of these and of the window itself from one run to the next.
class WindowDocks {
public:
    struct Contents {
        QWidget* layoutBox;
        QWidget* tree;
        QWidget* properties;
        QWidget* draggableObjects;
    };

    /// The window and the store outlive this.
    WindowDocks(QMainWindow& window, QSettings& store, const Contents& contents);

    void readWindowSettings();
    void writeWindowSettings();
    /// Forgets where the user has put the docks.
    void reset();
    void retranslate();

private:
    struct Dock {
        QDockWidget* widget;
        /// How its settings begin.
        QString key;
    };

    QDockWidget* createDock(const char* name, std::initializer_list<QWidget*> widgets);
    void arrangeAsNew();
    /// The tool bar, the tree and the properties.
    void showMainParts();
    void restore(const Dock& dock);

    QMainWindow& m_window;
    QSettings& m_store;
    QDockWidget* m_project;
    QDockWidget* m_properties;
    QDockWidget* m_draggable;
    std::array<Dock, 3> m_docks{
        {{m_project, "project_dock_"}, {m_properties, "properties_dock_"}, {m_draggable, "sceneobject_dock_"}}};
};

} // namespace tessarine::level
