/*
 * Sets up the process, builds the one window with the services it works through, and runs the
 * event loop until the window reports that it has stopped. The services are locals declared before
 * the window, so they are destroyed after it and outlast its use of them.
 */
#include "assetcomposer/app/TAssetComposer.h"
#include "assetcomposer/views/OwnSettings.h"
#include "common/desktop/Console.h"
#include "common/desktop/OwnLibraries.h"
#include "common/environment/PluginPath.h"
#include "common/environment/Translation.h"
#include "common/link/HubConnection.h"
#include "common/ui/BusyHubNotice.h"
#include "common/ui/DialogFileChooser.h"
#include "common/ui/MessageBoxPrompts.h"
#include "common/ui/WindowRules.h"
#include "common/ui/Windows.h"

#include <QApplication>
#include <QTimer>

#include <cstdlib>

int main(int argc, char** argv) {
    using namespace tessarine;
    using namespace tessarine::assets;

    useOwnLibrariesOnly();
    useStartersConsole();
    prepareForDisplay();
    QApplication application(argc, argv);
    introduceProgram(Program::AssetComposer);
    // Gives up before any message box or window is made.
    if (!canShowWindows())
        return EXIT_FAILURE;
    leaveStartersConsole();
    setWindowRules(application);
    QApplication::setApplicationName(OwnSettings::kApplicationName);
    loadTranslation(chosenTranslation(Program::AssetComposer));

    MessageBoxPrompts prompts;
    warnAboutPluginPath(prompts);

    DialogFileChooser files;
    SystemClock clock;
    SystemProcessStarter starter;
    HubConnection link(peer::kAssetComposer, starter);
    TAssetComposer window({prompts, files, clock, starter, link});
    // The prompts have to exist before the window, which takes them in its constructor, so they
    // learn of it only here.
    prompts.setWindow(&window);
    QObject::connect(&link, &ProjectLink::hubIsBusy, createBusyHubNotice(window), &QWidget::setVisible);
    // Queued, so that quit runs from the event loop after the code that emitted the signal has
    // returned.
    QObject::connect(&window, &TAssetComposer::stopped, &application, &QApplication::quit, Qt::QueuedConnection);
    window.show();
    // From the event loop, so that a request to quit is heard while the opening waits in a dialog.
    QTimer::singleShot(0, &window, [&window] { window.start(CommandLine(QApplication::arguments())); });
    return QApplication::exec();
}
