#pragma once

#include "common/environment/Prompts.h"
#include "editorhub/server/EditorHub.h"

#include <QMainWindow>

class QPlainTextEdit;
class QSystemTrayIcon;
class QVBoxLayout;

namespace tessarine {
class AboutDialog;
}

namespace tessarine::hub {

/// The hub's control panel. It lives in the system tray, and is an ordinary window on a desktop that has none.
class MainWindow : public QMainWindow {
    Q_OBJECT

public:
    MainWindow(EditorHub& hub, ProcessStarter& starter, Prompts& prompts);

    [[nodiscard]] bool livesInTray() const { return m_tray != nullptr; }
    void showMainWnd();
    /// Shows why the hub cannot serve its port, and quits when another hub does. One that an editor has started gives
    /// way without a word instead.
    void explainPortProblems();

signals:
    void quitRequested();

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    QWidget* createStateTab();
    QWidget* createLogsTab();
    QWidget* createCommandsTab();
    void createMenus();
    void createTrayIcon();

    void addProjectRow(ProjectServer* project);
    void showLogMessage(const QString& message, LogChannel channel);
    void showPortProblem(const QString& message);
    void editOptions();
    void stopServer();
    void updateInstallation();

    EditorHub& m_hub;
    ProcessStarter& m_starter;
    Prompts& m_prompts;
    QVBoxLayout* m_rows = nullptr;
    QPlainTextEdit* m_logs;
    QPlainTextEdit* m_debuggerLogs;
    QAction* m_quitAction = nullptr;
    AboutDialog* m_about;
    QSystemTrayIcon* m_tray = nullptr;
};

} // namespace tessarine::hub
