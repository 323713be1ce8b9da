/*
 * Builds LevelComposer's services one after another, hands them to the main window and runs the Qt
 * event loop. The settings and the object type sets have to load before the document, the storage
 * and the window are built from them; if either fails, the program ends with EXIT_FAILURE before a
 * main window exists. A project named as the first argument is opened only after the event loop
 * has started.
 */
#include "common/desktop/Console.h"
#include "common/desktop/OwnLibraries.h"
#include "common/environment/Clock.h"
#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/environment/PluginPath.h"
#include "common/environment/Translation.h"
#include "common/link/HubConnection.h"
#include "common/ui/BusyHubNotice.h"
#include "common/ui/DialogFileChooser.h"
#include "common/ui/Icons.h"
#include "common/ui/StyleSheets.h"
#include "common/ui/WindowRules.h"
#include "common/ui/Windows.h"
#include "levelcomposer/dialogs/project/EditorPrompts.h"
#include "levelcomposer/mainwindow/MainWindow.h"

#include <QApplication>
#include <QDir>
#include <QTimer>

#include <cstdlib>

using namespace tessarine;
using namespace tessarine::level;

int main(int argc, char** argv) {
    useOwnLibrariesOnly();
    useStartersConsole();
    prepareForDisplay();
    QApplication application(argc, argv);
    introduceProgram(Program::LevelComposer);
    if (!canShowWindows())
        return EXIT_FAILURE;
    leaveStartersConsole();
    setWindowRules(application);
    QApplication::setWindowIcon(icon("level-composer"));
    const QString argument = QApplication::arguments().value(1);
    // Made absolute before the working folder changes below. A relative argument such as "maps/a"
    // would otherwise be looked up in the new folder.
    const QString project = argument.isEmpty() ? QString() : QFileInfo(argument).absoluteFilePath();
    // The edit history writes its logs below the working folder, which is not to be wherever the user happened to be.
    QDir::setCurrent(folderToWriteIn(programFolder()));
    loadTranslation(chosenTranslation(Program::LevelComposer));
    EditorPrompts prompts;
    warnAboutPluginPath(prompts);

    EditorSettings settings;
    ObjectTypeSets sets;
    const EditorOptions& options = settings.editor;
    if (!settings.load(prompts) ||
        !sets.loadSets(prompts, options.currentSets.isEmpty() ? kDefaultSetsName : options.currentSets))
        return EXIT_FAILURE;
    setToolsDir(options.customToolsPath);
    findViewerDir(options.customViewerPath, options.buildSuffix());
    initLogFile(QApplication::applicationFilePath());
    applyStyleSheet(options.styleSheet);

    // Locals are destroyed in reverse order, so the window goes first and everything it refers to
    // outlives it.
    SystemClock clock;
    SystemProcessStarter starter;
    DialogFileChooser files;
    HubConnection link(peer::kLevelComposer, starter);
    ProjectDocument document(sets, prompts);
    ProjectDataManager storage(document, sets, settings, clock);
    MainWindow window({storage, sets, link, files, starter});
    prompts.setWindow(&window);
    QObject::connect(&link, &ProjectLink::hubIsBusy, createBusyHubNotice(window), &QWidget::setVisible);
    window.show();

    // The zero timer fires once exec() runs, so the project opens inside the event loop, with the
    // window already shown.
    if (!project.isEmpty())
        QTimer::singleShot(0, &window, [&window, project] { window.workbench().session.openProject(project); });
    return QApplication::exec();
}
