#include "tests/journeys/losses/SharedWork.h"

#include "common/environment/LogLevels.h"
#include "common/files/Backups.h"

#include <QDir>
#include <QRegularExpression>

namespace tessarine::test {

namespace {

constexpr char kMainWindow[] = "Game Level Composer";

// Places in the main window, which fills the screen.
constexpr QPoint kRefreshButton{198, 45};
constexpr QPoint kLayoutsMenu{240, 10};
constexpr QPoint kLayoutBox{820, 100};
constexpr QPoint kLayoutRow{820, 127};
constexpr QPoint kObjectX{1180, 201};

} // namespace

SharedWork::SharedWork(const QString& userName, const QString& projectFile, std::mt19937& random)
    : m_projectFile(projectFile), m_random(random), m_disk(folder(), environment()) {
    environment().insert("USERNAME", userName);
    m_title = kMainWindow;
    const auto settings = m_installation.settings(programName(Program::LevelComposer));
    settings->setValue("editor_bak_save_mode", static_cast<int>(BackupMode::BesideFile));
    settings->setValue("editor_update_timer_interval", 7);
    // The log names what is deleted.
    QSettings options(m_installation.binFolder() + "/projects.ini", QSettings::IniFormat);
    options.beginGroup(folder().replace('/', "%2F"));
    options.setValue("editor_log_mode", kItemLogLevel);
    startHub();
}

int SharedWork::quit() const {
    constexpr int kMomentMs = 2000;
    static_cast<void>(waitUntil([this] {
        comeToRest();
        press("alt+F4");
        return waitUntil([this] { return !isRunning(); }, kMomentMs);
    }));
    return m_program->awaitExit();
}

void SharedWork::editAndSave() {
    comeToRest();
    const std::function<void()> steps[] = {
        [this] { copyRow(); },
        [this] { copyRow(); },
        [this] { moveObject(); },
        [this] { moveObject(); },
        [this] { moveObject(); },
        [this] { deleteRow(); },
        [this] { click(kRefreshButton); },
        [this] {
            click(kLayoutBox);
            m_display.press(below(2) == 0 ? "Down Return" : "Up Return");
        },
    };
    steps[below(std::size(steps))]();
}

void SharedWork::comeToRest() const {
    constexpr int kMostBoxes = 20;
    int boxes = 0;
    do
        m_display.press("Escape");
    while (++boxes < kMostBoxes && isRunning() && !titleInFront().contains(kMainWindow));
    click(kLayoutRow);
}

void SharedWork::chooseRow() const {
    QStringList keys;
    for (int screens = 1 + below(4); screens > 0; --screens)
        keys << "Down";
    // Each opens a row or goes on to what lies in it.
    for (int depth = 2 * below(3); depth > 0; --depth)
        keys << "Right";
    m_display.press(keys.join(' '));
}

void SharedWork::copyRow() const {
    chooseRow();
    m_display.press("ctrl+c ctrl+v");
}

void SharedWork::moveObject() const {
    static int lastX = 0;
    QStringList keys;
    for (int screens = 1 + below(4); screens > 0; --screens)
        keys << "Down";
    m_display.press(keys.join(' ') + " Right Right Right Right space");
    click(kObjectX);
    m_display.type(QString::number(++lastX));
    m_display.press("Return");
    if (below(3) > 0)
        click(kLayoutRow);
}

void SharedWork::deleteRow() {
    chooseRow();
    m_display.press("Delete");
    if (!awaitDialog("^Deletion$"))
        return;
    for (const SavedItems& items : savedItemsIn(m_projectFile))
        m_seen.insert(items);
    m_display.press("Return");
}

void SharedWork::changeLayouts() {
    comeToRest();
    const int layouts = savedItemsIn(m_projectFile).size();
    const bool adds = layouts < 2 || (layouts < 4 && below(2) == 0);
    click(kLayoutsMenu);
    m_display.press(adds ? "Down Return" : "Down Down Return");
    if (!awaitDialog(adds ? "^New layout$" : "^Delete layout$"))
        return;
    QStringList keys;
    for (int row = below(adds ? 5 : layouts); row > 0; --row)
        keys << "Down";
    m_display.press((keys << "space"
                          << "Return")
                        .join(' '));
    if (adds)
        m_display.press("space Tab space Return");
    else if (awaitDialog("^Deletion$"))
        m_display.press("alt+y");
}

bool SharedWork::awaitDialog(const QString& title) const {
    constexpr int kMomentMs = 3000;
    return waitUntil([&] { return !isRunning() || !m_display.findWindow(title).isEmpty(); }, kMomentMs) && isRunning();
}

QSet<int> SharedWork::deletedItems() const {
    QSet<int> deleted;
    const QDir logs(m_installation.binFolder() + "/system/logs");
    for (const QString& name : logs.entryList({"log_LevelComposer*"}, QDir::Files)) {
        const QString log = readFile(logs.filePath(name)).valueOr({});
        static const QRegularExpression kDeletion("Delete \\w+ obj id: (\\d+);");
        for (auto match = kDeletion.globalMatch(log); match.hasNext();) {
            for (const int id : withContent(match.next().captured(1).toInt(), m_seen))
                deleted << id;
        }
    }
    return deleted;
}

} // namespace tessarine::test
