/*
 * Runs small games through the viewer and checks what a player would notice: the screen that
 * opens, the drawn images and texts, the clicks that count, the options kept on disk and the
 * errors logged. A test writes a project or a layout string into a rig, starts or settles it,
 * sends clicks, keys or requests, and lets time pass in steps before it looks at the result. Files
 * have to be changed before the start or reload that reads them, and a screen change has to settle
 * before its outcome is checked. The last tests turn to placement: how a layout is scaled, moved
 * and pinned in windows of other sizes. Tests that compare real pixels are skipped where offscreen
 * OpenGL is missing.
 */
#include "common/files/Paths.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/opengl/OffscreenGl.h"
#include "tests/support/viewer/GameVariants.h"
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/GCheckBox.h"
#include "viewer/widgets/table/GTable.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

// Tests that use this reach the object as id 10 and send it the state "save", so that values set
// on the options are there for the next start or reload.
constexpr const char* kOptions = R"(<obj id="10" type="options"/>)";

// Requests the screen through the engine's navigation field; the step lets the engine take up the
// request and settle() waits for the change to finish. A failing ASSERT leaves only this helper,
// not the test that called it, so callers check the screen id where it matters.
void goTo(GameRig& rig, int screenId) {
    rig.engine().navigation.nextScreenId = screenId;
    rig.step();
    ASSERT_TRUE(rig.settle());
}

// Plays the same game once for each storage number from 0 to 3 and expects the same pictures and
// texts. The trace adds the number to a failure message, since the checks themselves don't tell
// the rounds apart.
TEST(GViewer, PlaysTheSmallestGameInEveryStorageKind) {
    for (int storage = 0; storage <= 3; ++storage) {
        SCOPED_TRACE(storage);
        GameRig rig;
        rig.host.language = "de";
        SmallestGame{storage}.writeTo(rig.project);
        ASSERT_TRUE(rig.start());
        rig.step();
        EXPECT_EQ(rig.media.device.background, SmallestGame::kBackground);
        EXPECT_EQ(rig.media.drawnImages().at(0).bounds, (GRectf{100, 200, 64, 64}));
        EXPECT_EQ(rig.media.fonts.drawn().at(0).text, "Hallo");
        EXPECT_EQ(rig.media.fonts.drawn().at(0).position, (GVec2f{370, 130}));

        rig.click(400, 430);
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.media.device.background, SmallestGame::kSecondBackground);
        EXPECT_THAT(rig.log.text, HasSubstr("GViewer::changeScreen 2 start"));
        // Compares two truths, so it fails both ways: object 4 must be gone after leaving the
        // first screen with storage 2, and must still exist with 0, 1 and 3.
        EXPECT_EQ(rig.engine().getObject(4) == nullptr, storage == 2) << "only scenes on demand are dropped";
        // Going back makes storage 2 bring in the dropped scene again. Exactly one drawn image
        // shows that it came back and wasn't added twice.
        goTo(rig, SmallestGame::kFirstScreen);
        EXPECT_EQ(rig.media.drawnImages().size(), 1U);
        EXPECT_EQ(rig.log.errors, "");
    }
}

TEST(GViewer, WhatIsNoLanguageCountsAsNoneAlsoAfterAnother) {
    GameRig rig;
    rig.host.language = "de";
    SmallestGame{.objects = kOptions}.writeTo(rig.project);
    ASSERT_TRUE(rig.start());
    // The order matters. English is chosen first, so "automatic" has to fall back to the host's
    // "de" and show "Hallo"; if the unknown value were ignored, "Hello" would stay.
    for (const auto& [chosen, shown] : {std::pair{"en", "Hello"}, {"automatic", "Hallo"}}) {
        rig.object(10).setParam("lang", chosen);
        // Saved before the reload is requested, since the reload has to find the new language
        // among the stored options.
        rig.object(10).state("save");
        rig.engine().navigation.needReload = true;
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.engine().getText(0), shown) << chosen;
    }
}

TEST(GViewer, LooseAndPackedFilesGiveTheSamePixels) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    std::vector<Bitmap> shots;
    for (const bool packed : {false, true}) {
        GameRig rig(Drawing::RealPixels);
        SmallestGame{.packed = packed}.writeTo(rig.project);
        ASSERT_TRUE(rig.start());
        rig.step();
        shots.push_back(rig.screenshot());
        EXPECT_EQ(rig.log.errors, "");
    }
    // The logo starts at x 100 and is 64 wide, so 163 is its last column and 164 is background
    // again. The pair of checks catches a logo that is shifted or stretched by one pixel.
    EXPECT_EQ(colorAt(shots[0], 163, 263), SmallestGame::kLogo);
    EXPECT_EQ(colorAt(shots[0], 164, 263), SmallestGame::kBackground);
    EXPECT_TRUE(std::equal(shots[0].pixel(0, 0), shots[0].pixel(799, 599), shots[1].pixel(0, 0)));
}

// A sentence too long for one line of a 300 wide cell is drawn, the screen is left and entered
// again, and both shots must match. A break at another word would move glyphs and so change
// pixels.
TEST(GViewer, TextsBreakIntoTheSameLinesOnEveryVisit) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    GameRig rig(Drawing::RealPixels);
    SmallestGame{.objects = R"(<obj id="10" type="table" w="300" h="400" cols="1" rows="1" fn="1" fs="20"
        tTxt="The old keeper left the lighthouse a week before the storm."/>)"}
        .writeTo(rig.project);
    // The table's fn="1" refers to the font with fid="1" declared here, and the file named in src
    // has to lie beside this index, so it is copied into imgs before the start.
    rig.project.write("imgs/imgs.vova", R"(<resources max_int_id="1" max_int_fid="1"><files/>
        <fonts><fnt fid="1" fntid="1" dir="" src="bold.ttf"/></fonts></resources>)");
    std::filesystem::copy(binFolder() / "res/bold.ttf", rig.project / "imgs");
    ASSERT_TRUE(rig.start());
    const Bitmap first = rig.screenshot();
    goTo(rig, SmallestGame::kSecondScreen);
    goTo(rig, SmallestGame::kFirstScreen);
    const Bitmap second = rig.screenshot();
    EXPECT_TRUE(std::equal(first.pixel(0, 0), first.pixel(799, 599), second.pixel(0, 0)));
}

TEST(GViewer, LoadsAnExportedJsonLayout) {
    GameRig rig;
    SmallestGame().writeTo(rig.project);
    // With layout.xml removed, the JSON file is the only layout left to load. The x of 1.5 then
    // checks that a fraction survives the way from JSON to the drawn bounds.
    std::filesystem::remove(rig.project / "layout.xml");
    rig.project.write("layout.json", R"({"_layout":[{"_screens":[{"_scr":[{"id":1,"_stg":[{"id":3}]}]}],
        "_stages":[{"_stg":[{"id":3,"_obj":[{"id":4,"type":"image","res":1,"x":1.5}]}]}]}]})");
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.media.drawnImages().at(0).bounds.x, 1.5F);
}

