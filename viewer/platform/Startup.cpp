/*
 * Takes the program from its arguments to its exit code. start() parses them, settles the working
 * folder, gives way to a Viewer that is already open and installs the crash handler; play() then
 * loads the settings, opens the window, the log and the renderer, and runs the Application on
 * them. The order matters: the working folder is settled before relative paths are used, and the
 * settings decide the window's size and title and whether there is a log file.
 */
#include "viewer/platform/Startup.h"

#include "common/desktop/Memory.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "common/formats/icf/DebugAccess.h"
#include "viewer/base/FileExists.h"
#include "viewer/platform/Application.h"
#include "viewer/platform/system/CrashHandler.h"
#include "viewer/platform/system/ViewerLog.h"
#include "viewer/platform/window/MessageBoxes.h"

#include <algorithm>
#include <cstdlib>
#include <iostream>

namespace tessarine::viewer {
namespace {

constexpr WindowSize kDefaultSize{1024, 768};
constexpr int kKeptMegabytes = 16;

/// It says more about a crash than we could.
#ifdef __SANITIZE_ADDRESS__
constexpr bool kSanitizerReports = true;
#else
constexpr bool kSanitizerReports = false;
#endif

CrashDump askForDump() {
    // In the order of the buttons below, since the answer is an index: "No" is 1 and gives a mini
    // dump.
    constexpr CrashDump kAnswers[]{CrashDump::Full, CrashDump::Mini, CrashDump::None};
    const std::optional<int> answer =
        showAlertBox("Error",
                     "Error occured! Press \"Yes\" for create full dump( large size ),\"No\" for create mini dump or "
                     "\"Cancel\" not create dump;Please send crash.mdp to developers! Thank you.... ",
                     {"Yes", "No", "Cancel"});
    // A box that gives no answer leads to a mini dump.
    return answer ? kAnswers[*answer] : CrashDump::Mini;
}

void watchForCrashes() {
    if (!kSanitizerReports)
        installCrashHandler({askForDump, [] { showAlertBox("Error", "crash dump can not be created or saved!"); }});
}

WindowSize wantedSize(const GameConfig& config) {
    const auto side = [&](const char* key, int fallback) {
        // Missing, zero and negative values fall back, each side for itself: a WinWidth of 800
        // without a WinHeight gives 800 by 768.
        const int pixels = config.getIcfInt("S3E", key).value_or(0);
        return pixels > 0 ? pixels : fallback;
    };
    return {side("WinWidth", kDefaultSize.width), side("WinHeight", kDefaultSize.height)};
}

std::filesystem::path gameFolder(const CommandLine& commandLine) {
    return commandLine.folder.empty() ? "." : pathFromUtf8(commandLine.folder);
}

/// Where the ".icf" files and the fonts lie. The editor provides its own in the working folder, whatever it plays.
std::filesystem::path settingsFolder(const CommandLine& commandLine) {
    return fileExists("app.icf") ? "." : gameFolder(commandLine);
}

/// An "app.icf" alone is what LevelComposer leaves beside the programs. A game may have device files for some window
/// sizes only.
bool holdsGame(const std::filesystem::path& folder) {
    std::error_code ignored;
    return fileExists(folder / "viewer.xml") || fileExists(folder / "project.ridova") ||
           std::ranges::any_of(entriesWithin(folder, ignored), [](const std::filesystem::path& entry) {
               return pathToUtf8(entry.filename()).starts_with("viewer_") && entry.extension() == ".xml";
           });
}

/// Windows starts a program in a folder of its own choice when that is run as administrator, or by a shortcut that
/// names none.
void enterGameFolder(const CommandLine& commandLine) {
    // Should the change fail, the working folder stays as it is, and play() reports that it holds
    // no game.
    std::error_code ignored;
    // A folder named on the command line wins over the program's folder, and so does a game in the
    // working folder.
    if (commandLine.folder.empty() && !holdsGame(".") && holdsGame(programFolder()))
        std::filesystem::current_path(programFolder(), ignored);
}

int fail(const std::string& reason) {
    logMessage("\n%s", reason.c_str());
    showAlertBox("Error", reason);
    return EXIT_FAILURE;
}

int play(const CommandLine& commandLine, const SingleInstance& instance) {
    confineLinks(gameFolder(commandLine));
    // Logs and dumps go there.
    confineNamedFiles(".");
    if (!holdsGame(gameFolder(commandLine)))
        return fail("There is no game in this folder. Start the Viewer in a game's folder, or name that with --dir.\n" +
                    pathToUtf8(absolutePath(gameFolder(commandLine))));
    const std::filesystem::path folder = settingsFolder(commandLine);
    GameConfig config = GameConfig::load(folder, gameFolder(commandLine));
    // The command line is applied before the first setting is read below, so the debug mode and
    // the window follow it too.
    commandLine.applyTo(config);
    const bool debugMode = config.getIcfValue("Game", "debug") == kDebugAccessCode;

    Result<std::unique_ptr<OWindow>> window =
        OWindow::create(wantedSize(config), config.getIcfValue("Game", "WinTitle"));
    if (!window)
        return fail(window.reason());
    // The lambda keeps a reference to the window. The window is declared before the log that gets
    // this lambda, so it is destroyed after it.
    const auto showAlert = [&](AlertKind kind, const std::string& title, const std::string& text) {
        showAlertBox(title, text);
        // Alerts of other kinds let the game go on.
        if (kind == AlertKind::Error)
            (*window)->quit(EXIT_FAILURE);
    };
    ViewerLog log(debugMode ? std::optional("viewer.log") : std::nullopt, showAlert);

    // The settings folder comes before the program's own. A folder named on the command line goes
    // ahead of both once the renderer is made.
    DataFolders dataFolders{folder, programFolder()};
    const Result<std::unique_ptr<GRenderOGL>> device = (*window)->createRenderer(dataFolders);
    if (!device)
        return fail(device.reason());
    // The editor starts the game among its own files, but a project may bring fonts.
    if (!commandLine.folder.empty())
        dataFolders.insert(dataFolders.begin(), pathFromUtf8(commandLine.folder));
    return Application({commandLine, config, debugMode, instance, **window, **device, dataFolders}).run();
}

} // namespace

int start(std::span<const std::string> arguments) {
    const Result<CommandLine> commandLine = CommandLine::parse(arguments);
    if (!commandLine) {
        std::cerr << commandLine.reason() << "\n\n" << CommandLine::usage();
        return EXIT_FAILURE;
    }
    if (commandLine->help) {
        std::cout << CommandLine::usage();
        return EXIT_SUCCESS;
    }
    enterGameFolder(*commandLine);
    // The working folder has to be settled by now, since gameFolder() may answer ".". The instance
    // lives until start() returns, and so spans the whole game.
    const SingleInstance instance(runtimeFolder(), gameFolder(*commandLine));
    if (instance.otherGame()) {
        showAlertBox("Error", "Another game is still open. Close it first.\n" + *instance.otherGame());
        return EXIT_FAILURE;
    }
    // Giving way to the Viewer that runs already is no failure, so the exit code is that of
    // success.
    if (!instance.isFirst()) {
        std::cerr << "The Viewer is running already, so its window was brought to the front.\n";
        return EXIT_SUCCESS;
    }
    watchForCrashes();
    keepFreedMemory(kKeptMegabytes);
    return play(*commandLine, instance);
}

} // namespace tessarine::viewer
