/*
 * Starts the text editor: it sets up the process and Qt, reads the options and translation, builds
 * the window, then acts on the command line and enters the event loop. The services handed to the
 * window are declared before it, so they are destroyed after it.
 */
#include "common/desktop/Console.h"
#include "common/desktop/OwnLibraries.h"
#include "common/environment/Folders.h"
#include "common/environment/Translation.h"
#include "common/link/HubConnection.h"
#include "common/ui/BusyHubNotice.h"
#include "common/ui/DialogFileChooser.h"
#include "common/ui/Icons.h"
#include "common/ui/MessageBoxPrompts.h"
#include "common/ui/WindowRules.h"
#include "common/ui/Windows.h"
#include "textcomposer/app/CommandLine.h"
#include "textcomposer/app/TTextComposer.h"

#include <QApplication>
#include <QDebug>

#include <cstdlib>

int main(int argc, char** argv) {
    using namespace tessarine;
    using namespace tessarine::texts;

    useOwnLibrariesOnly();
    useStartersConsole();
    prepareForDisplay();
    QApplication application(argc, argv);
    introduceProgram(Program::TextComposer);
    if (!canShowWindows())
        return EXIT_FAILURE;
    leaveStartersConsole();
    setWindowRules(application);
    QApplication::setWindowIcon(icon("text-composer"));
    const CommandLine commandLine = CommandLine::parse(QApplication::arguments().mid(1));

    const EditorOptions options = EditorOptions::readEditorOptions();
    setSystemDir(options.customSystemPath);
    loadTranslation(chosenTranslation(Program::TextComposer));

    SystemClock clock;
    SystemProcessStarter starter;
    HubConnection link(peer::kTextComposer, starter, "localhost");
    MessageBoxPrompts prompts;
    DialogFileChooser files;
    TTextComposer window({prompts, files, clock, link}, options);
    // The window's constructor takes the prompts, so they have to exist first and learn of their
    // window afterwards.
    prompts.setWindow(&window);
    QObject::connect(&link, &ProjectLink::hubIsBusy, createBusyHubNotice(window), &QWidget::setVisible);
    // Queued, because quit() does nothing before exec() runs. If the window stops while the file
    // is opened or saved below, the call waits for the event loop and still ends the program.
    QObject::connect(&window, &TTextComposer::stopped, &application, &QApplication::quit, Qt::QueuedConnection);

    window.openAtStart(commandLine.file);
    window.show();
    window.records().findText(commandLine.recordId);
    if (commandLine.hubPort > 0)
        qDebug() << "setPortFromArg" << commandLine.hubPort;
    if (commandLine.saveAtOnce)
        window.session().saveFile();
    return QApplication::exec();
}
