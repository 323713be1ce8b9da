/*
 * Runs the real export program and judges it by its exit code, its output and the game it builds.
 * The fixture saves a small project first; the tests then start the exporter without a display,
 * with one, or through the hub. Another test damages a copy of a sample and expects the exporter
 * to succeed while naming the damage. Exit code 0 can thus come with warnings, while 1 means a
 * failure, a cancelled export or wrong arguments.
 */
#include "tests/support/programs/Installation.h"

#include "common/formats/pictures/PictureFile.h"
#include "export/pipeline/AfterExport.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/programs/ScriptedPeer.h"
#include "tests/support/project/TestEditor.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonObject>

namespace tessarine::test {
namespace {

// Holds a project with two pictures and a text, which is already saved when a test begins. A test
// that changes the project through the editor has to save it again before it exports.
class ExportJourney : public testing::Test {
protected:
    ExportJourney() {
        editor.addSystemImage();
        level::Scene& scene = editor.addScene(editor.addScreen("first"), "scene");
        const auto place = [&](const QString& name, QSize size, const QColor& colour, const QString& x) {
            editor.addObject(scene, "image", name,
                             {{"res", QString::number(editor.addImage(name, size, colour))}, {"x", x}});
        };
        place("wide", {200, 60}, Qt::red, "-100");
        // Alpha 128 lets the red picture show through where the two overlap, so comparing the
        // played pictures also covers blending.
        place("glass", {90, 240}, QColor(0, 0, 255, 128), "0");
        const QString text = QString::number(editor.addText("Ready to play"));
        editor.addObject(
            scene, "text", "title",
            {{"txtID", text}, {"y", "-250"}, {"w", "600"}, {"h", "100"}, {"fs", "40"}, {"fc1", "ff00ff00"}});
        // ASSERT_TRUE returns from its function with a value-less return, which a constructor does
        // not allow, so the check is an EXPECT_TRUE.
        EXPECT_TRUE(editor.storage.saveProject());
    }

    // Reads project at the time of the call, so a test that changes the path gets arguments for
    // the new one.
    [[nodiscard]] QStringList arguments() const {
        return {"project_path", Wine::pathFor(project), "path", Wine::pathFor(editor.folder / "out")};
    }

    // Looks at every second pixel in both directions for pure red and pure green, which is enough
    // for areas of this size. The blue is not looked for, because its blended colour depends on
    // what lies beneath it.
    static bool showsEverything(const QImage& picture) {
        QSet<QRgb> colours;
        for (int y = 0; y < picture.height(); y += 2) {
            for (int x = 0; x < picture.width(); x += 2)
                colours.insert(picture.pixel(x, y));
        }
        return colours.contains(qRgb(255, 0, 0)) && colours.contains(qRgb(0, 255, 0));
    }