// The folder name itself contains ".xml". Replacing the first match in the path, or each match,
// would turn "my.xml.game" into another folder; the expected ending shows that just the file's
// extension was exchanged.
TEST(ProjectFile, OnlyTheExtensionChangesForTheJsonLayout) {
    const TemporaryFolder folder;
    folder.write("my.xml.game/layout.json", "{}");
    std::vector<std::string> errors;
    const Result<ProjectFile> project = ProjectFile::load(
        pathToUtf8(folder.write("my.xml.game/project.ridova", smallestGameFiles().at("project.ridova"))), errors);
    ASSERT_TRUE(project) << project.reason();
    EXPECT_THAT(project->layouts.at(0).file, EndsWith("my.xml.game/layout.json"));
}

TEST(ProjectFile, FindsTheModelsOfASharedBaseAndOfExportedAtlases) {
    // Each row pairs the project's settings with the one place where a viewer.db is put. In the
    // fourth row the base "../gone/imgs" doesn't exist, so the viewer_db path beside it doesn't
    // count and the own_resource decides: "first/viewer.db".
    const std::pair<const char*, const char*> cases[] = {
        {R"(<resource base_name="art" path="../first/art"/>)", "first/viewer.db"},
        {R"(<resource base_name="imgs" path="../atlases/imgs"/><viewer_db path="../atlases"/>)", "atlases/viewer.db"},
        {R"(<resource base_name="art" path="data/art"/>)", "game/viewer.db"},
        {R"(<resource base_name="imgs" path="../gone/imgs"/><viewer_db path="../atlases"/>
            <own_resource base_name="art" path="../first/art"/>)",
         "first/viewer.db"},
        {R"(<resource base_name="art" path=""/>)", "game/viewer.db"}};
    for (const auto& [settings, expected] : cases) {
        const TemporaryFolder folder;
        // These three index files exist in all rows, so the rows differ just in their settings and
        // in where the database lies.
        for (const char* name : {"first/art/art.vova", "atlases/imgs/imgs.vova", "game/data/art/art.vova"})
            folder.write(name, "");
        const std::filesystem::path database = folder.write(expected, "");
        std::vector<std::string> errors;
        const auto file = folder.write("game/project.ridova", std::string("<project><settings>") + settings +
                                                                  "</settings><layouts><layout file='a' nm='b'/>"
                                                                  "</layouts></project>");
        const Result<ProjectFile> project = ProjectFile::load(pathToUtf8(file), errors);
        ASSERT_TRUE(project) << project.reason();
        // The database is found through paths with "..", so the files are compared on disk and not
        // by spelling. The name is appended without a separator, which means databaseDir has to
        // end in one.
        EXPECT_TRUE(std::filesystem::equivalent(project->databaseDir + "viewer.db", database)) << settings;
    }
}

// Damages one file at a time, first by cutting it to 40 characters and then by removing it, and
// expects the log to name that file in both cases.
TEST(GViewer, NamesEveryFileThatIsCutOffOrMissing) {
    // The fields are the storage number, the damaged file and whether the game still starts. With
    // storage 2 and 3 the damaged scene or screen doesn't stop the start, while a broken project,
    // layout or scene of storage 1 does.
    const std::tuple<int, const char*, bool> cases[] = {
        {0, "project.ridova", false},     {0, "layout.xml", false},           {1, "scenes/3.scene", false},
        {2, "scenes_main/3.scene", true}, {3, "screens_main/2.screen", true}, {0, "text.xml", true},
        {0, "imgs/imgs.vova", true},      {0, "imgs/pics/logo.png", true}};
    for (const auto& [storage, file, plays] : cases) {
        for (const bool missing : {false, true}) {
            GameRig rig;
            SmallestGame{storage}.writeTo(rig.project);
            // The file is read before it is written again, so the cut version keeps the true
            // beginning. The removal comes afterwards, because this write would create the file
            // anew.
            rig.project.write(file, rig.project.read(file).substr(0, 40));
            if (missing)
                std::filesystem::remove(rig.project / file);
            EXPECT_EQ(rig.start(), plays) << file;
            rig.step(30);
            // Some files are needed just when the second screen opens, such as
            // screens_main/2.screen. The click leads there, so their errors are in the log before
            // it is checked.
            rig.click(400, 430);
            EXPECT_THAT(rig.log.errors, HasSubstr(std::filesystem::path(file).filename().string()));
        }
    }
}

TEST(GViewer, ShowsWhyAProjectDoesNotLoadOutsideDebugModeToo) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    GameRig rig(Drawing::RealPixels);
    SmallestGame().writeTo(rig.project);
    rig.project.write("layout.xml", "<layout");
    ASSERT_FALSE(rig.start());
    // Guards the point of the test: if the rig ran in debug mode, a message on the screen would
    // prove nothing about normal play.
    ASSERT_FALSE(rig.engine().debugMode);
    rig.step();
    const Bitmap shot = rig.screenshot();
    // Counts pixels with a first channel above 100 in the upper left corner, 300 by 60 pixels.
    // More than a hundred of them stand for a visible message without tying the test to its
    // wording or font.
    int red = 0;
    for (int y = 0; y < 60; ++y) {
        for (int x = 0; x < 300; ++x)
            red += shot.pixel(x, y)[0] > 100;
    }
    EXPECT_GT(red, 100);
}

TEST(GViewer, StartsWhereThePlayerLeftOffAndReloadsWhereItIsTold) {
    GameRig rig;
    SmallestGame{.objects = kOptions}.writeTo(rig.project);
    ASSERT_TRUE(rig.start());
    goTo(rig, SmallestGame::kSecondScreen);
    // Starting again without any launch screen must reopen the screen that was left, and the
    // options must still know the one before it.
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.screenId(), SmallestGame::kSecondScreen);
    EXPECT_EQ(rig.engine().options()->getPrevScrId(), SmallestGame::kFirstScreen);

    const std::string layout = rig.project.read("layout.xml");
    // Screen 2 is now marked save="0", so although the player was last there, the start goes back
    // to the first screen.
    rig.project.write("layout.xml", strReplaceAll(layout, R"(<scr id="2")", R"(<scr id="2" save="0")"));
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.screenId(), SmallestGame::kFirstScreen);
    rig.project.write("layout.xml", layout);
    goTo(rig, SmallestGame::kSecondScreen);

    // The current screen is the second, but the stored reloadScrID names the first. The reload
    // below has to follow the stored value, so it must be saved first.
    rig.engine().options()->setInt("reloadScrID", SmallestGame::kFirstScreen);
    rig.object(10).state("save");
    // A handle to an object of the old scene. It reads as null once that object is destroyed,
    // which proves that the reload rebuilt the scene and didn't merely change the screen.
    const Handle<GObject> oldButton = &rig.object(6);
    rig.engine().navigation.needReload = true;
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(oldButton, nullptr);
    EXPECT_EQ(rig.screenId(), SmallestGame::kFirstScreen);

    // A launch screen is a position counted from zero and not an id: 1 opens the screen with id 2.
    // It overrides the remembered screen at the start, while the reload further down stays on the
    // first screen, to which the player has gone since.
    rig.launch.screen = 1;
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.screenId(), SmallestGame::kSecondScreen);
    goTo(rig, SmallestGame::kFirstScreen);
    rig.object(10).state("save");
    rig.engine().navigation.needReload = true;
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), SmallestGame::kFirstScreen);
}

