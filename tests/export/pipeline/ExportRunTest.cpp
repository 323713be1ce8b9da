/*
 * Runs whole exports of a small project and judges them by the files written, the steps taken, and
 * what the log or the message boxes say. A test prepares the project, the settings and the host
 * through the fixture, calls run(), and then looks into dated and build, the output folders of the
 * latest run. Many tests run several exports in a row, and their order matters: an express export
 * lives on the full one before it, and an incremental one on the cache. The host also keeps its
 * boxes and step counts between runs, so loops that look at a single run reset them first.
 */
#include "tests/export/pipeline/RunFixture.h"

#include "common/environment/Folders.h"
#include "export/assets/reuse/PreviousExport.h"
#include "export/pipeline/AfterExport.h"
#include "export/pipeline/layouts/ProjectFiles.h"
#include "project/model/items/ObjectState.h"
#include "project/model/special/SpecialBlock.h"
#include "project/settings/LoadingPictures.h"
#include "tests/support/files/FolderLink.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/files/TestFolders.h"

#include <QJsonDocument>
#include <QLockFile>
#include <QScopeGuard>

namespace tessarine::exporting {
namespace {

using ExportRunTest = RunFixture;

TEST_F(ExportRunTest, WritesABuildAndLeavesTheProjectAlone) {
    write("script/main.lua", "show(ID(\"logo\"))");
    write("viewer.db", "");
    // Taken after the script and the database were written, so that the comparison at the end
    // shows only what the export itself changed.
    const auto project = filesIn(editor.folder / "Game");

    ASSERT_TRUE(run()) << log();
    EXPECT_EQ(dated, editor.folder / "out/Game_2020-03-05__14-07-10/");
    EXPECT_EQ(build, editor.folder / "out/ios_best_size_Game_2020-03-05__14-07-10/");
    // The complete order of a full export. A step that is added, renamed or moved has to be
    // changed here too.
    EXPECT_EQ(steps().join(','),
              "Start Export,Update resource base,check pack screens,find resources to export,init resources for export,"
              "export graphic,export hitmasks,export sound,export config,export video,export font,export MP,export 3D,"
              "check for shared scenes,create texture atlasses,pack screens,move resources to export root,save vova,"
              "pack resources,pack resources in dat,save new vova,save layout and lvl files,End export");
    EXPECT_EQ(echoedLines(), 26);
    // The slash binds tighter than the plus, so the line break belongs to the joined path and the
    // match must reach the end of the line.
    EXPECT_TRUE(log().contains("project folder = " + editor.folder / "Game\n"));
    for (const char* name : {"imgs/res.dat", "imgs/imgs.vova", "viewer.db", "project.resproj", "fromProject.ini"})
        EXPECT_TRUE(QFileInfo::exists(build + "common/" + name)) << name;
    EXPECT_EQ(filesIn(layoutFile("")).keys(),
              (QStringList{"layout.json", "project.ridova", "scripts.lua", "text.db", "text.xml"}));
    // ID("logo") in the script is replaced by the number of the object with that name, here the
    // scene's child 1.
    EXPECT_TRUE(read(layoutFile("scripts.lua")).contains("show(" + QByteArray::number(scene.child(1)->id()) + ')'));

    EXPECT_TRUE(filesIn(editor.folder / "Game") == project);
    EXPECT_FALSE(editor.document.isModified());
    EXPECT_TRUE(editor.settings.project.unfinishedExportPaths.isEmpty());
    EXPECT_TRUE(host.steps.finished);
}

TEST_F(ExportRunTest, ExportsOfTheSameSecondGetFoldersOfTheirOwn) {
    ASSERT_TRUE(run()) << log();
    const QString first = dated;
    // A negative sleep turns the test's clock back by a second, so that the second run meets the
    // time stamp that the first has used.
    editor.clock.sleep(-1000);
    ASSERT_TRUE(run()) << log();
    EXPECT_NE(dated, first);
}

TEST_F(ExportRunTest, AnExpressExportTakesTheLastFullOnesResources) {
    // With no full export to take from, an express export has to fail instead of writing a build
    // without resources.
    settings.expressExport = true;
    EXPECT_FALSE(run());
    EXPECT_TRUE(log().contains("Previous export is non existent"));
    EXPECT_EQ(steps().last(), "Export failed");

    settings.expressExport = false;
    settings.textsExportType = 2;
    ASSERT_TRUE(run()) << log();
    const QByteArray packed = read(build + "common/imgs/res.dat");
    const QJsonDocument layout = QJsonDocument::fromJson(read(layoutFile("layout.json")));
    const auto texts = filesIn(layoutFile("texts"));
    EXPECT_TRUE(texts["text.xml"].contains("Hello") && !texts["text.xml"].contains("Unused"));
    EXPECT_TRUE(texts["text_en.json"].contains("Hello"));

    settings.expressExport = true;
    ASSERT_TRUE(run()) << log();
    // None of the steps that make graphics, sounds or atlases may appear; the layout is written
    // anew and the resources are copied.
    EXPECT_EQ(steps().join(','), "Start Export,Update resource base,check pack screens,save layout and lvl files,"
                                 "copy prev export resources,End export");
    EXPECT_TRUE(read(build + "common/imgs/res.dat") == packed);
    // Both sides are parsed and printed again, so spacing does not count, only the content.
    EXPECT_EQ(QJsonDocument::fromJson(read(layoutFile("layout.json"))).toJson(), layout.toJson());
    EXPECT_EQ(filesIn(layoutFile("texts")), texts);

    // The picture was added after the last full export, so there is nothing to copy for it. The
    // log names the object that shows it at the start of a line.
    editor.addObject(scene, "image", "late", {{"res", QString::number(editor.addImage("late", {20, 20}))}});
    EXPECT_FALSE(run());
    EXPECT_TRUE(log().contains("\nlate (id=")) << log();

    for (const char* lost : {"imgs/res.dat", "imgs/imgs.vova"}) {
        // Each pass needs a full export of its own, because the pass before has removed a file
        // from the last one.
        settings.expressExport = false;
        ASSERT_TRUE(run()) << log();
        ASSERT_TRUE(QFile::remove(build + "common/" + lost));
        settings.expressExport = true;
        EXPECT_FALSE(run()) << lost;
        EXPECT_TRUE(log().contains("Make a full export first.")) << log();
    }
}

TEST_F(ExportRunTest, ATextThatWasDeletedIsReportedWithWhatShowsIt) {
    // A txtID of -1 means that the object has no text, and must not be reported like an id that is
    // not found.
    editor.addObject(scene, "levels", "wordless", {{"txtID", "-1"}});
    for (const bool express : {false, true}) {
        settings.expressExport = express;
        ASSERT_TRUE(run()) << log();
        EXPECT_FALSE(log().contains("Text resource")) << log();
    }
    editor.addObject(scene, "levels", "orphan", {{"txtID", "992"}});
    // The full export comes first, as the express one needs it. Both warn and still succeed.
    for (const bool express : {false, true}) {
        settings.expressExport = express;
        ASSERT_TRUE(run()) << log();
        // The text is reported once, followed directly by the place that shows it.
        EXPECT_EQ(log().count("Text resource (id=992) not found!\nscreen:first(id="), 1) << log();
        EXPECT_TRUE(log().contains("levels orphan->txtID")) << log();
    }
}

TEST_F(ExportRunTest, ALoadingPictureThatWasDeletedIsReported) {
    // No object refers to picture 77, only the loading screen's settings do, so a search through
    // the scenes alone would not find it.
    write("app.icf", "[Progress]\nfirstBg=77\n");
    ASSERT_TRUE(run()) << log();
    EXPECT_TRUE(log().contains("Image resource (id=77) not found!\nIt is chosen under")) << log();
}

// Passes calls on to the real tools and counts those to the texture encoder. With failing set, it
// reports a failure without starting anything.
struct CountingTools : SystemToolRunner {
    using SystemToolRunner::SystemToolRunner;
    int encodings = 0;
    bool failing = false;

