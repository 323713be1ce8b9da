#include "tests/journeys/losses/Work.h"

#include "common/formats/xml/XmlText.h"
#include "project/model/items/Scene.h"
#include "tests/support/project/TestEditor.h"

#include <QDateTime>
#include <QDir>

namespace tessarine::test {

namespace {

using level::SaveMode;

/// A project of two layouts, whose one screen shows a picture all over.
class LevelComposerWork : public Work {
public:
    explicit LevelComposerWork(SaveMode mode) : m_path(m_maker.createProject("Game", SaveMode::OneFile, 2)) {
        const QString image = QString::number(m_maker.addImage("wall", {1024, 768}));
        level::Scene& scene = m_maker.addScene(m_maker.addScreen("Play"), "Stage");
        m_maker.addObject(scene, "image", "wall", {{"res", image}});
        m_sceneId = scene.id();
        EXPECT_TRUE(m_maker.storage.saveProject(m_path, mode, {.removeOld = true}));
        m_maker.storage.closeProject();
        // Its fonts would be offered at every start.
        EXPECT_TRUE(writeFile(folder() + "/app.icf", "[Game]\n"));
        m_installation.settings(programName(Program::LevelComposer))
            ->setValue("editor_bak_save_mode", static_cast<int>(BackupMode::BesideFile));
        startHub();
    }

    QString folder() const override { return m_maker.folder / "Game"; }
    bool open() override { return start(Program::LevelComposer, {m_path}, "Game Level Composer"); }

protected:
    [[nodiscard]] int screensIn(const QString& file, const QString& list) const {
        const auto root = readXmlFile(folder() + '/' + file);
        return root ? static_cast<int>((*root)->ensureChild(list).children("scr").size()) : -1;
    }

    TestEditor m_maker;
    QString m_path;
    int m_sceneId = 0;
};

class AddingScreensToOneFile : public LevelComposerWork {
public:
    AddingScreensToOneFile() : LevelComposerWork(SaveMode::OneFile) {}

    QList<int> storedNumbers() const override {
        return {screensIn("Game_L1_Global_Free.xml", "screens"), screensIn("Game_L2_Global_Free.xml", "screens"),
                screensIn("Game.ridova", "folders")};
    }
    bool open() override {
        const QList<int> screens = storedNumbers();
        if (!LevelComposerWork::open())
            return false;
        // A layout that was written without the project file holds ids that this one has not counted.
        if (screens.first() > screens.last())
            acceptBox("^Warning$");
        // The other layout has got what only the first one had.
        if (screens[0] != screens[1])
            acceptBox("^Warning$");
        return true;
    }
    void editAndSave() override { press("ctrl+c ctrl+v ctrl+s"); }
    void saveAgain() override {
        acceptBox();
        press("ctrl+s");
    }
};

/// A command of the tree is written at once: the id file, the scene, the screen and the project file.
class AddingScreensToSplitProject : public LevelComposerWork {
public:
    AddingScreensToSplitProject() : LevelComposerWork(SaveMode::Split) {}

    QList<int> storedNumbers() const override { return {screensIn("Game.ridova", "folders")}; }
    bool open() override {
        // A scene that was written without its screen is reported as lost. The answer is "Cancel".
        const QDir scenes(folder() + "/scenes_L1_Global_Free");
        const bool hasLostScenes = scenes.entryList({"*.scene"}).size() > storedNumbers().first();
        if (!LevelComposerWork::open())
            return false;
        // That box has no title to be searched for.
        if (hasLostScenes && await([this] { return titleInFront() == "LevelComposer"; }))
            m_display.press("Return");
        return true;
    }
    void editAndSave() override { press("ctrl+c ctrl+v"); }
    void saveAgain() override {
        acceptBox();
        press("ctrl+v");
    }
};

class EditingSplitScene : public LevelComposerWork {
public:
    EditingSplitScene() : LevelComposerWork(SaveMode::Split) {}

    QList<int> storedNumbers() const override {
        const auto scene = readXmlFile(sceneFile("scene"));
        return {scene ? (*scene)->ensureChild("obj").intAttribute("x") : -1};
    }
    /// Goes on into edit mode, which a disk that is already full would refuse.
    bool open() override {
        const QDateTime staleLockTime = QFileInfo(sceneFile("lock")).lastModified();
        if (!LevelComposerWork::open())
            return false;
        click(kActualSizeButton);
        press("Right Down space");
        return await([&] {
            const QFileInfo lock(sceneFile("lock"));
            return lock.size() > 0 && lock.lastModified() != staleLockTime;
        });
    }
    void editAndSave() override {
        click(kOnTheWall);
        press("Right");
        click(kEditModeButton);
    }
    void saveAgain() override {
        acceptBox();
        acceptBox("^Warning$");
    }

private:
    static constexpr QPoint kOnTheWall{500, 400};
    static constexpr QPoint kActualSizeButton{196, 45};
    static constexpr QPoint kEditModeButton{156, 45};

    [[nodiscard]] QString sceneFile(const QString& suffix) const {
        return folder() + QString("/scenes_L1_Global_Free/%1.%2").arg(m_sceneId).arg(suffix);
    }
};

} // namespace

std::unique_ptr<Work> addingScreensToOneFile() {
    return std::make_unique<AddingScreensToOneFile>();
}

std::unique_ptr<Work> addingScreensToSplitProject() {
    return std::make_unique<AddingScreensToSplitProject>();
}

std::unique_ptr<Work> editingSplitScene() {
    return std::make_unique<EditingSplitScene>();
}

} // namespace tessarine::test
