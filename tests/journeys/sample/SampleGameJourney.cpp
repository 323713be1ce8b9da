#include "tests/journeys/sample/SampleCopy.h"

#include "common/formats/Scrambling.h"
#include "common/formats/xml/XmlText.h"
#include "tests/support/programs/Installation.h"
#include "tests/support/programs/ScriptedPeer.h"

#include <QDirIterator>

#include <csignal>

namespace tessarine::test {
namespace {

constexpr QPoint kPlayButton(420, 410);
constexpr QPoint kPlayAgainButton(250, 570);
/// One firefly hardly moves from here.
constexpr QPoint kSlowFirefly(512, 376);

// Places in the editors' windows as they first open.
constexpr QPoint kAssetBaseRow(64, 119);
constexpr QPoint kMedalRow(100, 252);
constexpr QPoint kAddImagesButton(209, 45);
constexpr QPoint kTextsRootRow(85, 100);
constexpr QPoint kPraiseRow(100, 366);
constexpr QPoint kAddRecordButton(467, 57);
constexpr QPoint kEnglishWord(416, 173);
/// From the first field of the export dialog to "Launch default build after export". Its place depends on the fonts.
constexpr int kTabsToDefaultBuild = 16;
constexpr QPoint kActualSizeButton(196, 45);
/// Where the screen's top left corner lies in LevelComposer's window.
constexpr QPoint kSceneViewOrigin(44, 113);

// What the journey adds to the result screen.
constexpr QPoint kMedalPlace(90, 90);
constexpr QRect kPraiseBox(30, 620, 200, 50);
constexpr QRgb kMedalColour = qRgb(200, 30, 120);
constexpr QRgb kNewTextColour = qRgb(85, 85, 255);

constexpr char kLevelComposer[] = "Fireflies Level Composer";

bool isNear(QRgb pixel, QRgb colour) {
    constexpr int kTolerance = 24;
    return std::max({std::abs(qRed(pixel) - qRed(colour)), std::abs(qGreen(pixel) - qGreen(colour)),
                     std::abs(qBlue(pixel) - qBlue(colour))}) < kTolerance;
}

int countNear(const QImage& picture, QRgb colour) {
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    return static_cast<int>(std::count_if(pixels, pixels + qsizetype{picture.width()} * picture.height(),
                                          [&](QRgb pixel) { return isNear(pixel, colour); }));
}

bool isGold(QRgb pixel) {
    return qRed(pixel) > 230 && qGreen(pixel) > 160 && qBlue(pixel) < 200;
}

/// A designer's way through all the programs, which find each other through the real hub.
struct SampleGameJourney : testing::Test, SampleCopy {
    SampleGameJourney() : SampleCopy("Fireflies") {}

    void openResultScreen() {
        installation.start(Program::LevelComposer, {project});
        // The editor starts the others through the hub, which reports it as missing until it has registered.
        ScriptedPeer watcher(peer::kAll);
        ASSERT_TRUE(watcher.connectTo(watcher.askPort(installation.hubPort(), copy)));
        ASSERT_TRUE(waitUntil([&] {
            watcher.send("LC", Command::UpdateTextResources, {}, true);
            return watcher.drain().empty();
        }));
        editor = display.awaitWindow(kLevelComposer);
        ASSERT_FALSE(editor.isEmpty());
        display.click(editor, kActualSizeButton);
        // The last screen but one, and its second scene.
        display.press("End Up Right Down Down");
    }

    void addMedal() {
        QImage medal(64, 64, QImage::Format_RGB32);
        medal.fill(kMedalColour);
        ASSERT_TRUE(medal.save(folder / "medal.png"));

        display.press("F6");
        const QString title = "^Asset Composer.*resproj";
        const QString window = display.awaitWindow(title);
        ASSERT_FALSE(window.isEmpty());
        display.click(window, kAssetBaseRow);
        display.click(window, kAddImagesButton);
        ASSERT_TRUE(answer("^Add image files", Wine::pathFor(folder / "medal.png")));
        ASSERT_TRUE(saveUntil(title, "art/art.vova", "medal.png"));
        ASSERT_TRUE(dragRow(title, kMedalRow, kMedalPlace));
    }

    void addPraise() {
        display.press("F7");
        const QString title = "^Text Composer.*text.xml";
        const QString window = display.awaitWindow(title);
        ASSERT_FALSE(window.isEmpty());
        display.click(window, kTextsRootRow);
        display.click(window, kAddRecordButton);
        // The tree is sorted, and this name comes last.
        ASSERT_TRUE(answer("Enter Name", "wow"));
        ASSERT_FALSE(display.awaitWindow(title).isEmpty());
        display.click(window, kEnglishWord);
        display.press("F2 ctrl+a");
        display.type("Well done");
        display.press("Return");
        ASSERT_TRUE(saveUntil(title, "text.xml", "Well done"));
        ASSERT_TRUE(dragRow(title, kPraiseRow, kPraiseBox.topLeft()));
    }

