/*
 * Plays one user of the level composer with clicks and keys, and picks each action at random. The
 * constructor writes the settings before the program starts, and open() finds the window that
 * later clicks aim at. Commands go through act(), which brings the window back to a known state
 * first. deleteRow() notes what the project files hold before it confirms, and deletedItems()
 * joins these notes with the ids in the program's logs.
 */
#include "tests/journeys/losses/SharedWork.h"

#include "common/environment/LogLevels.h"
#include "common/files/qt/Backups.h"

#include <QDir>
#include <QRegularExpression>

namespace tessarine::test {

namespace {

constexpr char kMainWindow[] = "Game Level Composer";

// Places in the main window.
constexpr QPoint kRefreshButton{198, 45};
constexpr QPoint kLayoutsMenu{240, 10};
constexpr QPoint kLayoutBox{820, 100};
constexpr QPoint kLayoutRow{820, 127};
constexpr QPoint kObjectX{1180, 201};

} // namespace

SharedWork::SharedWork(const QString& userName, const QString& projectFile, std::mt19937& random)
    : m_projectFile(projectFile), m_random(random), m_disk(QFileInfo(projectFile).path(), environment()) {
    environment().insert("USERNAME", userName);
    m_title = kMainWindow;
    const auto settings = m_installation.settings(programName(Program::LevelComposer));
    settings->setValue("editor_bak_save_mode", static_cast<int>(BackupMode::BesideFile));
    settings->setValue("editor_update_timer_interval", 7);
    // The log names what is deleted.
    QSettings options(m_installation.binFolder() + "/projects.ini", QSettings::IniFormat);
    // QSettings takes a slash as the border between groups, so the path is encoded to stay a
    // single group name.
    options.beginGroup(folder().replace('/', "%2F"));
    options.setValue("editor_log_mode", kItemLogLevel);
    startHub();
}

bool SharedWork::open() {
    m_disk.reset();
    if (!start(Program::LevelComposer, {m_projectFile}, m_title))
        return false;
    m_window = m_display.findWindow(m_title);
    return true;
}

// Closes the window again every two seconds until the program has ended. The result of the wait is
// dropped, because the exit code tells how it went.
int SharedWork::quit() const {
    constexpr int kMomentMs = 2000;
    static_cast<void>(waitUntil([this] {
        act(QStringList{"key", "alt+F4"});
        return waitUntil([this] { return !isRunning(); }, kMomentMs);
    }));
    return m_program->awaitExit();
}

void SharedWork::editAndSave() {
    // Of eight equal chances, three copy a row, two move an object, and one each deletes,
    // refreshes or changes the current layout.
    switch (below(8)) {
    case 0:
    case 1:
    case 2:
        // Two steps to the right lead one level down, so the depths 0, 2 and 4 stand for a screen,
        // a scene and an object.
        return act(rowKeys(2 * below(3)) + QStringList{"ctrl+c", "ctrl+v"});
    case 3:
    case 4:
        return moveObject();
    case 5:
        return deleteRow();
    case 6:
        return act(clickAt(kRefreshButton));
    default:
        return act(clickAt(kLayoutBox) + QStringList{"key", below(2) == 0 ? "Down" : "Up", "Return"});
    }
}

// The click on the layout's row gives all row keys the same starting point. A gesture has to begin
// with a command of xdotool, such as "key", because the click before it ends with a finished
// "sleep".
void SharedWork::act(const QStringList& gesture) const {
    // In one go, since a new process for each key would take most of the time.
    m_display.xdotool(QStringList{"key", "Escape", "Escape"} + clickAt(kLayoutRow) + gesture);
}

QStringList SharedWork::clickAt(QPoint point) const {
    // Keys would overtake a press that the window manager still holds back.
    return {"mousemove", "--window", m_window, QString::number(point.x()), QString::number(point.y()), "click",
            "1",         "sleep",    "0.1"};
}

QStringList SharedWork::rowKeys(int depth) const {
    QStringList keys{"key"};
    for (int screens = 1 + below(4); screens > 0; --screens)
        keys << "Down";
    // Each opens a row or goes on to what lies in it.
    for (; depth > 0; --depth)
        keys << "Right";
    return keys;
}

void SharedWork::moveObject() const {
    // Shared by all users in this process, so each edit types a larger number than any before it,
    // whoever makes it. A smaller x found later therefore means a lost edit.
    static int lastX = 0;
    constexpr int kToObjects = 4;
    QStringList keys{"key"};
    for (const QChar digit : QString::number(++lastX))
        keys << digit;
    act(rowKeys(kToObjects) + QStringList{"space", "sleep", "0.5"} + clickAt(kObjectX) + keys + QStringList{"Return"});
}

void SharedWork::deleteRow() {
    act(rowKeys(2 * below(3)) + QStringList{"Delete"});
    if (!awaitDialog("^Deletion$"))
        return;
    // Read while the question is still open, since the files may no longer show what lay in the
    // row once it is confirmed.
    for (const SavedItems& items : savedItemsIn(m_projectFile))
        m_seen.insert(items);
    m_display.press("Return");
}

void SharedWork::changeLayouts() {
    const int layouts = savedItemsIn(m_projectFile).size();
    // A single layout always gets a second one, two or three grow or shrink by chance, and four or
    // more only shrink.
    const bool adds = layouts < 2 || (layouts < 4 && below(2) == 0);
    act(clickAt(kLayoutsMenu) +
        (adds ? QStringList{"key", "Down", "Return"} : QStringList{"key", "Down", "Down", "Return"}));
    if (!awaitDialog(adds ? "^New layout$" : "^Delete layout$"))
        return;
    QStringList keys{"key"};
    // When deleting, the choice stays within the list: three layouts give zero to two steps down.
    for (int row = below(adds ? 5 : layouts); row > 0; --row)
        keys << "Down";
    m_display.xdotool(keys + QStringList{"space", "Return"});
    if (adds) {
        m_display.press("space Tab space Return");
    } else if (awaitDialog("^Deletion$")) {
        m_display.press("alt+y");
    }
}

bool SharedWork::awaitDialog(const QString& title) const {
    constexpr int kMomentMs = 2000;
    // The wait also ends when the program dies, so isRunning() is asked again to keep that from
    // counting as a dialog.
    return waitUntil([&] { return !isRunning() || !m_display.findWindow(title).isEmpty(); }, kMomentMs) && isRunning();
}

QSet<int> SharedWork::deletedItems() const {
    QSet<int> deleted;
    const QDir logs(m_installation.binFolder() + "/system/logs");
    for (const QString& name : logs.entryList({"log_LevelComposer*"}, QDir::Files)) {
        const QString log = readFile(logs.filePath(name)).valueOr({});
        static const QRegularExpression kDeletion("Delete \\w+ obj id: (\\d+);");
        for (auto match = kDeletion.globalMatch(log); match.hasNext();) {
            // The log names only the deleted item, so what lay in it comes from the notes.
            for (const int id : withContent(match.next().captured(1).toInt(), m_seen))
                deleted << id;
        }
    }
    return deleted;
}

} // namespace tessarine::test