    ToolOutcome run(const ProcessCall& call, std::chrono::milliseconds timeLimit) override {
        // Counted before the failure is decided, so failed calls count too and a test has to set
        // the number back to 0 before it measures a good run.
        encodings += call.program.contains("PVRTexToolCL");
        return failing ? ToolOutcome{ToolOutcome::End::Failed} : SystemToolRunner::run(call, timeLimit);
    }
};

TEST_F(ExportRunTest, ASecondIncrementalExportStartsNoEncoder) {
    setToolsDir(fromPath(test::binFolder() / "tools"));
    CountingTools counting(host.steps);
    // The fixture keeps a pointer to this local object, which therefore has to outlive each run()
    // that uses it.
    tools = &counting;
    settings.platformTypeId = 8;
    settings.textureQuality = 1;
    settings.textureOptimization = 1;
    settings.convertToPvr = true;
    settings.incrementalExport = true;
    settings.dontUseForIncrementalExport = false;

    // A failed run must leave nothing in the cache that passes for a result: the next one still
    // has to encode.
    counting.failing = true;
    EXPECT_FALSE(run());
    EXPECT_TRUE(log().contains("error: CRITICAL"));

    counting.failing = false;
    counting.encodings = 0;
    ASSERT_TRUE(run()) << log();
    // Reads the count and sets it to 0 in one go, so that the next check sees the second run
    // alone.
    EXPECT_GT(std::exchange(counting.encodings, 0), 0);
    const QByteArray packed = read(build + "common/imgs/res.dat");
    ASSERT_TRUE(run()) << log();
    EXPECT_EQ(counting.encodings, 0);
    EXPECT_TRUE(read(build + "common/imgs/res.dat") == packed);

    // Takes the lock beside the cache's "compressed" folder, as another export at work would. That
    // tryLock() succeeds also shows that the runs before have released it.
    QLockFile otherExport(
        QDirIterator(editor.folder / "cache", {"compressed"}, QDir::Dirs, QDirIterator::Subdirectories).next() +
        "/../lock");
    ASSERT_TRUE(otherExport.tryLock());
    // Listed after the lock was taken, so that the lock file itself makes no difference between
    // the two lists.
    const auto cached = filesIn(editor.folder / "cache");
    ASSERT_TRUE(run()) << log();
    // Without the lock the export does the work again by itself, and neither waits for the cache
    // nor changes it.
    EXPECT_GT(counting.encodings, 0);
    EXPECT_TRUE(filesIn(editor.folder / "cache") == cached);
}

TEST_F(ExportRunTest, TheEditorsDefaultBuildRunsAgainInItsFixedFolder) {
    const QString shipped = systemDir();
    // The system folder is shared by the whole process. The guard puts it back even when an ASSERT
    // leaves the test early.
    const auto restore = qScopeGuard([&] { setSystemDir(shipped); });
    setSystemDir(editor.folder.path());
    // Finished exports lie there too.
    settings.exportRoot = editor.folder / "temp/projects/Tarvelmont/project";
    ASSERT_TRUE(run(RunKind::Editor)) << log();
    // The name of an ordinary dated export in the same root. It is searched for below, to show
    // that such neighbours are drawn neither into the build nor into the cache.
    const QString finished = QDir(dated).dirName();
    settings.exportCurrentLayoutOnly = true;
    // The second full export runs over the folder of the first, and the express one takes its
    // resources from that same folder.
    for (const bool express : {false, false, true}) {
        settings.expressExport = express;
        ASSERT_TRUE(run(RunKind::Editor)) << log();
        EXPECT_EQ(dated, editor.folder / "temp/projects/Tarvelmont/project/");
        EXPECT_EQ(echoedLines(), 21);
        EXPECT_FALSE(steps().contains("export config"));
        // Only a full export renews the incremental folder; an express one has nothing new to put
        // there.
        EXPECT_EQ(steps().contains("copy current export to incremental export folder"), !express);
        EXPECT_TRUE(read(build + "platforms/ios/layout.json").contains(R"("fids":"1")") ||
                    read(build + "platforms/ios/layout.json").contains(R"("fids":"2")"));
        EXPECT_TRUE(QFileInfo::exists(build + "common/imgs/res.dat"));
        for (const QString& folder : {build, editor.folder / "cache"})
            EXPECT_TRUE(filesIn(folder).keys().filter(finished).isEmpty()) << folder;
    }

    host.steps = {};
    settings.expressExport = false;
    ASSERT_TRUE(run(RunKind::Editor)) << log();
    // Cancels one step before the end: if the full run took 30 steps, the next stops after 29.
    // Setting the count to 0 at the same time matters, as it would otherwise go on from 30.
    host.steps.cancelAfter = std::exchange(host.steps.steps, 0) - 1;
    EXPECT_FALSE(run(RunKind::Editor));
    // The fixed folder is also the root of finished exports. Were it noted as unfinished, a later
    // clean-up could take them along.
    EXPECT_TRUE(editor.settings.project.unfinishedExportPaths.isEmpty()) << "finished exports may be deleted";
    host.steps = {};
    settings.expressExport = true;
    EXPECT_FALSE(run(RunKind::Editor)) << "took the remains of a cancelled build";
    settings.expressExport = false;
    ASSERT_TRUE(run(RunKind::Editor)) << log();

    editor.folder.write("Game/platform.icf", "");
    editor.folder.write("Game/viewer_1024_768.xml", "<viewer><default lay=\"3\" cut=\"0\"/></viewer>");
    const Result<QString> playable =
        makePlayableFolder(build, "ios", editor.settings.icf, host.boxes, editor.folder.path());
    // The folder cannot be completed without the font, but the reason names it, and what was
    // prepared before is there to be checked.
    EXPECT_THAT(playable.reason(), testing::HasSubstr("main.ttf"));
    EXPECT_TRUE(QFileInfo::exists(build + "exportall/platform.icf"));
    // The project's lay of 3 becomes 0, because the build holds a single layout.
    EXPECT_THAT(read(build + "exportall/viewer_1024_768.xml").toStdString(),
                testing::AllOf(testing::HasSubstr(R"(lay="0")"), testing::HasSubstr(R"(cut="0")")));
    // It names the designer's account.
    EXPECT_TRUE(QFileInfo::exists(build + "common/fromProject.ini"));
    EXPECT_FALSE(QFileInfo::exists(build + "exportall/fromProject.ini"));

    // A programs folder that does not exist counts as success and adds no player.
    EXPECT_TRUE(addWindowsPlayer(build + "exportall", editor.folder / "programs"));
    EXPECT_FALSE(QFileInfo::exists(build + "exportall/viewer.exe"));
    for (const char* file : {"viewer.exe", "ffmpeg.dll", "shaders/plain.vert"})
        editor.folder.write(QString("programs/") + file, file);
    // The programs folder has no such DLL, so adding the player must remove it from the build.
    ASSERT_TRUE(writeFile(build + "exportall/version.dll", "a stranger's"));
    EXPECT_TRUE(addWindowsPlayer(build + "exportall", editor.folder / "programs"));
    // Each program file was written with its own path as content, so a mix-up between them would
    // show.
    for (const char* file : {"viewer.exe", "ffmpeg.dll", "shaders/plain.vert"})
        EXPECT_EQ(read(build + "exportall/" + file), file);
    EXPECT_FALSE(QFileInfo::exists(build + "exportall/version.dll"));
}

TEST_F(ExportRunTest, AssetComposersRunUpdatesItsFolderInPlace) {
    write("viewer.db", "");
    // A folder and a link that do not come from any export. An update works in the root itself,
    // without a dated folder, and has to leave both alone.
    const QString otherWork = editor.folder / "out/repository/refs";
    ASSERT_TRUE(makeFolder(otherWork));
    const QString link = editor.folder / "out/current";
    const test::FolderLink current(toPath(otherWork), toPath(link));
    ASSERT_TRUE(run(RunKind::AssetComposer)) << log();
    EXPECT_TRUE(QFileInfo::exists(otherWork) && QFileInfo::exists(link));
    EXPECT_EQ(dated, editor.folder / "out/");
    EXPECT_EQ(echoedLines(), 23);
    const QStringList names = filesIn(dated).keys();
    EXPECT_TRUE(names.contains("imgs/imgs.vova"));

    editor.folder.write("out/viewer.db", "stale");
    ASSERT_TRUE(run(RunKind::AssetComposer)) << log();
    // The same names after the second run mean that no file was left over and none was added
    // beside its older self.
    EXPECT_EQ(filesIn(dated).keys(), names);
    EXPECT_FALSE(read(dated + "viewer.db").contains("stale"));

    ASSERT_TRUE(makeFolder(editor.storage.resources().filePath("ui")));
    // A picture from a subfolder that two scenes share; the base must name the folder in which its
    // file really lies.
    const QString shared = QString::number(editor.addImage("ui/shared", {8, 8}));
    for (level::Scene* place : {&scene, &editor.addScene(screen, "second")})
        editor.addObject(*place, "image", "shared", {{"res", shared}});
    settings.exportRoot = editor.folder / "unnumbered";
    settings.releaseMode = false;
    ASSERT_TRUE(run(RunKind::AssetComposer)) << log();
    for (const PreviousExport::File& file : readExportBase(dated + "imgs/imgs.vova").valueOr({}).files)
        EXPECT_TRUE(QFileInfo::exists(dated + "imgs/" + file.dir + file.name)) << file.dir << file.name;

    settings.exportRoot = editor.folder / "Game";
    EXPECT_FALSE(run(RunKind::AssetComposer));
    EXPECT_TRUE(host.boxes.said("must not hold the project"));
    // A folder named imgs does not make an export. The root is refused before the user's picture
    // in it can be lost.
    editor.folder.write("holiday/imgs/beach.png", "");
    settings.exportRoot = editor.folder / "holiday";
    EXPECT_FALSE(run(RunKind::AssetComposer));
    // Nor is it an export when the pictures are the base of another game.
    editor.folder.write("holiday/imgs/imgs.vova", "<resources/>");
    editor.folder.write("holiday/project.resproj", "");
    EXPECT_FALSE(run(RunKind::AssetComposer));
    EXPECT_TRUE(editor.folder.exists("holiday/imgs/beach.png"));
}

TEST_F(ExportRunTest, TheEditorPlaysFromExportedAtlasesWhileTheyFitTheScenes) {
    settings.exportRoot = editor.folder / "Game_Game_exported_atlasses";
    ASSERT_TRUE(run(RunKind::AssetComposer)) << log();
    const auto playsFromAtlases = [&] {
        // Set to true before each save, so that a "no" can only come from the comparison of the
        // atlases with the project while saving.
        editor.storage.resources().base.validExport = true;
        EXPECT_TRUE(editor.storage.saveProject());
        return editor.folder.read("Game/project.ridova").contains("exported_atlasses");
    };
    EXPECT_TRUE(playsFromAtlases());

    const int second = editor.addImage("second", {20, 20});
    editor.addObject(scene, "image", "late", {{"res", QString::number(second)}});
    // The new picture is in no atlas yet. From here on each change is first seen to end the use of
    // the atlases, and a new export to bring it back.
    EXPECT_FALSE(playsFromAtlases());
    ASSERT_TRUE(run(RunKind::AssetComposer)) << log();
    EXPECT_TRUE(playsFromAtlases());

    // What no object shows: the picture of the loading screen, and those of a tile map.
    const int curtain = editor.addImage("curtain", {20, 20}), tile = editor.addImage("tile", {20, 20});
    level::LoadingPictures loading = level::LoadingPictures::read(editor.folder / "Game");
    loading.ids[1] = curtain;
    ASSERT_TRUE(loading.save(editor.folder / "Game"));
    EXPECT_FALSE(playsFromAtlases());
    ASSERT_TRUE(run(RunKind::AssetComposer)) << log();
    EXPECT_TRUE(playsFromAtlases());
    write("map.json", QString(R"({"tilesets": [{"imageid": %1}]})").arg(tile).toUtf8());
    editor.addObject(scene, "image", "map").setProperties({{"file_name", "map.json"}});
    EXPECT_FALSE(playsFromAtlases());
    ASSERT_TRUE(run(RunKind::AssetComposer)) << log();
    EXPECT_TRUE(playsFromAtlases());

    // No id and no scene changes here, only the content of a picture's file, and that alone must
    // make the atlases outdated.
    ASSERT_TRUE(writeFile(editor.storage.resources().shownImagePath(second), "painted over"));
    EXPECT_FALSE(playsFromAtlases());
}

TEST_F(ExportRunTest, RefusesSettingsThatItCannotFollow) {
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { settings.platformTypeId = 0; }, "no platform with the id 0"},
        {[&] { settings.textureQuality = 5; }, "no texture quality 5"},
        {[&] { settings.exportRoot = projectFile; }, "Project folder creation is failed."},
        {[&] { settings.packProfileIndex = 0; }, "Selected Packs Profile is not saved."},
        {[&] { settings.preloadProfileIndex = 0; }, "Selected Preload Profile is not saved."},
        {[&] { settings.mode = 2; }, "mode 2"},
        {[&] { settings.updateImgMasks = true; }, "Run asset composer to update masks."},
        {[&] { settings.assetComposerReadMode = true; }, "Run asset composer read mode."},
        {[&] {
             settings.checkedLayoutNames = QStringList{kFirstLayout, "typo"};
         },
         "no layout typo"},
        {[&] { settings.checkedLayoutNames = QStringList{""}; }, "No layout was chosen"}};
    // Each case starts again from this copy; otherwise the first mistake would stay and hide the
    // message of the next.
    const ExportSettings sound = settings;
    host.skipping = false;
    for (const auto& [spoil, words] : cases) {
        settings = sound;
        spoil();
        EXPECT_FALSE(run()) << words;
        EXPECT_TRUE(host.boxes.said(words)) << words;
    }
}