    void exportGame() {
        display.press("ctrl+e");
        const QString dialog = display.awaitWindow("^Project Export");
        ASSERT_FALSE(dialog.isEmpty());
        display.press(QString("Tab ").repeated(kTabsToDefaultBuild) + "space");
        display.press("Return");
        // The question about the default folder has no title to be found by.
        ASSERT_TRUE(waitUntil([&] {
            const QString active = display.xdotool({"getactivewindow"});
            return !active.isEmpty() && active != dialog && active != editor;
        }));
        display.press("Return");
        ASSERT_TRUE(waitUntil([&] { return !display.findWindow("^End of export").isEmpty(); }, 3 * kDeadlineMs));
        QDirIterator builds(installation.binFolder(), {"exportall"}, QDir::Dirs, QDirIterator::Subdirectories);
        ASSERT_TRUE(builds.hasNext());
        playable = builds.next();
        // The game starts by itself. It is played once its project is gone.
        ASSERT_FALSE(display.awaitWindow(kViewerWindow).isEmpty());
        for (const qint64 game : installation.processesOf(Program::Viewer))
            kill(static_cast<pid_t>(game), SIGTERM);
        ASSERT_TRUE(waitUntil([&] { return installation.processesOf(Program::Viewer).isEmpty(); }));
    }

    void playToTheResult() {
        RunningProgram& viewer = installation.start(Program::Viewer, {}, playable);
        const QString window = display.awaitWindow(kViewerWindow);
        ASSERT_EQ(display.titleOf(window), "Fireflies");
        const auto showsButtonAt = [&](QPoint point) { return isGold(display.screenshot(window).pixel(point)); };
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

        const auto showsMedal = [](const QImage& game) { return isNear(game.pixel(kMedalPlace), kMedalColour); };
        const auto showsPraise = [](const QImage& game) {
            return countNear(game.copy(kPraiseBox), kNewTextColour) > 50;
        };
        EXPECT_FALSE(display.awaitPicture(window, showsMedal).isNull());
        EXPECT_FALSE(display.awaitPicture(window, showsPraise).isNull());
        viewer.requestEnd();
        ASSERT_EQ(viewer.awaitExit(), 0);
    }

    const Display display{{1280, 900}};
    Installation installation{&display};
    QString editor;
    QString playable;

private:
    [[nodiscard]] bool answer(const QString& title, const QString& text) const {
        if (display.awaitWindow(title).isEmpty())
            return false;
        display.type(text);
        display.press("Return");
        return display.awaitClosed(title);
    }

    [[nodiscard]] bool saveUntil(const QString& title, const QString& file, const QByteArray& content) const {
        if (display.awaitWindow(title).isEmpty())
            return false;
        display.press("ctrl+s");
        return waitUntil([&] { return folder.read("Fireflies/" + file).contains(content); });
    }

    void pointAt(const QString& window, QPoint point) const {
        display.xdotool({"mousemove", "--window", window, QString::number(point.x()), QString::number(point.y())});
    }

    /// Drags a row of another editor's tree to a place of the screen, closes that editor and saves.
    [[nodiscard]] bool dragRow(const QString& title, QPoint row, QPoint place) const {
        const QString source = display.awaitWindow(title);
        // Uncovers the left of the scene view.
        display.xdotool({"windowmove", "--sync", source, "200", "40"});
        // Nothing shows that a drag has arrived, and one that is let go too early is void. So it is tried until the
        // project has changed, each time more slowly.
        const auto isChanged = [&] { return display.titleOf(editor).startsWith('*'); };
        const auto drag = [&, steps = 0]() mutable {
            constexpr int kPatienceMs = 3000;
            steps += 8;
            pointAt(source, row);
            display.xdotool({"mousedown", "1"});
            for (int step = 1; step <= 4; ++step)
                pointAt(source, row + QPoint(10 * step, 0));
            for (int step = steps; step >= 0; --step)
                pointAt(editor, kSceneViewOrigin + place + QPoint(step % 2, 0));
            display.xdotool({"mouseup", "1"});
            return waitUntil(isChanged, kPatienceMs);
        };
        if (!waitUntil(drag, 2 * kDeadlineMs) || display.awaitWindow(title).isEmpty())
            return false;
        display.press("alt+F4");
        if (!display.awaitClosed(title) || display.awaitWindow(kLevelComposer).isEmpty())
            return false;
        display.press("ctrl+s");
        return waitUntil([&] { return !isChanged(); });
    }
};

TEST_F(SampleGameJourney, ANewImageAndTextReachTheBuildWhichIsPlayedAndKeepsTheScore) {
    ASSERT_NO_FATAL_FAILURE(openResultScreen());
    ASSERT_NO_FATAL_FAILURE(addMedal());
    ASSERT_NO_FATAL_FAILURE(addPraise());
    ASSERT_NO_FATAL_FAILURE(exportGame());
    ASSERT_TRUE(removeFolder(copy));
    ASSERT_NO_FATAL_FAILURE(playToTheResult());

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
