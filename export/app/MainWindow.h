#pragma once

#include <QMainWindow>

namespace tessarine::exporting {

class ExportSession;

/// The small window that the Export program shows behind its progress.
class MainWindow : public QMainWindow {
    Q_OBJECT

public:
    MainWindow();

    /// The session outlives every event of this window.
    void setSession(ExportSession& session);

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    void updateWindowTitle();
    void showOptionsDialog();
    void showAboutDialog();

    ExportSession* m_session = nullptr;
};

} // namespace tessarine::exporting