// One state sets the coins and then asks for another screen together with a reload. The coins and
// the persistent object's position have to outlive the reload although the script saves neither.
TEST(GViewer, AScriptsReloadKeepsWhatThePlayerHasGotAndOpensTheScreenBesideIt) {
    SceneRig rig(R"(<obj id="1" type="options"/><obj id="3" type="image" persist="1"/>
        <obj id="2" type="machine"><st id="a"/><st id="b"><set obj="1" par="coins" val="7"/><init scr="1000002" reload="1"/></st></obj>)");
    // The pause comes before x and the coins change, so a copy stored while pausing would hold the
    // old values. The reload itself has to keep the new ones.
    rig.game().onPause();
    rig.game().onResume(false);
    rig.object(3).setParamInt("x", 33);
    rig.object(2).state("b");
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
    EXPECT_EQ(rig.engine().options()->getInt("coins"), 7);
    EXPECT_EQ(rig.object(3).ensureInit().x, 33);
}

// A start doesn't return to a screen with save="0", but a reload asked for by a script must. The
// request built here is the same element a layout would write as an init with reload="1" and no
// scr.
TEST(GViewer, AScriptsReloadComesBackToAScreenThatIsNotRemembered) {
    GameRig rig;
    SmallestGame{.objects = kOptions}.writeTo(rig.project);
    rig.project.write("layout.xml",
                      strReplaceAll(rig.project.read("layout.xml"), R"(<scr id="2")", R"(<scr id="2" save="0")"));
    ASSERT_TRUE(rig.start());
    goTo(rig, SmallestGame::kSecondScreen);
    GData reload("init");
    reload.setAttr("reload", "1");
    requestExitOrReload(rig.engine(), reload);
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), SmallestGame::kSecondScreen);
}

TEST(GViewer, AReloadOnAFullDiskLosesNothingAndTheNextSaveMakesUpForIt) {
    SceneRig rig(R"(<obj id="1" type="options"/>
        <obj id="2" type="machine"><st id="a"/><st id="b"><set obj="1" par="coins" val="7"/><init reload="1"/></st></obj>)");
    {
        // The disk counts as full until the end of this block. The reload happens inside it, so
        // the coins must be carried over without having been written.
        const FullDisk full;
        rig.object(2).state("b");
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.engine().options()->getInt("coins"), 7);
        rig.step(6000);
    }
    // Now that there is room again, enough time passes for the next save. The file is then read
    // directly, since the engine's own options would show 7 even if nothing had reached the disk.
    rig.step(6000);
    GData saved;
    ASSERT_TRUE(saved.load(rig.host.folder / "options.xml", true));
    EXPECT_EQ(saved.getInt("coins"), 7);
}

TEST(GViewer, APressOnTheLastScreenDoesNothingOnTheNext) {
    SceneRig rig;
    rig.project.write("layout.xml", R"(<layout><stages><stg id="1">
            <obj id="2" type="machine" w="50" h="50"><st id="a"><click go="b"/></st><st id="b"><init scr="8"/></st></obj>
            <obj id="3" type="button" x="100" w="50" h="50" scr="8"/></stg>
        <stg id="4"><obj id="5" type="checkbox" w="50" h="50"/><obj id="6" type="button" x="100" w="50" h="50" tpR="1"/></stg>
        </stages><screens><scr id="7"><stg id="1"/></scr><scr id="8"><stg id="4"/></scr></screens></layout>)");
    // At x 10 a machine changes the screen on the press, before any release. At x 110 a button
    // does so and needs the release first, hence the condition below.
    for (const float x : {10.0F, 110.0F}) {
        ASSERT_TRUE(rig.start());
        rig.press(x, 10);
        if (x > 100)
            rig.release(x, 10);
        ASSERT_TRUE(rig.settle());
        ASSERT_EQ(rig.screenId(), 8);
        // The pointer moves and comes up at a place where screen 8 has a checkbox or a button. A
        // release whose press belonged to the former screen must switch neither.
        rig.dragTo(x + 1, 10);
        rig.release(x + 1, 10);
        rig.step(300);
        EXPECT_FALSE(rig.object<GCheckBox>(5).isOn());
        EXPECT_EQ(rig.object<GButton>(6).runCount(), 0);
    }
}

TEST(GViewer, ADoubleClickThatLeadsToAnotherScreenDoesNothingThere) {
    // Pause, place and expected clicks. A second click after 100 at the same spot belongs to the
    // double click and is dropped; 100 units away, or after 300, it counts. The button on screen 8
    // is 200 wide, so it lies under both places.
    const std::tuple<int, float, int> cases[] = {{100, 10, 0}, {100, 110, 1}, {300, 10, 1}};
    for (const auto& [pause, x, clicks] : cases) {
        SceneRig rig;
        rig.project.write("layout.xml", R"(<layout><stages><stg id="1"><obj id="2" type="button" w="50" h="50" scr="8"/>
                </stg><stg id="4"><obj id="5" type="button" w="200" h="50"/></stg></stages>
            <screens><scr id="7"><stg id="1"/></scr><scr id="8"><stg id="4"/></scr></screens></layout>)");
        ASSERT_TRUE(rig.settle());
        rig.click(10, 10);
        rig.step(pause);
        ASSERT_EQ(rig.screenId(), 8);
        rig.click(x, 10);
        EXPECT_EQ(rig.object<GButton>(5).runCount(), clicks) << pause << ' ' << x;
        // Dropping ends with the pair that led here. Two quick clicks on the button that was there
        // all along both count, so the first row ends at 0 + 2 and the others at 1 + 2.
        rig.step(200);
        rig.click(x, 10);
        rig.click(x, 10);
        EXPECT_EQ(rig.object<GButton>(5).runCount(), clicks + 2) << "here each click counts";
    }
}

TEST(GViewer, ADoubleClickWorksNothingMoreOnASlowMachine) {
    SceneRig rig;
    rig.load(R"(<obj id="1" type="button" w="50" h="50"><nst obj="2" st="open"/></obj>
        <obj id="2" type="mwindow" iswindow="1"><st id="closed"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="3" type="button" w="50" h="50"/></obj>)");
    rig.click(10, 10);
    // The whole pause passes in a single long frame. The second click must still be taken as part
    // of the double click, or it would run button 3, which the first click has just uncovered at
    // the same spot.
    rig.frame(250);
    rig.click(10, 10);
    EXPECT_EQ(rig.object<GButton>(3).runCount(), 0);
}