    // Must stay above project, whose initialiser calls createProject() on it. Members are built in
    // the order of their declaration.
    TestEditor editor;
    QString project = editor.createProject();
};

TEST_F(ExportJourney, WithoutDisplayOrHubGivesABuildThatLooksLikeTheProject) {
    Installation headless;
    RunningProgram& exporter = headless.start(Program::Export, arguments());
    ASSERT_EQ(exporter.awaitExit(), 0) << exporter.output();
    // The end of the build's name is not known here, hence the pattern. The size check below also
    // rules out a second build.
    const QStringList builds = QDir(editor.folder / "out").entryList({"ios_best_size_Game_*"});
    ASSERT_EQ(builds.size(), 1);
    const Result<QString> playable =
        exporting::makePlayableFolder(editor.folder / "out/" + builds[0], "L1_Global_Free", editor.settings.icf,
                                      editor.prompts, headless.binFolder());
    ASSERT_TRUE(playable) << playable.reason();

    const Display display({1280, 900});
    Installation desktop(&display);
    // The two runs are compared pixel by pixel, so the pointer is moved to the corner, where it
    // should neither cover an object nor make one react.
    display.xdotool({"mousemove", "0", "0"});
    QImage picture;
    const auto play = [&](const QString& folder, const std::function<bool()>& isRight) {
        RunningProgram& viewer = desktop.start(Program::Viewer, {}, folder);
        const QString window = display.awaitWindow("Game");
        // The comma stores the picture before isRight() looks at it. When the wait ends, picture
        // still holds the last one seen.
        const auto isShown = [&](const QImage& seen) { return picture = seen, isRight(); };
        EXPECT_FALSE(display.awaitRest(window, isShown).isNull()) << viewer.output();
        // The viewer has to be gone before the next run, or awaitWindow() could find the old
        // window again.
        viewer.requestEnd();
        EXPECT_EQ(viewer.awaitExit(), 0) << viewer.output();
    };
    // The viewer is started right in the project's folder here and gets the res files that lie
    // beside the programs. Files that the project already has are kept.
    ASSERT_TRUE(copyFolder(desktop.binFolder() + "/res", editor.folder / "Game/res", IfExists::Skip));
    play(editor.folder / "Game", [&] { return showsEverything(picture); });
    const QImage fromProject = picture;

    // The project is closed and its folder deleted before the build is played, so the build cannot
    // borrow a file from it.
    editor.storage.closeProject();
    ASSERT_TRUE(removeFolder(editor.folder / "Game"));
    // The build must match the project's own picture exactly, with no tolerance.
    play(*playable, [&] { return picture == fromProject; });
}

TEST_F(ExportJourney, WithoutDisplayAFailureEndsWithOneAndNamesTheFile) {
    Installation headless;
    // The picture's path is made relative to the Game folder and then put behind "Game/", because
    // write() is given a path below editor.folder.
    editor.folder.write(
        "Game/" + QDir(editor.folder / "Game").relativeFilePath(editor.storage.resources().filePath("wide.png")),
        "no picture");
    RunningProgram& corrupt = headless.start(Program::Export, arguments());
    EXPECT_EQ(corrupt.awaitExit(), 1);
    EXPECT_TRUE(corrupt.output().contains("wide.png")) << corrupt.output();

    // No file has this name. The exporter must name the path in the form in which it received it,
    // so the check converts it in the same way.
    project += ".absent";
    RunningProgram& missing = headless.start(Program::Export, arguments());
    EXPECT_EQ(missing.awaitExit(), 1);
    EXPECT_TRUE(missing.output().contains(Wine::pathFor(project))) << missing.output();

    // The argument "path" is left out. That must be what is reported, although the project named
    // here is absent too.
    RunningProgram& incomplete = headless.start(Program::Export, {"project_path", project});
    EXPECT_EQ(incomplete.awaitExit(), 1);
    EXPECT_TRUE(incomplete.output().contains("Usage: ")) << incomplete.output();
}

TEST(ExportsUsage, IsPrintedWithAndWithoutADisplay) {
    const Display display;
    // Both elements of the braces need the same type, hence the cast of the null pointer, which
    // stands for no display.
    for (const Display* shown : {&display, static_cast<const Display*>(nullptr)}) {
        Installation installation(shown);
        // Asking for help ends with 0. No arguments at all, or one too many after a complete set,
        // end with 1. The usage is printed in each case.
        const std::pair<QStringList, int> cases[] = {
            {{"--help"}, 0}, {{"-h"}, 0}, {{}, 1}, {{"project_path", "P", "path", "out", "--fast"}, 1}};
        for (const auto& [arguments, exitCode] : cases) {
            RunningProgram& exporter = installation.start(Program::Export, arguments);
            EXPECT_EQ(exporter.awaitExit(), exitCode) << arguments.join(' ');
            EXPECT_TRUE(exporter.output().contains("Usage: ")) << arguments.join(' ');
        }
    }
}

// Files of the copied sample are cut short, emptied, replaced by pointers of Git LFS or referred
// to in another spelling. The output must name them while the exit code stays 0.
TEST(ExportOfASample, WithoutDisplayTellsWhatTheGameWillLackThoughItHasSucceeded) {
    const QtTemporaryFolder folder;
    const QString game = folder / "Arcade";
    ASSERT_TRUE(copyFolder(sourceFolder() / "samples/Arcade", toPath(game)));
    // Checking that the old text occurs keeps a changed sample from turning a replacement into one
    // that does nothing.
    const auto replace = [&](const QString& name, const QByteArray& old, const QByteArray& now) {
        QByteArray text = folder.read("Arcade/" + name);
        ASSERT_TRUE(text.contains(old)) << old.toStdString();
        folder.write("Arcade/" + name, text.replace(old, now));
    };
    const QByteArray sound = folder.read("Arcade/art/sounds/press.ogg");
    // The first half keeps the beginning of a real sound, which makes this a different case from
    // the empty win.ogg below.
    folder.write("Arcade/art/sounds/press.ogg", sound.left(sound.size() / 2));
    folder.write("Arcade/art/sounds/win.ogg", "");
    // A checkout without Git LFS leaves such a pointer in place of the content. The output must
    // tell it apart from a damaged file.
    folder.write("Arcade/art/sounds/pop.ogg",
                 "version https://git-lfs.github.com/spec/v1\noid sha256:4d7a\nsize 12345\n");
    folder.write("Arcade/art/puzzles/garden_hedges.msk", "");
    // The backdrop is encoded anew as a JPEG, because the expected message about a premature end
    // is one for JPEG data. art.vova then has to name the new file.
    const QByteArray photo = encodePicture(QImage(game + "/art/interface/backdrop.png"), "jpg");
    folder.write("Arcade/art/interface/backdrop.jpg", photo.left(photo.size() / 2));
    replace("art/art.vova", "\"backdrop.png\"", "\"backdrop.jpg\"");
    folder.write("Arcade/art/fonts/bold.ttf", folder.read("Arcade/art/fonts/bold.ttf").left(20'000));
    folder.write("Arcade/levels/words.xml", folder.read("Arcade/levels/words.xml").left(100));
    folder.write("Arcade/text.db", folder.read("Arcade/text.db").left(20'000));
    folder.write("Arcade/viewer.db", "version https://git-lfs.github.com/spec/v1\n");
    // The file stays as it is and only the reference gets capitals and a backslash. The output is
    // expected to say levels/bubbles.xml.
    replace("Arcade_Tablet_Global_Free.xml", "\"levels/bubbles.xml\"", "\"Levels\\Bubbles.xml\"");
    // Two objects now share the id 1004, and the output must list bubble_game and jewel_board
    // together.
    replace("Arcade_Tablet_Global_Free.xml", "id=\"1420\"", "id=\"1004\"");

    Installation headless;
    RunningProgram& exporter = headless.start(Program::Export, {"project_path", Wine::pathFor(game + "/Arcade.ridova"),
                                                                "path", Wine::pathFor(folder / "out")});
    EXPECT_EQ(exporter.awaitExit(), 0);
    // Without carriage returns, the expected texts that contain a line break also match output
    // with the line ends of Windows.
    const QString output = exporter.output().remove('\r');
    // Texts that run on past a line break also check that an indented line follows the file's
    // name, as "screen:" does after press.ogg.
    for (const char* words :
         {"press.ogg: damaged\n    screen:", "win.ogg: empty",
          "garden_hedges.msk: empty\n    screen:", "art/interface/backdrop.jpg: Corrupt JPEG data: premature end",
          "pop.ogg: only a pointer of Git LFS", "bold.ttf: damaged\n    menu/", "words.xml: damaged\n    ",
          "text.db: damaged\n", "viewer.db: only a pointer of Git LFS", "levels/bubbles.xml\n    ",
          "/bubble_game (id=", "Name: bubble_game , ID: 1004\nName: jewel_board , ID: 1004"})
        EXPECT_TRUE(output.contains(words)) << words << "\n in " << output;
    // The files among these were left intact, so naming one would be a false alarm.
    for (const char* noise : {"place.ogg", "main.ttf", "jewels.xml", "initLogFile"})
        EXPECT_FALSE(output.contains(noise)) << output;
}

TEST_F(ExportJourney, CanBeCancelledWhileAnEncoderHangs) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << "The encoder is a script for this system.";
    const Display display;
    Installation desktop(&display);
    // The script leaves a file with the ending .started beside itself and then hangs. With exec
    // the sleep takes the place of the shell, so ending the process that the exporter started also
    // ends the sleep.
    const QString encoder = editor.folder.write("tools/imgCompress/tools/pvr/PVRTexToolCL",
                                                "#!/bin/sh\ntouch \"$0.started\"\nexec sleep 120\n");
    // A script has to be readable as well as executable, because its interpreter opens the file.
    ASSERT_TRUE(QFile::setPermissions(encoder, QFile::ReadOwner | QFile::ExeOwner));
    // The exporter takes the folder of its tools from the settings of LevelComposer, so the value
    // is stored under that program's name.
    desktop.settings(programName(Program::LevelComposer))
        ->setValue("editor_custom_tools_path", editor.folder / "tools");
    const QStringList compressed{"platformTypeId",    "8", "TextureQuality",    "1",
                                 "OptimizationIndex", "1", "ConverToPVRFormat", "true"};
    RunningProgram& exporter = desktop.start(Program::Export, arguments() + compressed);
    // Until this file exists the encoder is not running, and Escape would cancel some earlier
    // step.
    ASSERT_TRUE(waitUntil([&] { return QFileInfo::exists(encoder + ".started"); })) << exporter.output();

    // The key cancels the progress, and then closes the box that reports the failure.
    ASSERT_TRUE(waitUntil([&] {
        display.press("Escape");
        return !exporter.isRunning();
    }));
    EXPECT_EQ(exporter.awaitExit(), 1);
}

TEST_F(ExportJourney, StartedThroughTheHubItEndsTheEditorsReadModeAndTellsWhatTheGameWillLack) {
    // No file of this name exists, which gives the export a reason to warn while it still
    // succeeds.
    editor.addObject(*editor.layout().getScenes().first(), "video", "intro", {{"file", "gone.ogv"}});
    ASSERT_TRUE(editor.storage.saveProject());
    Installation headless;
    // Set before the hub starts, because a program gets its environment at its start and the
    // exporter is started by the hub.
    headless.environment().insert("QT_QPA_PLATFORM", "offscreen");
    headless.start(Program::EditorHub);
    ScriptedPeer levelComposer(peer::kLevelComposer);
    ASSERT_TRUE(levelComposer.join(headless.hubPort(), editor.storage.getProjectDir()));
    levelComposer.send(peer::kHub, Command::StartEditor,
                       QJsonObject{{"name", peer::kExport},
                                   {"path", headless.binFolder()},
                                   {"args", QJsonArray::fromStringList(arguments())}});

    EXPECT_TRUE(levelComposer.await(Command::ReadMode));
    const std::optional<LinkMessage> end = levelComposer.await(Command::EndExport);
    ASSERT_TRUE(end);
    // Only the name of the build is kept. The path before it may be written for Wine, while the
    // check looks below editor.folder.
    const QString build = end->params.toString().section('/', -1);
    EXPECT_TRUE(editor.folder.exists("out/" + build + "/common/imgs/res.dat")) << end->params.toString();
    const std::optional<LinkMessage> warnings = levelComposer.await(Command::ShowError);
    EXPECT_TRUE(warnings && warnings->params.toString().contains("gone.ogv"));
    // The hub started the exporter, so there is no RunningProgram to wait for and its process is
    // looked up instead.
    EXPECT_TRUE(waitUntil([&] { return headless.processesOf(Program::Export).isEmpty(); }));
}

} // namespace
} // namespace tessarine::test
