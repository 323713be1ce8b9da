#include "editorhub/app/MainWindow.h"

#include "common/environment/Folders.h"
#include "common/environment/Scripts.h"
#include "common/environment/StoredSettings.h"
#include "common/link/ServerOptions.h"
#include "common/ui/AboutDialog.h"
#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "common/ui/TextRoom.h"
#include "common/ui/Windows.h"
#include "editorhub/app/CommandsHelp.h"
#include "editorhub/app/ServerOptionsDialog.h"
#include "editorhub/app/ServersStatus.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QDir>
#include <QFontDatabase>
#include <QGroupBox>
#include <QLabel>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScrollArea>
#include <QSystemTrayIcon>
#include <QTabWidget>
#include <QTimer>

namespace tessarine::hub {

namespace {

QPlainTextEdit* createTextView(const char* name, const QString& text = {}) {
    constexpr int kMostLines = 100'000;
    auto* view = new QPlainTextEdit(text);
    view->setObjectName(name);
    view->setReadOnly(true);
    view->setMaximumBlockCount(kMostLines);
    view->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    return view;
}

/// With this script a studio brings the installation up to date. None comes with the programs.
QString updateScript() {
    return QDir(programFolder()).absoluteFilePath(toolsDir() + "svn_update" + kScriptSuffix);
}

QWidget* withMargins(QWidget* content) {
    auto* page = new QWidget;
    (new QVBoxLayout(page))->addWidget(content);
    return page;
}

} // namespace

MainWindow::MainWindow(EditorHub& hub, ProcessStarter& starter, Prompts& prompts)
    : m_hub(hub), m_starter(starter), m_prompts(prompts), m_logs(createTextView("logs")),
      m_debuggerLogs(createTextView("debuggerLogs")), m_about(new AboutDialog(this)) {
    setWindowTitle(tr("Editor Hub"));

    auto* tabs = new QTabWidget;
    tabs->addTab(createStateTab(), tr("State"));
    tabs->addTab(createLogsTab(), tr("Logs"));
    tabs->addTab(withMargins(m_debuggerLogs), tr("Debugger Logs"));
    tabs->addTab(createCommandsTab(), tr("Commands"));
    setCentralWidget(withMargins(tabs));
    m_about->addSection(tr("Commands"), createTextView("aboutCommands", commandsHelpText()));
    constexpr int kCommandLetters = 80;
    m_about->resize(widthOfLetters(*m_about, kCommandLetters), 458);
    createMenus();
    if (QSystemTrayIcon::isSystemTrayAvailable())
        createTrayIcon();

    connect(&hub, &EditorHub::logMessage, this, &MainWindow::showLogMessage);
    connect(&hub, &EditorHub::projectAdded, this, &MainWindow::addProjectRow);
    connect(&hub, &EditorHub::projectsRemoved, this, [this] { qDeleteAll(findChildren<ServersStatus*>()); });
}

void MainWindow::explainPortProblems() {
    connect(&m_hub, &EditorHub::changePortMessage, this, &MainWindow::showPortProblem, Qt::QueuedConnection);
    const auto yieldToOtherHub = [this](const QString& message) {
        showPortProblem(message);
        emit quitRequested();
    };
    connect(&m_hub, &EditorHub::stopServer, this, yieldToOtherHub, Qt::QueuedConnection);
}

QWidget* MainWindow::createStateTab() {
    auto* content = new QWidget;
    auto* layout = new QVBoxLayout(content);
    m_rows = new QVBoxLayout;
    QWidget* header = ServersStatus::createHeader();
    m_rows->addWidget(header);
    constexpr QSize kLeastSize(820, 431);
    constexpr int kAroundRows = 90;
    const QSize wanted(header->sizeHint().width() + kAroundRows, 0);
    resize(withinScreen(*this, {{}, kLeastSize.expandedTo(wanted)}).size());
    layout->addLayout(m_rows);
    layout->addStretch();
    return scrollable(content);
}

QWidget* MainWindow::createLogsTab() {
    auto* logButton = new QPushButton(icon("log"), tr("Start Log"));
    logButton->setObjectName("logButton");
    logButton->setCheckable(true);
    connect(logButton, &QPushButton::clicked, this, [this, logButton](bool checked) {
        logButton->setText(checked ? tr("Stop Log") : tr("Start Log"));
        checked ? m_hub.startLog() : m_hub.stopLog();
    });
    auto* clearButton = new QPushButton(icon("delete"), tr("Clear Logs"));
    clearButton->setObjectName("clearLogs");
    connect(clearButton, &QPushButton::clicked, m_logs, &QPlainTextEdit::clear);
    auto* legend = new QLabel(
        tr("LC - LevelComposer, TC - Text Composer, AC - Asset Composer, SR - Server, VE - Viewer, EX - Export"));
    legend->setWordWrap(true);

    auto* tools = new QHBoxLayout;
    tools->addWidget(logButton);
    tools->addWidget(clearButton);
    tools->addWidget(legend, 1);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->addLayout(tools);
    layout->addWidget(m_logs);
    return page;
}

QWidget* MainWindow::createCommandsTab() {
    auto* group = new QGroupBox(tr("Commands"));
    (new QHBoxLayout(group))->addWidget(createTextView("commands", commandsHelpText()));
    return withMargins(group);
}

void MainWindow::createMenus() {
    QMenu* edit = menuBar()->addMenu(tr("Edit"));
    edit->addAction(icon("settings"), tr("Options..."), this, &MainWindow::editOptions)->setObjectName("actionOptions");
    if (QFileInfo::exists(updateScript())) {
        edit->addAction(icon("refresh"), tr("SVN Update"), this, &MainWindow::updateInstallation)
            ->setObjectName("actionSVN_Update");
    }
    edit->addSeparator();
    m_quitAction = edit->addAction(icon("quit"), tr("&Quit"), this, &MainWindow::stopServer);
    m_quitAction->setObjectName("actionQuit");
    menuBar()->addMenu(tr("Help"))->addAction(icon("about"), tr("About..."), m_about, &QWidget::show);
}

void MainWindow::createTrayIcon() {
    auto* menu = new QMenu(this);
    menu->addAction(icon("editor-hub"), tr("&Control Panel"), this, &MainWindow::showMainWnd);
    menu->addSeparator();
    menu->addAction(m_quitAction);
    m_tray = new QSystemTrayIcon(icon("editor-hub"), this);
    m_tray->setToolTip(windowTitle());
    m_tray->setContextMenu(menu);
    m_tray->show();
}

void MainWindow::showMainWnd() {
    showNormal();
    if (x() < 0 || y() < 0)
        move(std::max(x(), 0), std::max(y(), 0));
    bringToFront(*this);
}

void MainWindow::closeEvent(QCloseEvent* event) {
    if (livesInTray()) {
        hide();
        event->ignore();
    } else if (m_hub.hasClients()) {
        event->ignore();
        stopServer();
    } else {
        emit quitRequested();
    }
}

void MainWindow::addProjectRow(ProjectServer* project) {
    auto* row = new ServersStatus(project->projectKey());
    m_rows->addWidget(row);
    connect(project, &ProjectServer::projectNameChanged, row, &ServersStatus::setProjectName);
    connect(project, &ProjectServer::peerStateChanged, row, &ServersStatus::setState);
    connect(row, &ServersStatus::startEditor, this, [this, row, project](Program program, const ProcessCall& call) {
        const Result<qint64> started = m_starter.startDetached(call);
        if (!started) {
            row->setState(program, false, {});
            return showLogMessage(QString::fromStdString(started.reason()), LogChannel::General);
        }
        // One that ends before it has the project open tells the hub nothing.
        constexpr int kWatchMs = 500;
        auto* watch = new QTimer(row);
        connect(watch, &QTimer::timeout, project, [this, row, project, watch, program, process = *started] {
            if (m_starter.isRunning(process))
                return;
            watch->deleteLater();
            if (!project->isRegistered(program))
                row->setState(program, false, {});
        });
        watch->start(kWatchMs);
    });
}

void MainWindow::showLogMessage(const QString& message, LogChannel channel) {
    (channel == LogChannel::Debugger ? m_debuggerLogs : m_logs)->appendPlainText(message);
}

void MainWindow::showPortProblem(const QString& message) {
    showMainWnd();
    m_prompts.warn(windowTitle(), message);
}

void MainWindow::editOptions() {
    const ServerOptions old = ServerOptions::readServerOptions();
    ServerOptionsDialog dialog(old.port, this);
    if (dialog.exec() != QDialog::Accepted)
        return;
    // The editors read it as soon as the hub moves.
    const ServerOptions chosen{dialog.port()};
    chosen.writeServerOptions();
    checkStored(*openSettings(Program::EditorHub), m_prompts);
    if (!m_hub.restartMainServer(chosen.port)) {
        old.writeServerOptions();
        m_prompts.warn(tr("Warning"),
                       tr("Another program has port %1. EditorHub keeps the old port.").arg(chosen.port));
    } else if (chosen.port != old.port) {
        m_prompts.warn(tr("Warning"), tr("So that the changes take effect, restart the server."));
    }
}

void MainWindow::stopServer() {
    showMainWnd();
    const QString question =
        tr("This action will close all editors connected to server.") + "\n\n" + tr("Do you want to continue?");
    if (m_prompts.ask({Severity::Question, windowTitle(), question, Answer::Ok | Answer::Cancel}) == Answer::Ok) {
        m_hub.stopAllEditors();
        emit quitRequested();
    } else if (livesInTray()) {
        hide();
    }
}

void MainWindow::updateInstallation() {
    m_hub.stopAllEditors();
    if (const Result<qint64> started = m_starter.startDetached({updateScript(), {}, programFolder()}))
        emit quitRequested();
    else
        m_prompts.warn(windowTitle(), QString::fromStdString(started.reason()));
}

} // namespace tessarine::hub