TEST(GViewer, ADoubleClickThatOpensOrClosesAWindowWorksNothingInItOrBelow) {
    // The state the window begins in, and how it closes. The third row fades for 300, so the
    // window is still half there when the second click comes 100 later.
    for (const auto& [first, close] : {std::pair("closed", R"(<init vis="0"/>)"),
                                       {"open", R"(<init vis="0"/>)"},
                                       {"open", R"(<move al="0" tm="300"/>)"}}) {
        SceneRig rig;
        rig.load(formatText(R"(<obj id="1" type="button" w="50" h="50"><nst obj="2" st="open"/></obj>
            <obj id="2" type="mwindow" iswindow="1"><st id="closed">%s</st><st id="open"><init vis="1"/></st>
                <obj id="3" type="button" w="50" h="50"><nst obj="2" st="closed"/></obj></obj>)",
                            close));
        rig.object(2).state(first);
        rig.step(100);
        // Button 1 lies below the window and button 3 inside it, at the same spot. Their runs are
        // added up, so the check holds for opening and closing alike: of the two clicks below,
        // exactly one may run either button.
        const int former = rig.object<GButton>(1).runCount() + rig.object<GButton>(3).runCount();
        rig.click(10, 10);
        rig.step(100);
        rig.click(10, 10);
        EXPECT_EQ(rig.object<GButton>(1).runCount() + rig.object<GButton>(3).runCount(), former + 1) << first << close;
    }
}

TEST(GViewer, ADoubleClickDeletesOnePlayerAndClicksNothingForTheNext) {
    SceneRig rig;
    // Written before the layout is loaded, so that the options object finds four players, 0 to 3,
    // with the first as the current one.
    rig.host.folder.write("options.xml", R"(<obj cur_player="0" max_player="4">
        <p0 name="Sam"/><p1 name="Ada"/><p2 name="Tom"/><p3 name="Eve"/></obj>)");
    rig.load(R"(<obj id="1" type="options" table="2"/>
        <obj id="2" type="table" y="100" w="100" h="160" rows="4" rShw="4" cursor="1" dx="0" dy="0" dxC="0" dyC="0"/>
        <obj id="3" type="machine"><st id="fill"><set obj="1" st="update"/></st></obj>
        <obj id="4" type="button" w="50" h="50"><nst obj="1" st="delete"/></obj>
        <obj id="5" type="button" x="60" w="50" h="50"><nst obj="1" st="change"/></obj>)");
    const auto clickTwice = [&rig](float x, float y) {
        rig.click(x, y);
        rig.step(100);
        rig.click(x, y);
        rig.step(300);
    };
    // The table begins at y 100 and shows four rows in a height of 160, so each is 40 high. A
    // click at 240 is 140 down and hits row 3, which is Eve.
    clickTwice(50, 240);
    clickTwice(10, 10);
    // Just player 3 is gone. Had the second click counted, the delete would have run again and
    // taken another player.
    EXPECT_THAT(rig.engine().options()->players(), ElementsAre(0, 1, 2));
    // 60 down is row 1, so the change button below has to make player 1 the current one and may
    // run once.
    clickTwice(50, 160);
    clickTwice(70, 10);
    EXPECT_EQ(rig.engine().options()->currentPlayer(), 1);
    EXPECT_EQ(rig.object<GButton>(5).runCount(), 1);
}

TEST(GViewer, AReloadIsNoNewSessionAndAddsNoPlayTime) {
    GameRig rig;
    SmallestGame{.objects = kOptions}.writeTo(rig.project);
    ASSERT_TRUE(rig.start());
    // The second start happens a day later, in seconds, which gives the former and the present
    // session different start times.
    rig.clock.start += 86'400;
    ASSERT_TRUE(rig.start());
    const std::string before = rig.engine().options()->getStr("time_prev_session_start");
    EXPECT_NE(before, rig.engine().options()->getStr("time_curr_session_start"));
    // Each pass adds half a minute, so 20 of them make 600,000 milliseconds, the 10 expected in
    // r_playtime. The screen changes afterwards and the reload further down may not add to it.
    for (int minute = 0; minute < 20; ++minute) {
        rig.clock.elapsedMs += 30'000;
        rig.frame(0);
    }
    goTo(rig, SmallestGame::kSecondScreen);
    goTo(rig, SmallestGame::kFirstScreen);
    EXPECT_EQ(rig.engine().options()->getInt("r_playtime"), 10);

    rig.game().reloadProject();
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.engine().options()->getInt("r_playtime"), 10);
    EXPECT_EQ(rig.engine().options()->getStr("time_prev_session_start"), before);
}

// The options file is changed behind the running game's back, which still holds older values. When
// the next start closes that game with a reload pending, the older values must not be written over
// the 7 coins.
TEST(GViewer, ClosingBeforeAReloadKeepsTheNewerOptions) {
    GameRig rig;
    SmallestGame{.objects = kOptions}.writeTo(rig.project);
    ASSERT_TRUE(rig.start());
    GData newer;
    ASSERT_TRUE(newer.load(rig.host.folder / "options.xml", true));
    newer.setAttr("coins", "7");
    ASSERT_TRUE(newer.save(rig.host.folder / "options.xml"));
    rig.engine().navigation.needReload = true;
    rig.frame(0);
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.engine().options()->getInt("coins"), 7);
}

TEST(GViewer, AReloadAndAKillStayOnTheScreen) {
    GameRig rig;
    SmallestGame{.objects = kOptions}.writeTo(rig.project);
    ASSERT_TRUE(rig.start());
    goTo(rig, SmallestGame::kSecondScreen);
    rig.game().reloadProject();
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), SmallestGame::kSecondScreen);
    goTo(rig, SmallestGame::kFirstScreen);
    // Nothing was saved by hand after the last screen change, so the start can only find the first
    // screen if the change itself was recorded before the kill.
    rig.kill();
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.screenId(), SmallestGame::kFirstScreen);
}

// Presses a button and then a draggable machine, and takes the focus away before the release. The
// tally's x counts how often it was sent "count", so 0 means that the button never ran.
TEST(GViewer, LosingTheFocusEndsAPressWithoutAClick) {
    SceneRig rig(SceneRig::tally(3) + R"(<obj id="1" type="button" w="50" h="50"><nst obj="3" st="count"/></obj>
        <obj id="2" type="machine" x="200" w="50" h="50"><st id="held"><drag go="dropped"/></st><st id="dropped"/></obj>)");
    for (const float x : {10.0F, 210.0F}) {
        rig.press(x, 10);
        rig.game().onPause();
        rig.release(x, 10);
        rig.game().onResume(false);
    }
    rig.step(500);
    EXPECT_EQ(rig.stateOf(1), "up");
    EXPECT_EQ(rig.object(3).x, 0);
    EXPECT_EQ(rig.stateOf(2), "held") << "it lies where it is";
    // Clicks at the machine's present x, since the interrupted drag may have left it elsewhere.
    // Reaching "dropped" shows that a new press works as usual and nothing of the old one lingers.
    rig.click(rig.object(2).x + 10, 10);
    EXPECT_EQ(rig.stateOf(2), "dropped");
}

// The button is still held when the screen changes to 8. Coming up would send the machine to
// "leads" and on to screen 9, which must no longer happen once its screen has been left.
TEST(GViewer, WhatALeftScreenStillSetsOffLeadsNowhere) {
    SceneRig rig;
    rig.project.write("layout.xml", R"(<layout><stages><stg id="1">
            <obj id="2" type="button" w="50" h="50"><nst_up obj="3" st="leads"/></obj>
            <obj id="3" type="machine"><st id="a"/><st id="leads"><init scr="9"/></st></obj></stg></stages>
        <screens><scr id="7"><stg id="1"/></scr><scr id="8"/><scr id="9"/></screens></layout>)");
    ASSERT_TRUE(rig.start());
    rig.step(100);
    rig.press(10, 10);
    ASSERT_TRUE(visit(rig, 8));
    rig.step(100);
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), 8);
}

