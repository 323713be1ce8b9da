/*
 * Shows a small window with two menus and passes its events on to the session. The session decides
 * whether the window may close, reloads its bases when the application becomes active, and has the
 * title rebuilt whenever a project is opened or closed. setSession has to come before the window
 * is shown or used, since the handlers use m_session without a check.
 */
#include "export/app/MainWindow.h"

#include "common/environment/BuildStamp.h"
#include "common/ui/AboutDialog.h"
#include "common/ui/Icons.h"
#include "export/app/ExportOptions.h"
#include "export/app/ExportSession.h"
#include "project/model/Messages.h"

#include <QApplication>
#include <QCloseEvent>
#include <QMenuBar>
#include <QStatusBar>

namespace tessarine::exporting {

namespace {

constexpr QSize kWindowSize(229, 161);

} // namespace

MainWindow::MainWindow() {
    setObjectName("MainWindow");
    setWindowTitle(tr("Export"));
    resize(kWindowSize);
    setCentralWidget(new QWidget);
    setStatusBar(new QStatusBar);
    QMenu* edit = menuBar()->addMenu(tr("Edit"));
    edit->addAction(icon("settings"), tr("Options..."), this, &MainWindow::showOptionsDialog)
        ->setObjectName("actionOptions");
    QMenu* help = menuBar()->addMenu(tr("Help"));
    help->addAction(icon("about"), tr("About"), this, &MainWindow::showAboutDialog)->setObjectName("actionAbout");
}

void MainWindow::setSession(ExportSession& session) {
    m_session = &session;
    connect(&session, &ExportSession::projectChanged, this, &MainWindow::updateWindowTitle);
    // The session is the context object, so Qt drops this connection when the session is
    // destroyed.
    connect(qApp, &QApplication::applicationStateChanged, &session, [&session](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive)
            session.reloadBases();
    });
}

void MainWindow::closeEvent(QCloseEvent* event) {
    // While an export runs, requestClose gives false and the event is refused: the window stays
    // until the run has noticed the request.
    event->setAccepted(m_session->requestClose());
}

void MainWindow::updateWindowTitle() {
    const level::ProjectDataManager& storage = m_session->storage();
    QString title = level::message(level::Message::WindowTitle).arg(buildStamp());
    if (storage.isOpen()) {
        const QString mode = storage.saveMode() == level::SaveMode::Split ? "multi-user" : "single-user";
        // The numbers follow the arguments, not the places: title T, file /p/a, mode single-user
        // and folder /p give "/p T -(single-user) /p/a". All four go in with one call, so a "%1"
        // within a path is not replaced.
        title = QString("%4 %1 -(%3) %2").arg(title, storage.getProjectFilePath(), mode, storage.getProjectDir());
    }
    // Qt shows "[*]" as an asterisk while the window is marked as modified, and otherwise hides
    // it.
    setWindowTitle("[*]" + title);
}

void MainWindow::showOptionsDialog() {
    ExportOptions(m_session->options(), this).exec();
}

void MainWindow::showAboutDialog() {
    AboutDialog about(this);
    if (m_session->storage().isOpen())
        about.setProjectPath(m_session->storage().getProjectFilePath());
    about.exec();
}

} // namespace tessarine::exporting
