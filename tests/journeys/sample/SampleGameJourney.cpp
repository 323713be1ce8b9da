#include "tests/support/qt/QtTesting.h"

#include "common/formats/Scrambling.h"
#include "common/formats/xml/XmlText.h"
#include "export/pipeline/AfterExport.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/programs/Installation.h"
#include "tests/support/programs/ScriptedPeer.h"
#include "tests/support/project/TestEditor.h"

#include <QDirIterator>

namespace tessarine::test {
namespace {

constexpr QPoint kPlayButton(420, 410);
constexpr QPoint kPlayAgainButton(250, 570);
/// One firefly hardly moves from here.
constexpr QPoint kSlowFirefly(512, 376);

bool isGold(QRgb pixel) {
    return qRed(pixel) > 230 && qGreen(pixel) > 160 && qBlue(pixel) < 200;
}

struct SampleGame : testing::Test {
    SampleGame() { EXPECT_TRUE(copyFolder(sourceFolder() / "samples/Fireflies", toPath(folder / "Fireflies"))); }

    QtTemporaryFolder folder;
    QString project = folder / "Fireflies/Fireflies.ridova";
};

TEST_F(SampleGame, OpensWithoutAWarningAndIsSavedAsItWas) {
    TestEditor editor;
    ASSERT_TRUE(editor.storage.openProject(project));
    ASSERT_TRUE(editor.storage.saveProject());

    EXPECT_THAT(editor.prompts.texts(), testing::IsEmpty());
    for (const char* name : {"Fireflies.ridova", "Fireflies_Tablet_Global_Free.xml", "project.ridova"})
        EXPECT_EQ(folder.read(QString("Fireflies/") + name).toStdString(),
                  *readFile(sourceFolder() / "samples/Fireflies" / name))
            << name;
}

TEST_F(SampleGame, TheOtherEditorsOpenItWhenLevelComposerAsks) {
    const Display display;
    Installation installation(&display);
    installation.start(Program::LevelComposer, {project});
    // The editor starts the others through the hub, which reports it as missing until it has registered.
    ScriptedPeer watcher(peer::kAll);
    ASSERT_TRUE(watcher.connectTo(watcher.askPort(installation.hubPort(), folder / "Fireflies")));
    ASSERT_TRUE(waitUntil([&] {
        watcher.send("LC", Command::UpdateTextResources, {}, true);
        return watcher.drain().empty();
    }));

    for (const auto& [key, title] : {std::pair{"F6", "Asset ?Composer"}, {"F7", "Text ?Composer"}}) {
        ASSERT_FALSE(display.awaitWindow("^Fireflies Level Composer").isEmpty());
        display.press(key);
        EXPECT_FALSE(display.awaitWindow(title).isEmpty()) << title;
    }
}

TEST_F(SampleGame, ItsBuildIsPlayedToTheResultAndKeepsTheScore) {
    const Display display({1280, 900});
    Installation installation(&display);
    RunningProgram& exporter =
        installation.start(Program::Export, {"project_path", project, "path", folder / "out", "platformTypeId", "8"});
    ASSERT_EQ(exporter.awaitExit(), 0) << exporter.output();
    level::AppIcfOptions icf;
    icf.readEditorOptions(folder / "Fireflies", "Fireflies");
    RecordingPrompts prompts;
    const QString build = folder / "out/" + QDir(folder / "out").entryList({"linux_*"}).value(0);
    const Result<QString> playable =
        exporting::makePlayableFolder(build, "Tablet_Global_Free", icf, prompts, installation.binFolder());
    ASSERT_TRUE(playable) << playable.reason();
    ASSERT_TRUE(removeFolder(folder / "Fireflies"));

    RunningProgram& viewer = installation.start(Program::Viewer, {}, *playable);
    const QString window = display.awaitWindow("Game Viewer");
    ASSERT_FALSE(window.isEmpty());
    const QPoint origin = display.geometryOf(window).topLeft();
    const auto showsButtonAt = [&](QPoint point) { return isGold(display.screenshot().pixel(origin + point)); };
    ASSERT_TRUE(waitUntil([&] { return showsButtonAt(kPlayButton); }));
    display.click(window, kPlayButton);
    ASSERT_TRUE(waitUntil([&] { return !showsButtonAt(kPlayButton); }));
    // A firefly may pass over the place where the button will be, but not over both its ends.
    ASSERT_TRUE(waitUntil(
        [&] {
            display.click(window, kSlowFirefly);
            return showsButtonAt(kPlayAgainButton) && showsButtonAt(kPlayAgainButton + QPoint(215, 0));
        },
        3 * kDeadlineMs));
    viewer.process().terminate();
    ASSERT_EQ(viewer.awaitExit(), 0);

    QDirIterator saved(installation.homeFolder(), {"options.xml"}, QDir::Files, QDirIterator::Subdirectories);
    ASSERT_TRUE(saved.hasNext());
    const std::string text = unscrambled(*readFile(toPath(saved.next())));
    const auto options = parseXml(QByteArray::fromStdString(text));
    ASSERT_TRUE(options) << text;
    EXPECT_GT(options->intAttribute("best"), 0);
    EXPECT_EQ(options->intAttribute("best"), options->intAttribute("last"));
}

} // namespace
} // namespace tessarine::test
