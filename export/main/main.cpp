/*
 * Starts the export program, either with a window or unattended, and returns the session's exit
 * code. Both ways share one path: the prompts and the progress are chosen once, and the session
 * sees only their common interfaces. The arguments are checked before the settings are loaded and
 * the log is opened, so a wrong call ends with the usage text. The session itself starts from the
 * event loop and ends the program through its `finished` signal.
 */
#include "common/desktop/Console.h"
#include "common/desktop/Memory.h"
#include "common/desktop/OwnLibraries.h"
#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/PluginPath.h"
#include "common/environment/Translation.h"
#include "common/formats/pictures/PictureFile.h"
#include "common/link/HubConnection.h"
#include "common/ui/BusyHubNotice.h"
#include "common/ui/DialogProgress.h"
#include "common/ui/Icons.h"
#include "common/ui/MessageBoxPrompts.h"
#include "common/ui/StyleSheets.h"
#include "common/ui/WindowRules.h"
#include "common/ui/Windows.h"
#include "export/app/ExportSession.h"
#include "export/app/MainWindow.h"
#include "export/app/UnattendedPrompts.h"

#include <QApplication>
#include <QLoggingCategory>

#include <iostream>

namespace {

/// Qt finds it worth a word that a nightly build has no login session, but does not say which picture is cut short.
void writeMessage(QtMsgType type, const QMessageLogContext& context, const QString& text) {
    if (text.startsWith("QStandardPaths: XDG_RUNTIME_DIR not set"))
        return;
    // Qt's own text does not tell which file it is about, so the picture being read, if there is
    // one, is put before it.
    const QString picture = tessarine::pictureBeingRead();
    const QString named = picture.isEmpty() ? text : picture + ": " + text;
    std::cerr << qFormatLogMessage(type, context, named).toStdString() << '\n';
}

} // namespace

int main(int argc, char** argv) {
    using namespace tessarine;
    using namespace tessarine::exporting;

    useOwnLibrariesOnly();
    useStartersConsole();
    // Standard error is for what the game will lack. QT_LOGGING_RULES brings the rest back.
    QLoggingCategory::setFilterRules("*.debug=false\n*.info=false");
    // Set before the application exists, so that what Qt reports while it starts passes through
    // here, too.
    qInstallMessageHandler(writeMessage);
    // A few atlas pages.
    keepFreedMemory(64);
    prepareForDisplay();
    QApplication application(argc, argv);
    introduceProgram(Program::Export);
    setWindowRules(application);
    // It shows LevelComposer's messages, and has no translation of its own.
    loadTranslation(chosenTranslation(Program::LevelComposer));
    QApplication::setWindowIcon(icon("export"));
    const QStringList given = QApplication::arguments().mid(1);
    const ExportArguments arguments = ExportArguments::parse(given);
    // Looked for at any place, even as a value, and decides only between exit code 0 and 1 below.
    const bool wantsHelp = given.contains("--help") || given.contains("-h");
    // With a window, a project alone is opened to be looked at.
    if (wantsHelp || arguments.hasOption || arguments.projectPath.isEmpty() ||
        (isUnattended() && arguments.params.isEmpty())) {
        std::cerr << "Usage: Export project_path FILE path FOLDER [KEY VALUE]...\n"
                     "docs/export.md lists the keys.\n";
        return wantsHelp ? 0 : 1;
    }

    MessageBoxPrompts boxes;
    UnattendedPrompts console;
    // The message boxes are made in both cases, but an unattended run asks nothing through them.
    Prompts& prompts = isUnattended() ? static_cast<Prompts&>(console) : boxes;
    warnAboutPluginPath(prompts);

    level::EditorSettings settings;
    // Without parameters the program was only to show a project, and ends with 0; a requested
    // export that cannot start must give 1.
    if (!settings.load(prompts))
        return arguments.params.isEmpty() ? 0 : 1;
    setToolsDir(settings.editor.customToolsPath);
    initLogFile(QApplication::applicationFilePath());
    writeLog(kFailureLogLevel, "Start Log");
    applyStyleSheet(settings.editor.styleSheet);

    MainWindow window;
    // The boxes are needed for the settings, before there is a window, and so get it only now.
    boxes.setWindow(&window);
    DialogProgress dialog(&window);
    SilentProgress silent;
    Progress& progress = isUnattended() ? static_cast<Progress&>(silent) : dialog;
    SystemClock clock;
    SystemProcessStarter starter;
    HubConnection link(peer::kExport, starter);
    ExportSession session({prompts, progress, clock, starter, link}, settings);
    window.setSession(session);
    // Queued, so that the session's code that emits the signal returns before the application
    // quits.
    QObject::connect(&session, &ExportSession::finished, &application, &QApplication::quit, Qt::QueuedConnection);
    if (isUnattended()) {
        // Nobody is there to start another export, so becoming idle already counts as the end.
        QObject::connect(&session, &ExportSession::idle, &session, &ExportSession::finished);
    } else {
        QObject::connect(&link, &ProjectLink::hubIsBusy, createBusyHubNotice(window), &QWidget::setVisible);
        window.show();
    }

    // Runs once `exec` has started the event loop. The reference to `arguments` holds, as `main`
    // does not return before the loop ends.
    QTimer::singleShot(0, &session, [&] { session.start(arguments); });
    QApplication::exec();
    writeLog(kFailureLogLevel, "End Log");
    return session.exitCode();
}
