/*
 * Starts the hub and chooses how it lives. The port comes from the stored options, and `hub.start`
 * only begins the search for its occupant; the outcome arrives as signals, which the two run
 * functions connect before they enter the event loop. With a window, the hub lasts until the
 * window asks to quit. Unattended, it has no window and may end itself when nobody is connected.
 */
#include "common/desktop/Console.h"
#include "common/desktop/OwnLibraries.h"
#include "common/environment/Folders.h"
#include "common/environment/Translation.h"
#include "common/link/HubConnection.h"
#include "common/ui/Icons.h"
#include "common/ui/MessageBoxPrompts.h"
#include "common/ui/WindowRules.h"
#include "common/ui/Windows.h"
#include "editorhub/app/MainWindow.h"

#include <QApplication>

using namespace tessarine;

namespace {

bool inBackground() {
    // The arguments belong to the application object, so this must not be asked before `main` has
    // created it.
    return QCoreApplication::arguments().contains(kHubInBackgroundOption);
}

/// Ends the hub when it cannot have its port.
void endWithoutPort(const hub::EditorHub& hub) {
    const auto endWith = [](int exitCode) {
        // The exit code is captured by value, because the slot runs long after `endWith` has
        // returned.
        return [exitCode](const QString& message) {
            qWarning("%s", qUtf8Printable(message));
            QCoreApplication::exit(exitCode);
        };
    };
    QObject::connect(&hub, &hub::EditorHub::stopServer, endWith(EXIT_SUCCESS));
    QObject::connect(&hub, &hub::EditorHub::changePortMessage, endWith(EXIT_FAILURE));
}

int runWithWindow(hub::EditorHub& hub, ProcessStarter& starter) {
    QApplication::setWindowIcon(icon("editor-hub"));
    // Closing or hiding the window must not end the server; only `quitRequested` does.
    QApplication::setQuitOnLastWindowClosed(false);
    MessageBoxPrompts prompts;
    hub::MainWindow window(hub, starter, prompts);
    prompts.setWindow(&window);
    QObject::connect(&window, &hub::MainWindow::quitRequested, &QCoreApplication::quit);
    if (!inBackground()) {
        leaveStartersConsole();
        window.explainPortProblems();
        window.setVisible(!window.livesInTray());
    } else {
        endWithoutPort(hub);
        if (!window.livesInTray())
            QObject::connect(&hub, &hub::EditorHub::started, &window, &QWidget::showMinimized);
    }
    return QApplication::exec();
}

int runUnattended(hub::EditorHub& hub) {
    endWithoutPort(hub);
    // Long enough for the program that started the hub to come back and find it.
    constexpr int kIdleCheckMs = 15'000;
    // The timer repeats, so an idle hub ends at the first check that finds no client, up to 15 s
    // after the last one left. Without the background option it never starts.
    QTimer idleCheck;
    idleCheck.callOnTimeout([&hub] {
        if (!hub.hasClients())
            QCoreApplication::quit();
    });
    if (inBackground())
        idleCheck.start(kIdleCheckMs);
    return QApplication::exec();
}

} // namespace

int main(int argc, char** argv) {
    useOwnLibrariesOnly();
    useStartersConsole();
    prepareForDisplay();
    QApplication application(argc, argv);
    introduceProgram(Program::EditorHub);
    setWindowRules(application);
    setToolsDir({});
    loadTranslation(chosenTranslation(Program::EditorHub));

    SystemProcessStarter starter;
    hub::EditorHub hub(starter);
    hub.start(ServerOptions::readServerOptions().port);
    return isUnattended() ? runUnattended(hub) : runWithWindow(hub, starter);
}
