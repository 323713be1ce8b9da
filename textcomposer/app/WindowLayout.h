#pragma once

#include <QList>
#include <QString>

class QDockWidget;
class QMainWindow;
class QWidget;

namespace tessarine::texts {

/// Where the main window and its docks stand, kept from one run to the next.
class WindowLayout {
public:
    explicit WindowLayout(QMainWindow& window) : m_window(window) {}

    /// Docks `content` on the right. `name` begins the dock's settings keys.
    void addDock(const QString& name, const QString& title, QWidget* content);
    [[nodiscard]] const QList<QDockWidget*>& docks() const { return m_docks; }

    /// Called once both docks are there.
    void restoreWindowState();
    void saveWindowState() const;
    /// Puts the docks back on the right, and forgets where they were.
    void resetDocks();

private:
    void restoreDock(QDockWidget& dock);

    QMainWindow& m_window;
    QList<QDockWidget*> m_docks;
};

} // namespace tessarine::texts