// The options live on the global screen 25 and send "b" to three machines on return. Those on
// stages 11 and 12 would each open another screen, but only the one on the visible screen may: 21
// leads to 23, 22 to 24, and 20 stays.
TEST(GViewer, OnlyWhatIsSeenLeadsElsewhereWhenThePlayerReturns) {
    SceneRig rig;
    rig.project.write("layout.xml", R"(<layout><stages>
            <stg id="1"><obj id="2" type="options"><resume obj="3" st="b"/><resume obj="4" st="b"/><resume obj="5" st="b"/></obj>
                <obj id="3" type="machine"><st id="a"/><st id="b"/></obj></stg>
            <stg id="11"><obj id="4" type="machine"><st id="a"/><st id="b"><init scr="23"/></st></obj></stg>
            <stg id="12"><obj id="5" type="machine"><st id="a"/><st id="b"><init scr="24"/></st></obj></stg></stages>
        <screens><scr id="20"/><scr id="21"><stg id="11"/></scr><scr id="22"><stg id="12"/></scr><scr id="23"/><scr id="24"/>
            <scr id="25" gl="1"><stg id="1"/></scr></screens></layout>)");
    ASSERT_TRUE(rig.settle());
    for (const auto& [seen, next] : {std::pair{20, 20}, {21, 23}, {22, 24}}) {
        ASSERT_TRUE(visit(rig, seen));
        rig.game().onPause();
        rig.game().onResume(false);
        rig.step(100);
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.screenId(), next);
    }
}

TEST(GViewer, GlobalScreensAreReadyFirstAndGreetAReturningPlayer) {
    GameRig rig;
    SmallestGame().writeTo(rig.project);
    rig.project.write("layout.xml", R"(<layout><stages><stg id="3"><obj id="4" type="image" x="9" res="1"/></stg>
        <stg id="5"><obj id="10" type="options"/><obj id="100" type="image"/></stg></stages>
        <screens><scr id="1"><stg id="3"/></scr><scr id="2" gl="2"><stg id="3"/><stg id="5"/></scr></screens></layout>)");
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.screenId(), 1);
    // The options belong to screen 2 and can be reached while screen 1 is shown, so the global
    // screen was built although it isn't the current one.
    EXPECT_EQ(rig.object(10).getRoot().id(), 2);
    EXPECT_THAT(rig.log.errors, HasSubstr("wrong obj id =100"));

    rig.game().onPause();
    EXPECT_TRUE(rig.media.sounds.muted);
    // Resuming with true opens the screen marked gl="2". Other tests resume with false and stay
    // where they are.
    rig.game().onResume(true);
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), 2);
    EXPECT_EQ(rig.media.drawnImages().size(), 1U);
}

TEST(GViewer, AScreenChangeWaitsItsDelayAndAWayToNoScreenLeadsNowhere) {
    SceneRig rig(R"(<obj id="1" type="button" w="50" h="50" scr="1000002" delay="100"/>)");
    rig.click(5, 5);
    rig.step(90);
    EXPECT_EQ(rig.screenId(), SceneRig::kScreenId);
    rig.step(20);
    EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
    // Neither id is a screen of this layout. The exchange empties the log after each try, so the
    // second error can't be mistaken for the first.
    for (const int gone : {1, 999}) {
        goTo(rig, gone);
        EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
        EXPECT_THAT(std::exchange(rig.log.errors, {}), HasSubstr("Wrong screen"));
    }
    goTo(rig, SceneRig::kScreenId);
    EXPECT_EQ(rig.screenId(), SceneRig::kScreenId);
}

// The three stored ids name screen 50, which doesn't exist. The start then takes the first screen,
// and the back button, having no valid way back, uses its own scr="2". Both hold whether or not
// screen 2 greets the player.
TEST(GViewer, AScreenThatAnUpdateHasDroppedIsRememberedNoMore) {
    for (const bool greets : {false, true}) {
        GameRig rig;
        SmallestGame{.objects =
                         std::string(kOptions) + R"(<obj id="11" type="button" w="50" h="50" back="1" scr="2"/>)"}
            .writeTo(rig.project);
        if (greets)
            rig.project.write("layout.xml",
                              strReplaceAll(rig.project.read("layout.xml"), R"(<scr id="2")", R"(<scr id="2" gl="2")"));
        ASSERT_TRUE(rig.start());
        for (const char* key : {"curScrID", "prevScrID", "reloadScrID"})
            rig.engine().options()->setInt(key, 50);
        rig.object(10).state("save");
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.screenId(), SmallestGame::kFirstScreen) << greets;
        rig.click(5, 5);
        rig.step();
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.screenId(), SmallestGame::kSecondScreen) << greets;
    }
}

TEST(GViewer, BackLeadsToTheDefaultScreenWhereNoneBeforeIsKnown) {
    GameRig rig;
    SmallestGame().writeTo(rig.project);
    rig.project.write("layout.xml", R"(<layout><stages><stg id="3"><obj id="10" type="options"/>
        <obj id="11" type="button" w="50" h="50" back="1"/></stg></stages>
        <screens><scr id="1"><stg id="3"/></scr><scr id="2"><stg id="3"/></scr></screens></layout>)");
    ASSERT_TRUE(rig.start());
    const auto goBack = [&rig] {
        rig.click(5, 5);
        rig.step();
        EXPECT_TRUE(rig.settle());
        return rig.screenId();
    };
    // A start on the first screen has nothing before it, so going back stays on 1.
    EXPECT_EQ(goBack(), 1);
    // An update has dropped the screen from which the player came, or one before that.
    for (const auto& [previous, way] : {std::pair{50, ""}, {2, "50"}}) {
        GOptions& options = *rig.engine().options();
        options.setInt("curScrID", 2);
        options.setInt("prevScrID", previous);
        options.setStr("prevScrIDs", way);
        rig.object(10).state("save");
        ASSERT_TRUE(rig.start());
        ASSERT_EQ(rig.screenId(), 2);
        EXPECT_EQ(goBack(), 1) << previous;
    }
}

