/*
 * Runs the real Viewer program on a small game in a temporary folder and judges it by screenshots,
 * window titles, output and exit codes. The fixture writes the game before each test body, start()
 * launches the program and remembers its window, and the await helpers take screenshots into
 * picture until a condition holds. Because the pixel helpers read whatever picture holds last, a
 * test has to wait for a picture before it measures one. Changes to game files or to the
 * environment come before the launch that is meant to see them.
 */
#include "common/formats/ResourcePack.h"
#include "common/formats/icf/DebugAccess.h"
#include "tests/support/media/SmallestGame.h"
#include "tests/support/programs/Installation.h"

#include <QFile>

#include <gmock/gmock.h>

namespace tessarine::test {
namespace {

using testing::HasSubstr;

class ViewerWindow : public testing::Test {
protected:
    ViewerWindow() { writeGame(); }

    // Replaces files that already exist, so a test can damage one file, call this again and have a
    // whole game.
    void writeGame() {
        for (const auto& [name, bytes] : smallestGameFiles())
            game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
    }

    // An empty folder stands for the game's own folder. This waits for the Viewer's window, so
    // launches that are expected to fail before showing one call installation.start() directly.
    RunningProgram& start(const QStringList& arguments = {}, const QString& folder = {}) {
        // The pointer would be part of every picture.
        display.xdotool({"mousemove", "0", "0"});
        RunningProgram& viewer =
            installation.start(Program::Viewer, arguments, folder.isEmpty() ? game.path() : folder);
        window = display.awaitWindow(kViewerWindow);
        return viewer;
    }

    // The comma stores each screenshot in picture before isRight runs, which is why the conditions
    // take no argument. After a failure picture holds the last attempt, not a match.
    bool awaitPicture(const std::function<bool()>& isRight) {
        return !display.awaitPicture(window, [&](const QImage& seen) { return picture = seen, isRight(); }).isNull();
    }
    // The point (30, 30) lies above and to the left of both the logo and the title, so it shows
    // bare background.
    bool awaitBackground(QRgb color) {
        return awaitPicture([&] { return picture.pixel(30, 30) == color; });
    }
    // The colour alone would also accept a screen whose title is not drawn yet, so some ink is
    // required too.
    bool awaitFirstScreen() {
        return awaitPicture([&] { return picture.pixel(30, 30) == kFirstScreenColor && !titleInk().isEmpty(); });
    }

    // Unites one-pixel rectangles for all pixels with red above 200; uniting with a null QRect
    // changes nothing, so no title gives an empty result. The scanned area, x 200 to 599 and y 90
    // to 169, leaves out the logo, whose red would count as ink. The background's own red has to
    // stay at 200 or below.
    [[nodiscard]] QRect titleInk() const {
        QRect ink;
        for (int y = 90; y < 170; ++y) {
            for (int x = 200; x < 600; ++x)
                ink |= qRed(picture.pixel(x, y)) > 200 ? QRect(x, y, 1, 1) : QRect();
        }
        return ink;
    }

    // Waiting for the exit also lets a test read viewer.log afterwards without racing the program.
    static void close(RunningProgram& viewer) {
        viewer.requestEnd();
        EXPECT_EQ(viewer.awaitExit(), 0) << viewer.output();
    }