TEST_F(ExportRunTest, NamesAFileThatIsMissingOrCorrupt) {
    const QString logo = editor.storage.resources().shownImagePath(picture);
    const QString texts = editor.storage.resources().textBaseFile();
    // The flag says whether the file is removed or cut to its first 20 bytes.
    const std::pair<QString, bool> cases[] = {{logo, false}, {logo, true}, {texts, true}};
    host.skipping = false;
    for (const auto& [path, missing] : cases) {
        const QByteArray whole = read(path);
        ASSERT_TRUE(missing ? QFile::remove(path) : writeFile(path, whole.left(20)).ok());
        EXPECT_FALSE(run()) << path;
        EXPECT_TRUE(log().contains(QFileInfo(path).fileName())) << log();
        EXPECT_EQ(steps().last(), "Export failed");
        // Puts the file back, so that the next case again has only one fault.
        ASSERT_TRUE(writeFile(path, whole));
    }
    // Each failed run stays noted as unfinished, one for each case, while a finished export leaves
    // no entry.
    EXPECT_EQ(editor.settings.project.unfinishedExportPaths.size(), 3);
}

TEST_F(ExportRunTest, AMissingTextsDatabaseIsTheUsersDecision) {
    ASSERT_TRUE(QFile::remove(editor.folder / "Game/text.db"));
    host.skipping = false;
    // The answers are used in this order: Ignore lets the first run finish without the database,
    // Cancel ends the second.
    host.boxes.answers = {Answer::Ignore, Answer::Cancel};
    EXPECT_TRUE(run());
    EXPECT_FALSE(run());
    EXPECT_TRUE(host.boxes.said("text.db"));
}

