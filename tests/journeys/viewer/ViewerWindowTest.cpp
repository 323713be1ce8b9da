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

    void writeGame() {
        for (const auto& [name, bytes] : smallestGameFiles())
            game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
    }

    RunningProgram& start(const QStringList& arguments = {}, const QString& folder = {}) {
        // The pointer would be part of every picture.
        display.xdotool({"mousemove", "0", "0"});
        RunningProgram& viewer =
            installation.start(Program::Viewer, arguments, folder.isEmpty() ? game.path() : folder);
        window = display.awaitWindow("^Tessarine Game Viewer$");
        return viewer;
    }

    bool awaitPicture(const std::function<bool()>& isRight) {
        return waitUntil([&] { return !(picture = display.screenshot(window)).isNull() && isRight(); });
    }
    bool awaitBackground(QRgb color) {
        return awaitPicture([&] { return picture.pixel(30, 30) == color; });
    }
    bool awaitFirstScreen() {
        return awaitPicture([&] { return picture.pixel(30, 30) == kFirstScreenColor && !titleInk().isEmpty(); });
    }

    [[nodiscard]] QRect titleInk() const {
        QRect ink;
        for (int y = 90; y < 170; ++y) {
            for (int x = 200; x < 600; ++x)
                ink |= qRed(picture.pixel(x, y)) > 200 ? QRect(x, y, 1, 1) : QRect();
        }
        return ink;
    }

    static void close(RunningProgram& viewer) {
        viewer.process().terminate();
        EXPECT_EQ(viewer.awaitExit(), 0) << viewer.output();
    }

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
    const QImage loose = picture;
    EXPECT_EQ(loose.size(), QSize(800, 600));
    EXPECT_EQ(loose.pixel(100, 200), qRgb(255, 0, 0));
    EXPECT_EQ(loose.pixel(163, 263), qRgb(255, 0, 0));
    EXPECT_EQ(loose.pixel(164, 264), kFirstScreenColor);
    EXPECT_EQ(loose.pixel(310, 410), qRgb(255, 255, 250));
    EXPECT_LE((titleInk().center() - QPoint(400, 130)).manhattanLength(), 4);

    EXPECT_EQ(installation.start(Program::Viewer, {}, game.path()).awaitExit(), 0) << "a second copy gives way";
    display.click(window, {400, 430});
    EXPECT_TRUE(awaitBackground(kSecondScreenColor));
    close(viewer);
    EXPECT_THAT(game.read("viewer.log").toStdString(), HasSubstr("GViewer::changeScreen 2 start"));

    ResourcePackWriter pack(toPath(game / "imgs/res.dat"), 1);
    ASSERT_TRUE(pack.addFile(1, toPath(game / "imgs/pics/logo.png")) && pack.commit());
    ASSERT_TRUE(QFile::remove(game / "imgs/pics/logo.png"));
    start();
    EXPECT_TRUE(awaitPicture([&] { return picture == loose; }));
}

TEST_F(ViewerWindow, RunsAProjectInAnotherFolderAsTheEditorAsks) {
    const QtTemporaryFolder editor;
    editor.write("app.icf", game.read("app.icf"));
    start({"--dir", game.path(), "--scr", "1", "--lay", "0", "--width", "300", "--height", "500"}, editor.path());
    EXPECT_TRUE(awaitBackground(kSecondScreenColor));
    EXPECT_EQ(picture.size(), QSize(300, 500));
}

TEST_F(ViewerWindow, SpeaksThePlayersLanguageAndGoesFullscreenAndBack) {
    game.write("text_de.xml", R"(<p iid="1"><ts><t iid="0"><l n="de"><c v="Schönen guten Tag"/></l></t></ts></p>)");
    installation.environment().insert("LC_ALL", "de_DE.UTF-8");
    start();
    ASSERT_TRUE(awaitFirstScreen());
    EXPECT_GT(titleInk().width(), 250);

    display.press("alt+Return");
    EXPECT_TRUE(awaitPicture([&] { return picture.width() == 1280 && picture.pixel(1270, 790) == kFirstScreenColor; }));
    display.press("alt+Return");
    EXPECT_TRUE(awaitPicture([&] { return picture.width() == 800 && picture.pixel(130, 230) == qRgb(255, 0, 0); }));
}

TEST_F(ViewerWindow, NamesAFileThatIsCutOffAndStillCloses) {
    installation.environment().insert("SDL_VIDEODRIVER", "offscreen");
    for (const QString name : {"project.ridova", "layout.xml", "text.xml", "imgs/imgs.vova", "imgs/pics/logo.png"}) {
        writeGame();
        game.write(name, game.read(name).left(60));
        RunningProgram& viewer = installation.start(Program::Viewer, {}, game.path());
        EXPECT_TRUE(waitUntil([&] { return viewer.output().contains(name.section('/', -1)); })) << name;
        viewer.process().terminate();
        EXPECT_GE(viewer.awaitExit(), 0) << name << viewer.output();
    }
}

TEST_F(ViewerWindow, FailsWithoutAFontOrADisplay) {
    game.write("app.icf", "[Fonts]\nfont_0=absent");
    RunningProgram& fontless = installation.start(Program::Viewer, {}, game.path());
    EXPECT_EQ(fontless.awaitExit(), 1);
    EXPECT_THAT(fontless.output().toStdString(), HasSubstr("res/absent.ttf"));

    installation.environment().remove("DISPLAY");
    RunningProgram& blind = installation.start(Program::Viewer, {}, game.path());
    EXPECT_EQ(blind.awaitExit(), 1);
    EXPECT_THAT(blind.output().toStdString(), HasSubstr("Can't create window"));
}

} // namespace
} // namespace tessarine::test
