/*
 * Checks what is kept between runs: ini files, the game configuration, editor preferences, options
 * for each project, and the platform, layout and user files. Tests write files into a temporary
 * folder, load them through the class in question and compare values, messages or the bytes
 * written back. Several write with one object and read with another, so that only what was really
 * stored can pass. Two tests let a second writer change the same store in between, where a program
 * must write just the values it has changed itself. Preferences also affect the process-wide
 * system folder, which a test has to restore.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/Folders.h"
#include "common/files/qt/OldText.h"
#include "common/formats/icf/DebugAccess.h"
#include "common/formats/xml/XmlText.h"
#include "project/settings/EditorSettings.h"
#include "project/settings/IniFile.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/qt/Fakes.h"

#include <QScopeGuard>
#include <QTextCodec>

namespace tessarine::level {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Settings : public testing::Test {
protected:
    test::QtTemporaryFolder folder;
    test::RecordingPrompts prompts;
    // Initialised from folder, so it must stay declared after it. The loaders below are given this
    // path with its closing slash.
    const QString system = folder.path() + '/';
};

TEST_F(Settings, AnIniFileIsEditedWhereTheViewerReadsItAndKeepsTheRest) {
    const QString path = folder.write("a.icf", "# top\r\n[Game] remark\r\nMouseOver=1\r\nTitle='My [Best] Game'\r\n"
                                               "[S3E]\n; note]\nWidth=12x\nold=\xE0\n[Empty]\n[game]\nmouseOver=0");
    {
        // The braces end the life of file before the text is read back, and the test calls no
        // save.
        IniFile file(path);
        // Sections and keys ignore case. The key occurs in both [Game] and [game], and the first
        // one, with 1, wins.
        EXPECT_EQ(file.getInt("GAME", "mouseover"), 1);
        EXPECT_EQ(file.getValue("Game", "Title"), "My [Best] Game");
        // A number is read up to the first character that does not fit, so "12x" gives 12. A
        // missing key gives -1.
        EXPECT_EQ(file.getInt("S3E", "Width"), 12);
        EXPECT_EQ(file.getInt("S3E", "Title"), -1);
        file.setInt("game", "mouseOver", 5);
        // The line break turns into a space on writing. Otherwise the rest of the value would
        // become a "debug" entry of its own.
        file.setValue("New", "key", "one\ndebug=2");
    }
    // The second [game] is merged into the first section with its own mouseOver=0, while only the
    // first entry was set and kept its spelling. The empty section and the remark behind [Game]
    // are gone, line ends are plain \n, and the title has double quotes. Comments, "; note]" and
    // the byte \xE0 are unchanged.
    EXPECT_EQ(folder.read("a.icf"), "# top\n[Game]\nMouseOver=5\nTitle=\"My [Best] Game\"\nmouseOver=0\n"
                                    "[S3E]\n; note]\nWidth=12x\nold=\xE0\n[New]\nkey=one debug=2\n\n");
}

TEST_F(Settings, AValueThatBeginsWithAQuoteKeepsIt) {
    for (const char* title : {"\"Secrets\" of the Manor", "'Tis Spring", "\""}) {
        IniFile(folder / "a.icf").setValue("Game", "WinTitle", title);
        EXPECT_EQ(IniFile(folder / "a.icf").getValue("Game", "WinTitle"), title);
    }
    // Reading strips one pair of quotes, so a value that starts with a quote is wrapped in another
    // pair. A single quote character is therefore stored as three.
    EXPECT_EQ(folder.read("a.icf"), "[Game]\nWinTitle=\"\"\"\n\n");
}

TEST_F(Settings, TheGameConfigurationStartsFromTheTemplateAndKeepsItsEdits) {
    AppIcfOptions icf;
    // There is no app.icf in the folder yet. The name passed in supplies the titles, without its
    // space in appTitle.
    icf.readEditorOptions(folder.path(), "My Game");
    EXPECT_EQ(icf.appTitle, "MyGame");
    EXPECT_FALSE(icf.hasCustomTitle);
    EXPECT_TRUE(icf.defaultSave && icf.winWidth == 1024);

    icf.debugEnabled = true;
    icf.mbGrafics = "64";
    ASSERT_TRUE(icf.writeEditorOptions(prompts));
    // The file now has a title of its own, so the name "Other" is not used.
    icf.readEditorOptions(folder.path(), "Other");
    EXPECT_TRUE(icf.debugEnabled && icf.hasCustomTitle && icf.mbGrafics == "64" && icf.winTitle == "My Game");

    icf.debugEnabled = false;
    // A value of "0" removes the key from the file instead of storing a zero.
    icf.mbGrafics = "0";
    ASSERT_TRUE(icf.writeEditorOptions(prompts));
    const QByteArray written = folder.read("app.icf");
    EXPECT_FALSE(written.contains(kDebugAccessCode) || written.contains("MB_GRAFICS"));
    EXPECT_TRUE(written.contains("font_0="));
    EXPECT_TRUE(written.contains("alignType=1")) << "the template leaves it to the Viewer, which aligns to the layout";

    // Writing fails for as long as this object lives, which is until the end of the test.
    const test::FullDisk disk;
    EXPECT_FALSE(icf.writeEditorOptions(prompts));
    EXPECT_THAT(prompts.texts(), ElementsAre("File app.icf not open!"));
}

TEST_F(Settings, TheFontsOfTheConfigurationAreListedForImport) {
    folder.write("bin/res/Arial.ttf", "font");
    // The entries are an existing font, one without a file, the same font with a path, and an
    // exact repeat of the first.
    folder.write("app.icf", "[Fonts]\nfont_0=Arial\nfont_1=Missing\nfont_2=../res/Arial\nfont_3=Arial");
    AppIcfOptions icf;
    icf.readEditorOptions(folder.path(), "Game");
    QMap<int, int> duplicates;
    // No font file is found below this folder, and without any font the result is an empty path.
    EXPECT_EQ(icf.importFonts(duplicates, prompts, folder / "elsewhere"), "");
    const auto list = readXmlFile(icf.importFonts(duplicates, prompts, folder / "bin"));
    ASSERT_TRUE(list);
    EXPECT_EQ((*list)->intAttribute("max_int_id"), 2);
    // Entry 3 repeats entry 0 and is mapped to it. The spelling with a path is not taken for a
    // duplicate, so 2 remains the highest id.
    EXPECT_EQ(duplicates, (QMap<int, int>{{3, 0}}));
    EXPECT_EQ(folder.read("import_res_fonts/fonts/Arial.ttf"), "font");
}

TEST_F(Settings, PreferencesLastAndABuildsOwnCatalogueReplacesTheGeneralOne) {
    // The current folder is captured when the guard is made and is put back on every way out,
    // including a failed ASSERT.
    const auto restore = qScopeGuard([shipped = systemDir()] { setSystemDir(shipped); });
    for (const char* name : {"en_US", "ru_RU", "ru_RU_beta", "en_US_160"})
        folder.write(QString("LevelComposer_%1.sets").arg(name), "");
    EditorOptions written("_beta");
    written.customSysPath = folder.path();
    // No such catalogue exists, so reading falls back on the first one in the list.
    written.currentSets = "gone";
    written.bakSaveMode = BackupMode::ChosenFolder;
    written.utilities = {{"Paint", "/bin/paint"}};
    written.turboRender = true;
    written.setDialogSize("States", {3, 4});
    written.writeEditorOptions();

    EditorOptions read("_beta");
    read.readEditorOptions();
    // For the "_beta" build, ru_RU_beta replaces ru_RU, and en_US stays because it has no beta
    // version. The one with the number 160 is not offered.
    EXPECT_THAT(read.getSetsList(), ElementsAre("LevelComposer_en_US", "LevelComposer_ru_RU_beta"));
    EXPECT_EQ(read.currentSets, "LevelComposer_en_US");
    EXPECT_EQ(read.bakSaveMode, BackupMode::ChosenFolder);
    EXPECT_EQ(read.utilities, written.utilities);
    EXPECT_EQ(read.dialogSize("States"), QSize(3, 4));
    // turboRender was set before writing but does not last beyond the run. Only a size was stored
    // for the dialog, so it has no position.
    EXPECT_FALSE(read.turboRender || read.hasDialogPos("States"));

    // Another LevelComposer changes a preference meanwhile.
    openSettings(Program::LevelComposer, "_beta")->setValue("editor_autosave_time", 9);
    // This object still holds the autosave time it read earlier. Only the changed grid size may be
    // written, or the 9 would be lost.
    read.gridSize = 70;
    read.writeEditorOptions();
    read.readEditorOptions();
    EXPECT_EQ(std::pair(read.autosaveTime, read.gridSize), std::pair(9, 70));

    EditorOptions plain{QString()};
    plain.customSysPath = folder.path();
    plain.readEditorOptions();
    EXPECT_THAT(plain.getSetsList(), ElementsAre("LevelComposer_en_US", "LevelComposer_ru_RU"));
    EXPECT_EQ(plain.defaultHiddenConfigDir, folder / "hiddens/config.ini");
}

TEST_F(Settings, EachInstallationHasItsOwnUsualFolders) {
    EditorOptions usual("_moved");
    usual.readEditorOptions();
    EditorOptions stored = usual;
    // Neither this folder nor the export folder below exists, so reading returns to the usual
    // ones.
    stored.projectOptionsDir = folder / "gone";
    stored.defaultExportDir.replace(programFolder(), folder / "gone");
    // This folder does exist and has a system folder with a user file, like an installation. A
    // path into it is still replaced by the one belonging to the running program.
    folder.write("other/system/User.sets", "");
    stored.deployConfigDir.replace(programFolder(), folder / "other");
    stored.defaultProjectDir = "/Projects";
    stored.writeEditorOptions();

    EditorOptions read("_moved");
    read.readEditorOptions();
    EXPECT_EQ(read.projectOptionsDir, usual.projectOptionsDir);
    EXPECT_EQ(read.defaultExportDir, usual.defaultExportDir);
    EXPECT_EQ(read.deployConfigDir, usual.deployConfigDir);
    EXPECT_EQ(read.defaultProjectDir, stored.defaultProjectDir) << "The user has chosen it.";
}

TEST_F(Settings, EachProjectKeepsItsOwnOptionsInOneFile) {
    EditorSettings settings;
    ASSERT_TRUE(settings.load(prompts)) << "the shipped catalogues are valid";
    EditorProjectOptions& options = settings.project;
    // The result is an optional work mode, which is empty for a project without stored options.
    EXPECT_FALSE(options.readEditorOptions(folder.path(), "/games/A/A.ridova", true));
    EXPECT_EQ(options.editorLogMode, 6);
    // The id 2 is the platform "iOS" of the shipped catalogue, so what is stored by number here is
    // asked for by name below.
    const PlatformExportSettings chosen{.qualityIndex = 2, .platformTypeID = 2, .checkedLayouts = {"a", "b"}};
    options.setPlatformSettings(chosen);
    options.setExportPath(2, {"/out", "/pvr"});
    options.workMode = WorkMode::MultiUser;
    options.hiddenConfigFile = "a.ini";
    options.unfinishedExportPaths = QStringList{"/1", "/2"};
    ASSERT_TRUE(options.writeEditorOptions());
    options.removeLastExportPath();
    ASSERT_TRUE(options.writeEditorOptions());

    // Reading another project resets the object, so nothing of project A may show through in B.
    EXPECT_FALSE(options.readEditorOptions(folder.path(), "/games/B/B.ridova", false));
    EXPECT_EQ(options.hiddenConfigFile, "");
    EXPECT_EQ(options.getPlatformSettings("iOS"), PlatformExportSettings());
    EXPECT_EQ(options.getPlatformSettings("unknown").datMaxSize, 0);
    ASSERT_TRUE(options.writeEditorOptions());

    // The project file has another name but lies in the same folder. Options belong to the folder,
    // so those of A are found.
    EXPECT_EQ(options.readEditorOptions(folder.path(), "/games/A/other.ridova", false), WorkMode::MultiUser);
    EXPECT_EQ(options.getPlatformSettings("iOS"), chosen);
    EXPECT_EQ(options.getExportPath("iOS").lastProjectPathPVR, "/pvr");
    EXPECT_THAT(options.unfinishedExportPaths, ElementsAre("/1"));
    const QStringList groups = QSettings(folder / "projects.ini", QSettings::IniFormat).childGroups();
    // The settings group is named after the project folder and the platform, with each slash
    // escaped as %2F. Repeated writing must not create a second group.
    EXPECT_EQ(groups.filter("%2Fgames%2FAiOS").size(), 1) << groups.join(' ');
}

TEST_F(Settings, AProgramWritesOnlyTheProjectOptionsThatItHasChanged) {
    // The two objects stand for two programs that share one projects.ini. Both have read it before
    // either makes a change, so each holds stale values of the other.
    EditorSettings inEditor, inExport;
    for (EditorSettings* settings : {&inEditor, &inExport}) {
        ASSERT_TRUE(settings->load(prompts));
        settings->project.readEditorOptions(folder.path(), "/games/A/A.ridova", false);
        ASSERT_TRUE(settings->project.writeEditorOptions());
    }
    inExport.project.unfinishedExportPaths << "/out";
    ASSERT_TRUE(inExport.project.writeEditorOptions());
    // The unfinished paths are still empty in this object. Writing them as well would erase the
    // "/out" stored just before.
    inEditor.project.hiddenConfigFile = "chosen while Export ran.ini";
    ASSERT_TRUE(inEditor.project.writeEditorOptions());
    inExport.project.setExportPath(2, {"/out", "/pvr"});
    ASSERT_TRUE(inExport.project.writeEditorOptions());
    inEditor.project.workMode = WorkMode::MultiUser;
    ASSERT_TRUE(inEditor.project.writeEditorOptions());

    EditorProjectOptions& stored = inExport.project;
    EXPECT_EQ(stored.readEditorOptions(folder.path(), "/games/A/A.ridova", false), WorkMode::MultiUser);
    EXPECT_EQ(stored.hiddenConfigFile, "chosen while Export ran.ini");
    EXPECT_EQ(stored.getExportPath("iOS").lastProjectPathPVR, "/pvr");
    EXPECT_THAT(stored.unfinishedExportPaths, ElementsAre("/out"));
}

TEST_F(Settings, ACatalogueWithARepeatedIdKeepsWhatCameBefore) {
    folder.write("Platform.sets", R"(<s><platform_types><platform_type id="7" os="a b"/><platform_type id="2"/>
        <platform_type id="7"/><platform_type id="3"/></platform_types></s>)");
    const PlatformSets platforms = PlatformSets::load(system, prompts);
    // Loading stops at the second 7. The entries before it can still be used, but the one with id
    // 3 behind it is not loaded.
    EXPECT_FALSE(platforms.isValid() || platforms.platformAt(2));
    EXPECT_EQ(platforms.platformAt(0)->tag(), "a_b");

    folder.write("Layout.sets", "<broken");
    // Neither market has an id, so both count as 0 and collide. The distribution types come after
    // that point and stay empty, while the layout type before it is kept. The broken Layout.sets
    // is not read, because the file with the suffix comes first.
    folder.write("Layout_beta.sets", R"(<s><layout_types><layout_type id="1" w="1,5" h="2.5"/></layout_types>
        <market_types><market_type/><market_type/></market_types>
        <distribution_types><distribution_type/></distribution_types></s>)");
    const LayoutSets layouts = LayoutSets::load(system, prompts, "_beta");
    EXPECT_FALSE(layouts.isValid());
    EXPECT_EQ(layouts.layoutTypes()[0].h, 2.5);
    EXPECT_THAT(layouts.distributionTypes(), IsEmpty());
    EXPECT_THAT(prompts.texts(), ElementsAre("Platform manager.\nDouble platform id found for 7",
                                             "Layout manager.\nDouble market id found for 0"));

    EXPECT_FALSE(LayoutSets::load(system, prompts).isValid());
    EXPECT_TRUE(prompts.said("XML file Layout.sets is invalid!") && prompts.said("\nLine: 1, Column: "));
}

TEST_F(Settings, TheUserIsTheFirstLineOfTheUserFileWithTheLoginName) {
    EXPECT_FALSE(UserManager::loadUserSets(system, prompts).isLoaded());
    EXPECT_THAT(prompts.texts(), ElementsAre("File not found!\n" + folder / "User.sets"));
    // The login name is taken from this variable and added to the user, with an underscore between
    // them.
    qputenv("USERNAME", "studio\\k");
    // Refused are an empty file, a line without a name, one with a third part and one where the
    // first line is empty, although the second would be valid.
    for (const char* line : {"", "=7", "Designer=7=x", "\nDesigner=7"}) {
        folder.write("User.sets", line);
        EXPECT_FALSE(UserManager::loadUserSets(system, prompts).isLoaded()) << line;
    }
    // Outer spaces, the doubled equals sign and the lines after the first do no harm.
    folder.write("User.sets", " Designer==7\r\nignored");
    const UserManager user = UserManager::loadUserSets(system, prompts);
    EXPECT_EQ(user.getUserString(), "Designer=7_studio\\k");
    // In the file name, both "=" and the backslash become underscores.
    EXPECT_EQ(user.getUserInfoFileName(), "Designer_7_studio_k.user");

    // An older one, from Windows.
    const QByteArray name = "\xC4\xE8\xE7\xE0\xE9\xED\xE5\xF0";
    folder.write("User.sets", name + "=7");
    EXPECT_EQ(UserManager::loadUserSets(system, prompts).getUserString(), oldCodec().toUnicode(name) + "=7_studio\\k");
}

} // namespace
} // namespace tessarine::level