    // The display is declared before the installation that takes its address, so it is built first
    // and destroyed last.
    Display display;
    QtTemporaryFolder game;
    Installation installation{&display};
    QString window;
    QImage picture;
};

TEST_F(ViewerWindow, PlaysTheSmallestGameLooseAndPacked) {
    game.write("app.icf", game.read("app.icf") + "[Game]\ndebug=" + kDebugAccessCode);
    RunningProgram& viewer = start();
    ASSERT_TRUE(awaitFirstScreen()) << viewer.output();
    EXPECT_EQ(display.titleOf(window), "Tessarine Game Viewer");
    // The first copy is still running in the same folder; the second has to end by itself, as
    // nothing asks it to.
    EXPECT_EQ(installation.start(Program::Viewer, {}, game.path()).awaitExit(), 0) << "a second copy gives way";
    // The condition accepts any picture and only stores it. A settled picture is needed because
    // the packed game is compared with it pixel by pixel below.
    const QImage loose = display.awaitRest(window, [&](const QImage& seen) { return picture = seen, true; });
    EXPECT_EQ(loose.size(), QSize(800, 600));
    // The logo covers 64 by 64 pixels from (100, 200): 100 + 63 = 163 is its last column, and
    // (164, 264) is background again.
    EXPECT_EQ(loose.pixel(100, 200), qRgb(255, 0, 0));
    EXPECT_EQ(loose.pixel(163, 263), qRgb(255, 0, 0));
    EXPECT_EQ(loose.pixel(164, 264), kFirstScreenColor);
    EXPECT_EQ(loose.pixel(310, 410), qRgb(255, 255, 250));
    // Manhattan length adds both offsets, so a title 3 pixels off across and 1 down just passes.
    EXPECT_LE((titleInk().center() - QPoint(400, 130)).manhattanLength(), 4);

    display.click(window, {400, 430});
    EXPECT_TRUE(awaitBackground(kSecondScreenColor));
    close(viewer);
    EXPECT_THAT(game.read("viewer.log").toStdString(), HasSubstr("GViewer::changeScreen 2 start"));

    // Once the loose file is deleted, only the pack can supply the logo. The pack has to be
    // committed first, because it is made from that file.
    ResourcePackWriter pack(toPath(game / "imgs/res.dat"), 1);
    ASSERT_TRUE(pack.addFile(1, toPath(game / "imgs/pics/logo.png")) && pack.commit());
    ASSERT_TRUE(QFile::remove(game / "imgs/pics/logo.png"));
    start();
    EXPECT_TRUE(awaitPicture([&] { return picture == loose; }));
}

TEST_F(ViewerWindow, RunsAProjectInAnotherFolderAsTheEditorAsks) {
    const QtTemporaryFolder editor;
    editor.write("app.icf", game.read("app.icf"));
    // The working folder holds nothing but app.icf, so the game can come only through --dir, and
    // the 300 by 500 picture only from the arguments.
    start({"--dir", game.path(), "--scr", "1", "--lay", "0", "--width", "300", "--height", "500"}, editor.path());
    EXPECT_TRUE(awaitBackground(kSecondScreenColor));
    EXPECT_EQ(picture.size(), QSize(300, 500));
}

TEST_F(ViewerWindow, PlaysTheGameBesideItWhenItIsStartedInAFolderWithoutOne) {
    using std::filesystem::copy_options;
    // Without overwrite_existing the copy would throw at the first file that the program's folder
    // already has.
    std::filesystem::copy(toPath(game.path()), toPath(installation.binFolder()),
                          copy_options::recursive | copy_options::overwrite_existing);
    const QtTemporaryFolder elsewhere;
    start({}, elsewhere.path());
    EXPECT_TRUE(awaitFirstScreen());
}

TEST_F(ViewerWindow, TakesTheGamesOwnFontsWhenTheWorkingFolderNamesNone) {
    const QtTemporaryFolder elsewhere;
    // Unlike the editor's folder above, this one has no app.icf. Waiting for the first screen
    // includes waiting for title ink, which needs a font.
    start({"--dir", game.path()}, elsewhere.path());
    EXPECT_TRUE(awaitFirstScreen());
}

TEST_F(ViewerWindow, SpeaksThePlayersLanguageAndGoesFullscreenAndBack) {
    game.write("app.icf", game.read("app.icf") + "[Game]\nWinTitle=Küstenlicht – Тень");
    // The German greeting is recognised by its width alone: ink wider than 250 pixels is taken as
    // proof that it was drawn.
    game.write("text_de.xml", R"(<p iid="1"><ts><t iid="0"><l n="de"><c v="Schönen guten Tag"/></l></t></ts></p>)");
    // A program receives its environment at launch, so this has to precede start().
    installation.environment().insert("LC_ALL", "de_DE.UTF-8");
    start();
    EXPECT_EQ(display.titleOf(window), "Küstenlicht – Тень");
    ASSERT_TRUE(awaitFirstScreen());
    EXPECT_GT(titleInk().width(), 250);

    display.press("alt+Return");
    ASSERT_TRUE(waitUntil([&] { return display.geometryOf(window) == QRect(0, 0, 1280, 800); }));
    // Near the far corner of the 1280 by 800 display, well outside the 800 by 600 window, so the
    // background has to have grown with the window.
    EXPECT_TRUE(awaitPicture([&] { return picture.pixel(1270, 790) == kFirstScreenColor; }));
    display.press("alt+Return");
    // The window takes its size, its frame and its place one after the other.
    EXPECT_TRUE(waitUntil([&] {
        picture = display.screenshot(window);
        return picture.width() == 800 && picture.pixel(100, 200) == qRgb(255, 0, 0);
    }));
}

TEST_F(ViewerWindow, FitsOnAScreenThatHasNoRoomForItsTitleBar) {
    // The height equals the game's own 600 pixels, which leaves no room for a frame at full size.
    // The size is fixed when the display is built, hence a display and an installation apart from
    // the fixture's.
    const Display low({1000, 600});
    Installation laptop(&low);
    laptop.start(Program::Viewer, {}, game.path());
    window = low.awaitWindow(kViewerWindow);
    QRect place;
    // QRect::bottom() is top + height - 1, so a window at 30 with a height of 570 ends at 599 and
    // still fits.
    EXPECT_TRUE(waitUntil([&] { return place = low.geometryOf(window), place.top() > 0 && place.bottom() < 600; }))
        << place.top() << " to " << place.bottom();
    EXPECT_GT(place.height(), 500);
}

TEST_F(ViewerWindow, ShowsItsSplashWarnsOfNoSoundAndEndsWithTheSurvey) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << "Wine asks no program of this system's to open the survey.";
    // Spread over 800 by 600, each of the 5 by 4 pixels takes 160 by 150: (30, 30) falls in the
    // yellow corner and (30, 570) in the blue bottom row, so an upside-down splash would fail.
    // Five 24-bit pixels make 15 bytes, which a BMP row pads to 16.
    QImage splash(5, 4, QImage::Format_RGB888);
    splash.fill(Qt::blue);
    splash.setPixel(0, 0, qRgb(255, 255, 0));
    ASSERT_TRUE(splash.save(game / "default.dat", "BMP"));
    // The line end and the second line have to be dropped, while & and $HOME have to arrive as
    // written, not interpreted by a shell.
    game.write("survey.txt", "https://example.org/?a=1&b=$HOME\r\nnot this");
    // Records the number of arguments and the first one in the working folder. The shell has to
    // read the script as well as run it, hence both permissions; echo is built in, so the script
    // works although PATH holds nothing else.
    QFile(game.write("path/xdg-open", "#!/bin/sh\necho \"$#:$1\" > opened"))
        .setPermissions(QFile::ReadOwner | QFile::ExeOwner);
    installation.environment().insert("PATH", game / "path");
    installation.environment().insert("SDL_AUDIODRIVER", "absent");