TEST(GViewer, BackLeadsThroughAllScreensToTheFirst) {
    GameRig rig;
    SmallestGame().writeTo(rig.project);
    rig.project.write("layout.xml", R"(<layout><stages><stg id="9"><obj id="10" type="options"/>
        <obj id="11" type="button" w="50" h="50" back="1"/><obj id="12" type="button" x="100" w="50" h="50" scr="2"/>
        <obj id="13" type="button" x="200" w="50" h="50" scr="3"/><obj id="14" type="button" x="300" w="50" h="50" scr="4"/>
        <obj id="15" type="button" x="400" w="50" h="50" scr="5"/></stg></stages><screens>
        <scr id="1"><stg id="9"/></scr><scr id="2"><stg id="9"/></scr><scr id="3"><stg id="9"/></scr>
        <scr id="4" save="0"><stg id="9"/></scr><scr id="5" save="0"><stg id="9"/></scr></screens></layout>)");
    ASSERT_TRUE(rig.start());
    // Pauses 300 after each click, because quick clicks at one spot across a screen change would
    // be taken as a double click and dropped.
    const auto afterClick = [&rig](float x) {
        rig.click(x, 5);
        rig.step(300);
        EXPECT_TRUE(rig.settle());
        return rig.screenId();
    };
    for (const bool startsAgain : {false, true}) {
        EXPECT_EQ(afterClick(105), 2);
        EXPECT_EQ(afterClick(205), 3);
        if (startsAgain) {
            ASSERT_TRUE(rig.start());
        }
        // The way was 1, 2, 3, so back gives 2, then 1, and then stays on 1 as the way is used up.
        // The second round restarts in between and expects the same, so the way has to be stored.
        for (const int before : {2, 1, 1})
            EXPECT_EQ(afterClick(5), before) << startsAgain;
    }
    for (const bool startsAgain : {false, true}) {
        // Visits 2, 3 and 2 again. Back then gives 3, 2, 1, so a screen visited twice stands twice
        // in the way and isn't merged.
        for (const int room : {2, 3, 2})
            EXPECT_EQ(afterClick(room == 2 ? 105 : 205), room);
        if (startsAgain) {
            ASSERT_TRUE(rig.start());
        }
        for (const int before : {3, 2, 1})
            EXPECT_EQ(afterClick(5), before) << startsAgain;
    }
    // A start doesn't lead back to what is not remembered.
    for (const int forgotten : {1, 2}) {
        EXPECT_EQ(afterClick(105), 2);
        EXPECT_EQ(afterClick(205), 3);
        // x 305 hits the button to screen 4 and 405 the one to 5, both marked save="0". The start
        // after them has to reopen 3, and back has to go on from there as if they had never been
        // visited.
        for (int screen = 0; screen < forgotten; ++screen)
            EXPECT_EQ(afterClick(305 + 100 * screen), 4 + screen);
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.screenId(), 3);
        for (const int before : {2, 1, 1})
            EXPECT_EQ(afterClick(5), before) << forgotten;
    }
}

TEST(GViewer, AMenuLeadsBackIntoTheLastRoomAlsoWhenTheGameStartsOnIt) {
    // Leaves the player Ann with the way 2, 3 and then the menu, screen 1. The menu's attributes
    // are filled in by the caller, as they decide whether it is remembered or greets.
    const auto begin = [](GameRig& rig, const char* menu) {
        SmallestGame().writeTo(rig.project);
        rig.project.write("layout.xml", formatText(R"(<layout><stages><stg id="9"><obj id="10" type="options"/>
            <obj id="11" type="button" w="50" h="50" back="1"/></stg></stages><screens><scr id="1" %s><stg id="9"/></scr>
            <scr id="2"><stg id="9"/></scr><scr id="3"><stg id="9"/></scr></screens></layout>)",
                                                   menu));
        ASSERT_TRUE(rig.start());
        rig.engine().options()->addPlayer("Ann");
        for (const int screen : {2, 3, 1})
            goTo(rig, screen);
    };
    for (const char* menu : {"", R"(gl="2")", R"(gl="2" save="0")"}) {
        GameRig rig;
        begin(rig, menu);
        // Starts twice on the menu, since a start that added the menu to the way would show up as
        // an extra 1 when going back.
        for (int starts = 0; starts < 2; ++starts)
            ASSERT_TRUE(rig.start());
        for (const int screen : {1, 3, 2, 1}) {
            EXPECT_EQ(rig.screenId(), screen) << menu;
            rig.click(5, 5);
            rig.step(300);
            ASSERT_TRUE(rig.settle());
        }
    }
    // The room is the player's own, also where the start leads into it.
    for (const auto& [last, screen] : {std::pair{"Bob", 1}, {"Ann", 3}}) {
        GameRig rig;
        begin(rig, R"(save="0")");
        for (const char* player : {"Bob", last}) {
            rig.engine().options()->addPlayer(player);
            rig.step();
        }
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.screenId(), screen) << last;
    }
}

TEST(GViewer, APressIsATapUnlessItMovesOrIsDoubled) {
    SceneRig rig(R"(<obj id="1" type="button" w="500" h="500" tpR="1"><nst obj="2" st="count"/></obj>
        <obj id="2" type="machine" n="0"><st id="a"/><st id="count"><set obj="-2" par="n" op="+" val="1"/></st></obj>)");
    // Lets 300 pass before it reads the count, as a tap might be held back until it is clear that
    // no second one follows. The count is never reset, so later checks of 1 mean that nothing was
    // added.
    const auto tapsAfterAPause = [&] { return rig.step(300), rig.object(2).getParamInt("n"); };
    rig.click(50, 50);
    EXPECT_EQ(tapsAfterAPause(), 1);
    // Two clicks 15 apart without a pause are a double click and add no tap. The press after them
    // is dragged by 20, which is too far for a tap.
    rig.click(50, 50);
    rig.click(65, 50);
    EXPECT_EQ(tapsAfterAPause(), 1);
    rig.press(50, 50);
    rig.dragTo(70, 50);
    rig.release(70, 50);
    EXPECT_EQ(tapsAfterAPause(), 1);
}

TEST(GViewer, NothingIsDroppedHoveredOrScrolledBesideThePicture) {
    SceneRig rig(R"(<obj id="1" type="machine" x="300" y="300" w="40" h="40"><st id="a"><drag go="a"/></st></obj>
        <obj id="2" type="button" x="-300" w="200" h="100"><nst_ov obj="3" st="count"/></obj>
        <obj id="4" type="table" x="-50" y="200" w="100" h="60" cols="1" rows="4" rShw="2" vel="900"/>)" +
                 SceneRig::tally(3));
    rig.game().player().settings.mouseOver = true;
    rig.game().player().settings.devices = {std::make_shared<GData>("dev")};
    rig.game().player().settings.devices.front()->setAttr("auto", "1");
    rig.game().resize(1600, 600); // with 400 empty pixels on either side
    // The picture starts at 400, so pointer 900 is 500 in the layout and the object lands there.
    // 100 and 1500 would be -300 and 1100, outside the picture; the object stops at 10 and 790
    // instead.
    for (const auto& [pointer, x] : {std::pair(100.0F, 10.0F), {1500.0F, 790.0F}, {900.0F, 500.0F}}) {
        const GVec2f from = rig.object(1).localToScreen({5, 5});
        rig.press(from.x, from.y);
        rig.dragTo(pointer, 300);
        rig.release(pointer, 300);
        EXPECT_EQ(rig.object(1).x, x);
    }
    // 200 on the screen is -200 in the layout, where button 2 does lie, from -300 to -100. It is
    // in the empty strip beside the picture, so hovering must not reach it.
    rig.game().onMouseHover({{200, 50}});
    EXPECT_EQ(rig.object(3).x, 0);
    for (const char* text : {"a", "b", "c"})
        rig.object<GTable>(4).addTextCell(text);
    // 380 is -20 in the layout, over the part of the table that sticks out of the picture. Two of
    // the three rows are shown, so scrolling would be possible; "a" still drawn first means that
    // it didn't happen.
    rig.game().onWheel(Wheel::TowardUser, {380, 230});
    rig.step(1000);
    EXPECT_EQ(rig.media.fonts.drawn().front().text, "a");
}