TEST_F(ExportRunTest, AFullDiskNeverGivesASuccess) {
    // 40,000 lines of 7 bytes are 280,000 bytes, more than the largest room of 200,000, so the
    // script cannot fit in any pass.
    write("script/main.lua", QByteArray("call()\n").repeated(40'000));
    host.skipping = false;
    for (const std::uint64_t room : {100, 1'000, 200'000}) {
        // Without this, a message from an earlier pass would satisfy the check. It also means that
        // the search for scripts.lua after the loop looks at the last pass only, where the room
        // lasts until the scripts are written.
        host.boxes.shown.clear();
        const test::FullDisk disk(room);
        EXPECT_FALSE(run()) << room;
        EXPECT_TRUE(host.boxes.said(settings.exportRoot)) << room << host.boxes.texts().join('\n');
    }
    EXPECT_TRUE(host.boxes.said("scripts.lua"));
}

TEST_F(ExportRunTest, ACancelAtAnyPointFailsAndTakesThePackProfileBack) {
    // The profile puts the screen into pack 2 for the export only, hence imgs2 in the build. In
    // the project itself it stays in pack 0.
    editor.layout().setPackProfiles({{"far", {{screen.id(), 2}}}});
    settings.packProfileIndex = 0;
    ASSERT_TRUE(run()) << log();
    EXPECT_TRUE(QFileInfo::exists(build + "common/imgs2"));
    EXPECT_TRUE(log().contains("downloadable packages"));
    const int total = host.steps.steps;
    // Tries each point from before the first step up to and including the last: even a cancel
    // after all steps must not count as success.
    for (int done = 0; done <= total; ++done) {
        host.steps = {};
        host.steps.cancelAfter = done;
        EXPECT_FALSE(run()) << done;
        EXPECT_EQ(steps().last(), "Export failed");
        EXPECT_EQ(editor.layout().currentPackProfile().packIds[screen.id()], 0);
    }
}

TEST_F(ExportRunTest, ThePreloadProfileSaysWhichScreensAreLoadedAhead) {
    const int next = editor.addScreen("next").id();
    editor.addObject(scene, "button", "go", {{"scr", QString::number(next)}});
    editor.layout().setPreloadProfiles({{"eager", {{screen.id(), {next}}}}});
    const QString ahead = QString(R"("_nextscr":[{"ids":"%1")").arg(next);
    // -1 means no profile. The button that leads to the other screen is there in both passes, so
    // the entry in the layout can come only from the profile.
    for (const int profile : {-1, 0}) {
        settings.preloadProfileIndex = profile;
        ASSERT_TRUE(run()) << log();
        EXPECT_EQ(read(layoutFile("layout.json")).contains(ahead.toUtf8()), profile == 0);
    }
    // The profile must not leave its screens behind in the project.
    EXPECT_TRUE(screen.updatePreloadIds().isEmpty());
}

TEST_F(ExportRunTest, SaysThatTheModelsAreMissingWithTheirDatabase) {
    const QString base = editor.storage.resources().resourceBaseFile();
    // Adds a model straight to the resource base, in a project that has no viewer.db. The export
    // still succeeds, but the log has to name the database.
    ASSERT_TRUE(writeFile(base, read(base).replace("</resources>",
                                                   "<models><mdl id=\"500\" nm=\"box\"><img src=\"logo.png\" cw=\"40\" "
                                                   "ch=\"30\"/></mdl></models></resources>")));
    editor.addObject(scene, "image", "box", {{"res", "500"}});
    ASSERT_TRUE(run()) << log();
    EXPECT_TRUE(log().contains("viewer.db"));
}

TEST_F(ExportRunTest, ALayoutNamedLikeAPathFailsAndTheOthersAreWritten) {
    // Taken as a folder name, ".." would lead out of platforms. The run fails for this layout, yet
    // the shared resources and the other layout are written.
    editor.layout().setNameWithoutCheck("..");
    settings.checkedLayoutNames = QStringList{"..", kSecondLayout};
    EXPECT_FALSE(run());
    EXPECT_TRUE(QFileInfo::exists(dated + "common/imgs/imgs.vova"));
    EXPECT_TRUE(QFileInfo::exists(dated + "platforms/" + kSecondLayout + "/layout.json"));
}

TEST_F(ExportRunTest, CopiesTheFilesThatObjectsNameButNoneOutsideTheBuild) {
    write("data/map.bin", "map");
    write("script/hero.lua", "hero()");
    editor.folder.write("secret", "kept");
    levels.setPropertyValueSilently("data", "data/map.bin");
    // Named without folder or ending; the file meant is script/hero.lua.
    levels.setPropertyValueSilently("script", "hero");
    write("easy.json", R"({"levels": [{"file": "1.lvl"}]})");
    write("hard.json", "{}");
    write("1.lvl", "level");
    // Two configs in one property, parted by a semicolon. The level that easy.json lists has to
    // follow it into the build.
    levels.setPropertyValueSilently("configFile", "easy.json;hard.json");
    editor.addObject(levels, "levels", "escaping", {{"data", "../secret"}});
    write("data/next.bin", "map");
    const QString target = QString::number(levels.id());
    // No property holds data/next.bin at first: a "set" block assigns it to the object's data
    // later, so the values of such blocks must be searched as well.
    editor.addObject(levels, "machine", "script")
        .addState()
        .setAddedProperties(
            level::SpecialBlock{"set", {{"obj", target}, {"par", "data"}, {"val", "data/next.bin"}}}.toPairs());

    host.skipping = false;
    ASSERT_TRUE(run()) << log();
    EXPECT_EQ(read(layoutFile("data/map.bin")), "map");
    for (const char* name : {"easy.json", "hard.json", "1.lvl", "data/next.bin"})
        EXPECT_TRUE(QFileInfo::exists(layoutFile(name))) << name;
    // The path that leads out of the build is reported and skipped, without failing the run.
    EXPECT_TRUE(host.boxes.said("/../secret"));
    EXPECT_FALSE(QFileInfo::exists(dated + "platforms/secret"));

    // One file is reported, the one outside the project. Unlike the export, this copy takes the
    // configs but not the level that easy.json lists.
    EXPECT_EQ(level::copyObjectFiles(levels, editor.folder / "item", editor.folder / "Game").size(), 1);
    EXPECT_EQ(filesIn(editor.folder / "item").keys(),
              (QStringList{"data/map.bin", "data/next.bin", "easy.json", "hard.json", "script/hero.lua"}));
    EXPECT_EQ(editor.folder.read("secret"), "kept");

    // The build has a folder of that name.
    write("texts", "level");
    settings.textsExportType = 2;
    levels.setPropertyValueSilently("data", "texts");
    EXPECT_FALSE(run());
    EXPECT_TRUE(host.boxes.said("File not copied."));

    // The build writes a layout.json itself, so an object's file of that name would clash with it
    // and has to fail the run.
    write("layout.json", "{}");
    levels.setPropertyValueSilently("data", "layout.json");
    EXPECT_FALSE(run());
    EXPECT_TRUE(host.boxes.said("The build has a file of its own with the name of layout.json."));
}

} // namespace
} // namespace tessarine::exporting