    RunningProgram& viewer = installation.start(Program::Viewer, {}, game.path());
    ASSERT_TRUE(waitUntil([&] { return viewer.output().contains("No sound card was found."); }));
    // A search by title does not find SDL's boxes.
    const auto warns = [&] { return display.xdotool({"getactivewindow", "getwindowname"}) == "Warning"; };
    ASSERT_TRUE(waitUntil(warns));
    window = display.findWindow(kViewerWindow);
    EXPECT_TRUE(awaitBackground(qRgb(255, 255, 0)));
    EXPECT_EQ(picture.pixel(30, 570), qRgb(0, 0, 255));
    // The box is active a moment before it has the keyboard.
    EXPECT_TRUE(waitUntil([&] { return display.press("Return"), !warns(); }));
    EXPECT_TRUE(awaitFirstScreen());
    close(viewer);
    // The leading 1 shows that the address came as a single argument. The script is a process of
    // its own and may finish after the Viewer, hence the wait.
    EXPECT_TRUE(waitUntil([&] { return game.read("opened") == "1:https://example.org/?a=1&b=$HOME\n"; }));
}

TEST_F(ViewerWindow, TheWheelZoomsAStage) {
    // Moving the stage to (400, 300) puts the logo's corner at (500, 500), so (505, 505) is just
    // inside it. Zooming in around (400, 300) pushes that corner away, at double size to x = 600,
    // and leaves background there.
    game.write("layout.xml", game.read("layout.xml").replace(R"(x="0" y="0")", R"(x="400" y="300" max_scale="2")"));
    start();
    const auto awaitLogoCorner = [&](QRgb color) {
        return awaitPicture([&] { return picture.pixel(505, 505) == color; });
    };
    ASSERT_TRUE(awaitLogoCorner(qRgb(255, 0, 0)));
    // X11 reports wheel steps as presses of buttons 4 and 5, so a click with such a button turns
    // the wheel.
    constexpr int kWheelAway = 4;
    constexpr int kWheelToward = 5;
    display.click(window, {400, 300}, kWheelAway);
    EXPECT_TRUE(awaitLogoCorner(kFirstScreenColor));
    display.click(window, {400, 300}, kWheelToward);
    EXPECT_TRUE(awaitLogoCorner(qRgb(255, 0, 0)));
}

TEST_F(ViewerWindow, AQuickStrokeOutOfTheWindowDragsToTheLimit) {
    game.write("layout.xml", game.read("layout.xml")
                                 .replace(R"(type="image")", R"(type="machine")")
                                 .replace(R"(res="1"/>)", R"(res="1"><st id="a"><drag x1="0" x2="600"/></st></obj>)"));
    start();
    ASSERT_TRUE(awaitFirstScreen());
    // The pauses let the Viewer notice the pointer and the press one by one; the stroke itself has
    // none, so the pointer leaves the 800 pixel wide window and is released at once.
    display.xdotool({"mousemove", "--window", window, "130", "230", "sleep", "0.2", "mousedown", "1", "sleep", "0.2",
                     "mousemove", "--window", window, "900", "230", "mouseup", "1"});
    // The stroke covers 900 - 130 = 770 pixels and would carry the logo from 100 to 870. Stopped
    // at the limit of 600, it covers 600 to 663, which includes 610.
    EXPECT_TRUE(awaitPicture([&] { return picture.pixel(610, 250) == qRgb(255, 0, 0); }));
}

TEST_F(ViewerWindow, EachKeyAndEachClickCountsOnce) {
    game.write("project.ridova", game.read("project.ridova").replace(R"(uid="7")", R"(uid="9")"));
    // Each time the machine enters the state "go", its x grows by 100, so the logo's place tells
    // how often an input was counted. The edit, the key control and the button all lead to that
    // state.
    game.write("layout.xml", game.read("layout.xml")
                                 .replace(R"(type="image")", R"(type="machine")")
                                 .replace(R"(res="1"/>)", R"(res="1"><st id="a"/><st id="go">
            <set obj="-2" par="x" op="+" val="100"/></st></obj>
        <obj id="7" type="edit" y="500" w="100" h="40" txt="Ann"><enter_st obj="4" st="go"/></obj>
        <obj id="8" type="controls"><btnUp key="9" obj="4" st="go"/></obj>
        <obj id="9" type="button" w="25" h="25" tpR="1"><nst obj="4" st="go"/></obj>)"));
    start();
    ASSERT_TRUE(awaitFirstScreen());
    // Each deed invites a second count: Return held long enough to repeat, Alt pressed before Left
    // is released, and a click during which the pointer moves by one pixel.
    const QStringList deeds[] = {
        {"keydown", "Return", "sleep", "1", "keyup", "Return"},
        {"keydown", "Left", "keydown", "Alt_L", "keyup", "Left", "keyup", "Alt_L"},
        {"mousemove", "--window", window, "5", "10", "mousedown", "1", "mousemove", "--window", window, "6", "10",
         "mouseup", "1"},
    };
    // Ten pixels inside the logo, which starts at 100. After the first deed 210 is checked: one
    // count puts the logo at 200 to 263, none leaves it at 100 to 163, and two put it at 300 to
    // 363.
    int x = 110;
    for (const QStringList& deed : deeds) {
        display.xdotool(deed);
        x += 100;
        const auto isThere = [x](const QImage& seen) { return seen.pixel(x, 250) == qRgb(255, 0, 0); };
        // The picture has to come to rest, since a late second count would still move the logo on.
        EXPECT_FALSE(display.awaitRest(window, isThere).isNull()) << deed.join(' ').toStdString();
    }
}

TEST_F(ViewerWindow, NamesAFileThatIsCutOffAndStillCloses) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << "Windows shows no window without a screen, and the box would wait for its reader.";
    installation.environment().insert("SDL_VIDEODRIVER", "offscreen");
    for (const QString name : {"project.ridova", "layout.xml", "text.xml", "imgs/imgs.vova", "imgs/pics/logo.png"}) {
        // Restores the file cut in the previous round, so that one file at a time is damaged.
        writeGame();
        game.write(name, game.read(name).left(60));
        RunningProgram& viewer = installation.start(Program::Viewer, {}, game.path());
        EXPECT_TRUE(waitUntil([&] { return viewer.output().contains(name.section('/', -1)); })) << name;
        viewer.requestEnd();
        // Unlike close(), this accepts any exit code from 0 up.
        EXPECT_GE(viewer.awaitExit(), 0) << name << viewer.output();
    }
}

TEST_F(ViewerWindow, FailsWithoutAFontADisplayOrAGame) {
    // Replaces app.icf as a whole, so the missing font is the only one named.
    game.write("app.icf", "[Fonts]\nfont_0=absent");
    RunningProgram& fontless = installation.start(Program::Viewer, {}, game.path());
    // Whoever double-clicks the Viewer sees no output.
    EXPECT_TRUE(waitUntil([&] { return display.xdotool({"getactivewindow", "getwindowname"}) == "Error"; }));
    EXPECT_TRUE(waitUntil([&] { return display.press("Return"), !fontless.isRunning(); }));
    EXPECT_EQ(fontless.awaitExit(), 1);
    EXPECT_THAT(fontless.output().toStdString(), HasSubstr("res/absent.ttf"));

    // Stays removed for the rest of the test, so the part that needs a message box comes first.
    // app.icf still names the missing font, yet the missing display has to be what is reported.
    installation.environment().remove("DISPLAY");
    RunningProgram& blind = installation.start(Program::Viewer, {}, game.path());
    EXPECT_EQ(blind.awaitExit(), 1);
    EXPECT_THAT(blind.output().toStdString(), HasSubstr("Can't create window"));

    const QtTemporaryFolder leftover;
    // An app.icf by itself does not make a folder a game.
    leftover.write("app.icf", "[Game]\nWinTitle=Played with F5");
    RunningProgram& gameless = installation.start(Program::Viewer, {}, leftover.path());
    EXPECT_EQ(gameless.awaitExit(), 1);
    EXPECT_THAT(gameless.output().toStdString(), HasSubstr("There is no game in this folder"));

    // A game for one size of window, and one whose save was cut short.
    for (const char* name : {"viewer_640_480.xml", "project.ridova.replaced"}) {
        const QtTemporaryFolder sized;
        sized.write(name, "<viewer/>");
        RunningProgram& viewer = installation.start(Program::Viewer, {}, sized.path());
        EXPECT_EQ(viewer.awaitExit(), 1);
        // Failing at the window shows that the folder was accepted as a game, as the gameless one
        // above is turned away with another message.
        EXPECT_THAT(viewer.output().toStdString(), HasSubstr("Can't create window")) << name;
    }
}

} // namespace
} // namespace tessarine::test
