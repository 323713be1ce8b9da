/*
 * Plays a game the way a user would: programs run from a private installation, input reaches the
 * window through xdotool, and results are read back from screenshots or from the options file that
 * the game saves. `exportBuild` makes a folder that `start` can take; `start` and
 * `pressPlayInEditor` both end in `awaitViewer`, which sets the window id that the pointer and
 * picture methods need. Waiting methods report the game's state before they return false, so a
 * failed test leaves something to look at.
 */
#include "tests/support/playing/PlayedGame.h"

#include "common/files/Files.h"
#include "tests/support/programs/ScriptedPeer.h"
#include "viewer/base/GData.h"

#include <QDirIterator>

#include <iostream>

namespace tessarine::test {
namespace {

constexpr char kLinuxPlatform[] = "8";

QString firstFolder(const QString& parent, const QString& pattern) {
    return parent + '/' + QDir(parent).entryList({pattern}, QDir::Dirs | QDir::NoDotAndDotDot).value(0, pattern);
}

QStringList moveCommand(const QString& window, QPoint point) {
    return {"mousemove", "--window", window, QString::number(point.x()), QString::number(point.y())};
}

} // namespace

QString PlayedGame::exportBuild(const QString& projectFile, const QStringList& settings) {
    // The count goes up here and is reused below, so the first call works with "export1" and
    // "build1" and a second call never mixes its files with them.
    const QString exported = m_builds / QString("export%1").arg(++m_buildCount);
    const QString playable = m_builds / QString("build%1").arg(m_buildCount);
    QDir().mkpath(exported);
    const QStringList arguments{"project_path", projectFile, "path", exported, "platformTypeId", kLinuxPlatform};
    RunningProgram& run = installation.start(Program::Export, arguments + settings);
    if (run.awaitExit(3 * kDeadlineMs) != 0)
        return {};

    // Of the two folders that an export makes, the build is the one with the platform's name in front.
    const QFileInfo project(projectFile);
    const QString build = firstFolder(exported, "*_" + project.baseName() + "_*");
    std::error_code error;
    // The order matters. Copying the "common" folder creates the playable folder, so the two
    // single files at the end land inside it, and the project's own files replace any of the same
    // name from the export.
    for (const QString& part : {build + "/common", firstFolder(build + "/platforms", "*"), project.path() + "/app.icf",
                                project.path() + "/viewer.xml"}) {
        using enum std::filesystem::copy_options;
        // A later copy that succeeds would clear the error, so the first failure ends the copying.
        if (!error)
            std::filesystem::copy(toPath(part), toPath(playable), recursive | overwrite_existing, error);
    }
    EXPECT_FALSE(error) << error.message();
    return error ? QString() : playable;
}

bool PlayedGame::start(const QString& folder, const QStringList& arguments) {
    if (folder.isEmpty())
        return false;
    m_viewer = &installation.start(Program::Viewer, arguments, folder);
    return awaitViewer();
}

bool PlayedGame::startFromEditor(const QString& projectFile) {
    return !openInEditor(projectFile).isEmpty() && pressPlayInEditor();
}

QString PlayedGame::openInEditor(const QString& projectFile) {
    installation.start(Program::LevelComposer, {projectFile});
    const QFileInfo project(projectFile);
    // The hub reports the editor as missing until it has registered.
    ScriptedPeer watcher(peer::kAll);
    // The watcher first asks the hub for the project's port and then connects there. Each round
    // sends a message to the editor and collects what comes back; a round with no report of a
    // missing editor means that it has joined.
    const bool joined = watcher.connectTo(watcher.askPort(installation.hubPort(), project.path())) && waitUntil([&] {
                            watcher.send("LC", Command::UpdateTextResources, {}, true);
                            return watcher.drain().empty();
                        });
    return joined ? display.awaitWindow(project.baseName() + " Level Composer") : QString();
}

bool PlayedGame::pressPlayInEditor() {
    // The editor starts this game, so there is no process of ours to read. `output` is then empty
    // instead of showing an earlier game's text, and `quit` must not be called.
    m_viewer = nullptr;
    display.press("F5");
    return awaitViewer();
}

bool PlayedGame::awaitViewer() {
    m_window = display.awaitWindow(kViewerWindow);
    if (m_window.isEmpty())
        keepPicture("no-game");
    return !m_window.isEmpty();
}

bool PlayedGame::quit() {
    display.close(m_window);
    // The output is checked after the exit, so an error printed while closing still counts.
    return m_viewer->awaitExit() == 0 && !output().contains("tvm_error") && display.awaitClosed(kViewerWindow);
}

void PlayedGame::pointer(QPoint point, const QStringList& then) const {
    // The move and the button go to one xdotool call, so the button acts where the pointer has
    // just arrived.
    display.xdotool(moveCommand(m_window, point) + then);
}

void PlayedGame::moveTo(QPoint point) const {
    pointer(point, {});
}

void PlayedGame::press(QPoint point) const {
    pointer(point, {"mousedown", "1"});
}

void PlayedGame::release(QPoint point) const {
    pointer(point, {"mouseup", "1"});
}

void PlayedGame::drag(const QList<QPoint>& path) const {
    // Each leg is cut into four moves, each a call of its own. From (0, 0) to (100, 40) the
    // pointer stops at (25, 10), (50, 20), (75, 30) and (100, 40). The path needs at least one
    // point.
    constexpr int kSteps = 4;
    press(path.first());
    for (int leg = 1; leg < path.size(); ++leg) {
        for (int step = 1; step <= kSteps; ++step)
            moveTo(path[leg - 1] + (path[leg] - path[leg - 1]) * step / kSteps);
    }
    release(path.last());
}

// One xdotool call carries the whole stroke, with 20 ms after each point, so five points take
// about a tenth of a second.
void PlayedGame::sweep(const QList<QPoint>& path) const {
    QStringList commands = moveCommand(m_window, path.first()) + QStringList{"mousedown", "1"};
    for (const QPoint point : path)
        commands += moveCommand(m_window, point) + QStringList{"sleep", "0.02"};
    display.xdotool(commands + QStringList{"mouseup", "1"});
}

bool PlayedGame::awaitPicture(const std::function<bool(const QImage&)>& isRight) const {
    const bool seen = !display.awaitPicture(m_window, isRight).isNull();
    if (!seen)
        reportState();
    return seen;
}

bool PlayedGame::awaitColour(QPoint point, const QColor& colour) const {
    return awaitPicture(
        [&](const QImage& shown) { return shown.valid(point) && isNear(shown.pixelColor(point), colour); });
}

void PlayedGame::reportState() const {
    keepPicture("unexpected");
    viewer::GData options;
    std::cerr << display.describeWindows() << "\nThe game has saved:\n"
              << (options.load(toPath(optionsFile()), true) ? options.toXml() : "nothing") << '\n';
}

void PlayedGame::keepPicture(const QString& name) const {
    const QString folder = qEnvironmentVariable("TESSARINE_PICTURES");
    if (!folder.isEmpty() && QDir().mkpath(folder))
        picture().save(folder + '/' + name + ".png");
}

bool PlayedGame::isNear(const QColor& seen, const QColor& wanted) {
    // The channel that differs most decides, and alpha is ignored. A wanted red of 200 accepts 177
    // to 223.
    constexpr int kTolerance = 24;
    return std::max({std::abs(seen.red() - wanted.red()), std::abs(seen.green() - wanted.green()),
                     std::abs(seen.blue() - wanted.blue())}) < kTolerance;
}

QString PlayedGame::optionsFile() const {
    // Searched anew on each call, because the file may appear at any time while the game runs.
    QDirIterator saved(installation.homeFolder(), {"options.xml"}, QDir::Files, QDirIterator::Subdirectories);
    return saved.hasNext() ? saved.next() : QString();
}

QString PlayedGame::option(const QString& path) const {
    viewer::GData options;
    return options.load(toPath(optionsFile()), true) ? QString::fromStdString(options.getValue(path.toStdString()))
                                                     : QString();
}

bool PlayedGame::awaitOption(const QString& path, const QString& value) const {
    // The file is loaded again on each try. A file that can't be loaded reads as an empty value,
    // so waiting for an empty value can succeed before the game has saved.
    const bool seen = waitUntil([&] { return option(path) == value; });
    if (!seen)
        reportState();
    return seen;
}

} // namespace tessarine::test