TEST(GViewer, AKeyActsOnceAndOnlyOnWhatThePlayerSees) {
    SceneRig rig;
    rig.project.write("layout.xml",
                      R"(<layout><stages><stg id="1"><obj id="10" type="machine"><st id="a"/><st id="b"/></obj>
            <obj id="2" type="options"><btnesc obj="11" st="b"/><btnesc obj="10" st="b"/></obj>
            <obj id="3" type="controls"><btn key="23" obj="4" st="count"/><btn key="23" obj="11" st="b"/>
                <btn key="23" obj="12" st="b"/></obj>)" +
                          SceneRig::tally(4) + R"(</stg>
        <stg id="7"><obj id="11" type="machine"><st id="a"/><st id="b"/></obj></stg>
        <stg id="8"><obj id="12" type="machine"><st id="a"/><st id="b"/></obj></stg></stages>
        <screens><scr id="20"><stg id="1"/></scr><scr id="21"><stg id="7"/></scr><scr id="22" gl="1"><stg id="8"/></scr>
        </screens></layout>)");
    ASSERT_TRUE(rig.settle());
    // One real press and two repeats while the key is held; the tally must end at 1.
    for (const bool isRepeat : {false, true, true})
        rig.game().onKeyDown(Key::A, isRepeat);
    rig.game().onKeyDown(Key::Escape);
    rig.game().onKeyUp(Key::Escape);
    EXPECT_EQ(rig.object(4).x, 1);
    // An object without a state adds nothing to the joined string, so "bb" means that two machines
    // reached "b" and the third has no state. Object 11 is the one whose screen is neither open
    // nor global.
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11) + rig.stateOf(12), "bb");
}

TEST(GViewer, WhoHasHeardAKeyGoDownHearsItComeUpOnAnotherScreen) {
    // Tries both moments for the release: after the new screen has opened, and in the middle of
    // the change, when it has been requested and one update has run but it hasn't settled.
    for (const bool isLate : {false, true}) {
        SceneRig rig;
        rig.project.write("layout.xml", R"(<layout><stages>
            <stg id="1"><obj id="2" type="options"><btnesc obj="5" st="b"/></obj>
                <obj id="3" type="controls"><btn key="1" obj="4" st="walks"/><btnUp key="1" obj="4" st="stands"/>
                    <btnUp key="1" obj="5" st="b"/></obj></stg>
            <stg id="6"><obj id="4" type="machine" memo="1"><st id="stands"/><st id="walks"/></obj>
                <obj id="5" type="machine"><st id="a"/><st id="b"/></obj></stg></stages>
            <screens><scr id="20"><stg id="6"/></scr><scr id="21"><stg id="6"/></scr><scr id="22" gl="1"><stg id="1"/></scr>
            </screens></layout>)");
        ASSERT_TRUE(rig.settle());
        rig.game().onKeyDown(Key::Escape);
        if (isLate) {
            rig.engine().navigation.nextScreenId = 21;
            rig.game().update(0);
            rig.game().onKeyUp(Key::Escape);
            ASSERT_TRUE(rig.settle());
        } else {
            ASSERT_TRUE(visit(rig, 21));
            EXPECT_EQ(rig.stateOf(4), "walks");
            rig.game().onKeyUp(Key::Escape);
        }
        rig.step(10);
        // Object 4 was told of the key going down, so it must hear it come up and stop walking, or
        // it would walk on for good. Object 5 has a btnUp but no btn of its own and must stay in
        // "a".
        EXPECT_EQ(rig.stateOf(4) + ' ' + rig.stateOf(5), "stands a") << isLate;
    }
}

TEST(GViewer, WhatIsTypedStaysInTheField) {
    SceneRig rig(
        R"(<obj id="1" type="edit" w="200" h="30"/><obj id="2" type="controls"><btn key="23" obj="3" st="count"/>
        <btnUp key="23" obj="3" st="count"/></obj>)" +
        SceneRig::tally(3));
    rig.game().onKeyDown(Key::A);
    // The field goes away between key down and key up. The release still belongs to what was
    // typed, so the game's btnUp must not count it; the next full press counts 2, one for down and
    // one for up.
    rig.object(1).destroy();
    rig.game().onKeyUp(Key::A);
    EXPECT_EQ(rig.object(3).x, 0);
    rig.game().onKeyDown(Key::A);
    rig.game().onKeyUp(Key::A);
    EXPECT_EQ(rig.object(3).x, 2);
}

TEST(GViewer, AFieldThatHasFadedOutWithItsWindowLeavesTheKeysToTheGame) {
    SceneRig rig(R"(<obj id="4" type="machine"><st id="a"/><obj id="1" type="edit" w="200" h="30"/></obj>
        <obj id="2" type="controls"><btn key="23" obj="3" st="count"/></obj>)" +
                 SceneRig::tally(3));
    // The alpha is set on the parent and not on the field. While it is visible the field takes the
    // key and the tally stays at 1 - 1 = 0; faded to 0, it lets the key through and the tally is
    // 1.
    for (const float alpha : {1.0F, 0.0F}) {
        rig.object(4).setAlpha(alpha);
        rig.game().onKeyDown(Key::A);
        EXPECT_EQ(rig.object(3).x, 1 - alpha);
    }
}

TEST(GViewer, ShowsACursorThatAScriptChooses) {
    SceneRig rig;
    rig.game().player().settings.mouseOver = true;
    rig.media.addImage(1, 8, 8);
    rig.load(R"(<obj id="1" type="options"/>)");
    // Image 1 was added to the media, 99 was not. A missing image must draw nothing and leave the
    // host's own cursor visible, or the player would have no pointer at all.
    for (const int image : {1, 99}) {
        rig.object(1).setParamInt("curs", image);
        rig.object(1).state("readCursor");
        rig.object(1).state("updateCursor");
        rig.step(20);
        EXPECT_EQ(rig.media.drawnImages().size(), image == 1 ? 1U : 0U);
        EXPECT_EQ(rig.host.cursorVisible, image != 1);
    }
}

TEST(GViewer, ShowsTheCursorOfWhatIsUnderThePointer) {
    SceneRig rig;
    rig.media.addImage(1, 8, 8);
    rig.media.addImage(2, 8, 8);
    rig.game().player().settings.mouseOver = true;
    rig.load(R"(<obj id="1" type="options" curs="1"/><obj id="2" type="button" x="100" w="50" h="50" curs="2"/>)");
    for (const auto& [x, image, state] : {std::tuple{110.0F, 2, "ov"}, {300.0F, 1, "up"}}) {
        rig.game().onMouseHover({{x, 10}});
        rig.step();
        // The cursor has to lie above the rest, so it is the last image drawn. Over the button it
        // is the button's own image 2, elsewhere image 1 of the options.
        EXPECT_EQ(rig.media.drawnImages().back().clip, image);
        EXPECT_EQ(rig.stateOf(2), state);
    }
    EXPECT_FALSE(rig.host.cursorVisible);
}

TEST(Placement, FollowsTheDeviceProfile) {
    // For a 1280 by 720 window and a 1024 by 768 layout the ratios are 1.25 and 0.9375. auto="1"
    // takes the smaller, leaving (1280 - 960) / 2 = 160 at the side; auto="2" takes the larger and
    // cuts (720 - 960) / 2 = -120. autoScX alone scales both axes by 1.25.
    const std::tuple<const char*, GVec2f, GVec2f> cases[] = {
        {R"(<dev auto="1"/>)", {160, 0}, {0.9375F, 0.9375F}},
        {R"(<dev auto="2"/>)", {0, -120}, {1.25F, 1.25F}},
        {R"(<dev autoScX="1" y="7"/>)", {0, 7}, {1.25F, 1.25F}},
        {R"(<dev autoScY="1" sx="1" autoPosX="1"/>)", {128, 0}, {1, 0.9375F}},
    };
    for (const auto& [xml, origin, scale] : cases) {
        GData profile;
        ASSERT_TRUE(profile.loadFromString(xml));
        const Placement placed = placeLayout(&profile, {1280, 720}, {1024, 768});
        EXPECT_EQ(placed.origin, origin) << xml;
        EXPECT_EQ(placed.scale, scale) << xml;
    }
    GData file;
    ASSERT_TRUE(file.loadFromString(
        R"(<v><dev w="1024" h="768"/><dev aspB="1.3" aspE="1.4"/><dev aspB="1.5" aspE="1.5"/></v>)"));
    // 768 by 1024 fits the first profile turned on its side; 800 / 600 = 1.33 lies between 1.3 and
    // 1.4; 960 / 640 is exactly 1.5, so the bounds belong to the range. 1280 / 720 = 1.78 fits
    // none and gives the fallback 7.
    for (const auto& [window, index] :
         {std::pair<GVec2f, int>{{768, 1024}, 0}, {{800, 600}, 1}, {{640, 960}, 2}, {{1280, 720}, 7}})
        EXPECT_EQ(chooseDeviceProfile(file.children(), window, 7), index);
}

TEST(Placement, FontsAreRasterisedForAnAxisThatIsFitted) {
    // The layout is 400 by 200 in an 800 by 600 window, so fitting the width gives 800 / 400 = 2
    // and the height 600 / 200 = 3. autoPosX moves without scaling, so fonts keep the factor 1.
    for (const auto& [fit, factor] : {std::pair{"autoScX", 2.0F}, {"autoScY", 3.0F}, {"autoPosX", 1.0F}}) {
        GameRig rig;
        SmallestGame().writeTo(rig.project);
        rig.project.write("project.ridova", strReplaceAll(rig.project.read("project.ridova"), R"(w="800" h="600")",
                                                          R"(w="400" h="200")"));
        rig.project.write("viewer.xml", formatText(R"(<viewer><dev %s="1"/></viewer>)", fit));
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.media.fonts.sizeFactor, factor) << fit;
    }
}

TEST(Placement, PinsHoldInAScaledWindowAndAfterwards) {
    SceneRig rig(R"(<obj id="1" type="image" x="20" alHor="1"/><obj id="2" type="rectangle" x="600" w="200" alHor="3"/>
        <obj id="3" type="machine" x="780" alHor="3"><st id="shut"/><st id="open"><move tx="600" tm="100"/></st></obj>)");
    const auto profile = std::make_shared<GData>("dev");
    profile->setAttr("auto", "1");
    rig.game().player().settings.devices = {profile};
    rig.game().resize(1600, 1200);
    // The window is twice the layout's size, yet pinned positions keep their distance from the
    // edge in screen pixels: 20 from the left, and 1600 - 20 = 1580 for the machine that stood at
    // 780 of 800.
    EXPECT_EQ(rig.object(1).localToScreen().x, 20);
    EXPECT_EQ(rig.object(2).localToScreen({200, 0}).x, 1600);
    EXPECT_EQ(rig.object(3).localToScreen().x, 1580);
    rig.object(3).state("open");
    rig.step(100);
    EXPECT_EQ(rig.object(3).getParam("x"), "600");
    // The move from 780 to 600 is 180 in the layout and is scaled like the picture, so it covers
    // 360 pixels. The pin sets where the way begins, not how long it is.
    EXPECT_EQ(rig.object(3).localToScreen().x, 1580 - 2 * 180);

    rig.game().resize(800, 600);
    EXPECT_EQ(rig.object(1).localToScreen().x, 20);
    EXPECT_EQ(rig.object(2).localToScreen({200, 0}).x, 800);
    EXPECT_EQ(rig.object(3).localToScreen().x, 600) << "it stays open";
}

TEST(Placement, WhatIsPinnedInAPinnedPanelStaysInIt) {
    SceneRig rig(R"(<obj id="1" type="rectangle" x="600" w="200" h="100" alHor="3">
            <obj id="2" type="rectangle" x="150" w="50" alHor="3"/><obj id="3" type="rectangle" x="10" w="50"/></obj>
        <obj id="4" type="rectangle" x="600" w="100" sx="2" alHor="3"/>)");
    const auto profile = std::make_shared<GData>("dev");
    profile->setAttr("auto", "1");
    rig.game().player().settings.devices = {profile};
    rig.game().player().settings.pinsToLayout = false;
    rig.game().resize(1200, 600);
    const auto leftOf = [&](int id) { return rig.object(id).localToScreen().x; };
    // The 800 wide layout is centred in 1200, with 200 to spare on each side. The panel goes to
    // the right edge, from 1000 to 1200. Its children stay at 150 and 10 inside it; shifting the
    // pinned child once more would push it out.
    EXPECT_EQ(leftOf(1), 1000);
    EXPECT_EQ(leftOf(2), 1150);
    EXPECT_EQ(leftOf(3), 1010);
    EXPECT_EQ(leftOf(4), 1000);
    rig.game().resize(1600, 1200);
    // The scale is now 2 and the object has sx="2", so its width of 100 covers 400 pixels. To end
    // at 1600 it must begin at 1200, which needs both factors in the pin.
    EXPECT_EQ(leftOf(4), 1200) << "it ends at the edge";
}

TEST(Placement, APinnedObjectKeepsItsDistanceFromTheEdge) {
    SceneRig rig(R"(<obj id="1" type="image" x="780" y="10" alHor="3"/>)");
    rig.game().player().settings.pinsToLayout = false;
    for (const int width : {1000, 700}) {
        rig.game().resize(width, 600);
        EXPECT_EQ(rig.object(1).localToScreen().x, width - 20);
        // Going through "init" again must not add the pin's shift a second time; at width 1000 the
        // object has to stay at 980, and at 700 at 680.
        rig.object(1).state("init");
        EXPECT_EQ(rig.object(1).localToScreen().x, width - 20);
    }
}

} // namespace
} // namespace tessarine::viewer
