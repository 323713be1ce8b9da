/*
 * Plays a copy of the sample gallery in the real viewer, opens its screens by their tabs, and
 * tries out a table and a list of players. The tests load the layout that the viewer plays and
 * take the tabs' positions and the screens' colours from it. SetUp() waits for the first screen,
 * so a test can click at once. The waits keep the last picture they saw in a member that later
 * checks read. What was typed is read from the options after the viewer has ended.
 */
#include "common/files/Files.h"
#include "common/formats/Scrambling.h"
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/programs/Installation.h"
#include "viewer/base/GData.h"

#include <QDirIterator>
#include <QSet>

#include <gtest/gtest.h>

namespace tessarine::test {
namespace {

using viewer::GData;
using viewer::GDataPtr;

// Half of 1024 by 768. The positions of the tabs in the layout count from here.
constexpr QPoint kMiddle(512, 384);
// The background has to be uncovered at this point on each screen, as its colour is what tells
// awaitScreen() that the screen is open.
constexpr QPoint kFreeCorner(5, 760);
// Rows above this are left out when colours are counted, so the tabs cannot make an empty screen
// look filled.
constexpr int kTabsBottom = 80;

class Gallery : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(copyFolder(sourceFolder() / "samples/gallery", game / "gallery"));
        ASSERT_TRUE(layout.load(game / "gallery/Gallery_Tablet_Global_Free.xml"));
        viewer = &installation.start(Program::Viewer, {}, fromPath(game / "gallery"));
        window = display.awaitWindow(kViewerWindow);
        ASSERT_TRUE(awaitScreen(*find("screens.scr", "id", "1"))) << viewer->output();
    }

    // Returns an empty GData and not null when nothing matches, so callers can use the result
    // without a check.
    [[nodiscard]] GDataPtr find(const char* path, const char* key, const std::string& value) const {
        const viewer::GDataGroup all = layout.getGroupAt(path);
        const auto found = std::ranges::find(all, value, [&](const GDataPtr& each) { return each->getStr(key); });
        return found != all.end() ? *found : std::make_shared<GData>();
    }
    [[nodiscard]] viewer::GDataGroup tabs() const { return find("stages.stg", "nm", "tabs")->findGroup("obj"); }

    bool awaitPicture(const std::function<bool()>& isRight) {
        return !display.awaitPicture(window, [&](const QImage& seen) { return picture = seen, isRight(); }).isNull();
    }
    bool awaitColor(QPoint point, QRgb color) {
        // A picture may be null or smaller than expected, so valid() has to come before the pixel
        // is read.
        return awaitPicture([&] { return picture.valid(point) && picture.pixel(point) == color; });
    }
    bool awaitScreen(const GData& screen) { return awaitColor(kFreeCorner, screen.getHex("c")); }
    bool open(const GData& tab) {
        // A tab at (-400, -350), for example, would be clicked at (112, 34).
        display.click(window, kMiddle + QPoint(tab.getInt("x"), tab.getInt("y")));
        return awaitScreen(*find("screens.scr", "id", tab.getStr("scr")));
    }

    /// A video's first frame may come after the screen itself.
    bool awaitColorsBelowTheTabs(qsizetype more) {
        return awaitPicture([&] { return colorsBelowTheTabs() > more; });
    }
    [[nodiscard]] qsizetype colorsBelowTheTabs() const {
        QSet<QRgb> colors;
        for (int y = kTabsBottom; y < picture.height(); y += 2) {
            for (int x = 0; x < picture.width(); x += 2)
                colors.insert(picture.pixel(x, y));
        }
        return colors.size();
    }

    TemporaryFolder game;
    GData layout;
    Display display{{1280, 900}};
    // Declared after the display, whose address it takes, and therefore destroyed before it.
    Installation installation{&display};
    RunningProgram* viewer = nullptr;
    QString window;
    QImage picture;
};

TEST_F(Gallery, EveryScreenOpensFromItsTabAndShowsSomething) {
    // With as many tabs as screens, no screen is left without a tab to open it.
    ASSERT_EQ(tabs().size(), layout.getGroupAt("screens.scr").size());
    for (const GDataPtr& tab : tabs()) {
        ASSERT_TRUE(open(*tab)) << tab->getStr("nm") << viewer->output();
        // A bare background would give far fewer than 50 colours.
        EXPECT_TRUE(awaitColorsBelowTheTabs(50)) << tab->getStr("nm");
    }
    viewer->requestEnd();
    EXPECT_EQ(viewer->awaitExit(), 0);
    EXPECT_FALSE(viewer->output().contains("tvm_error")) << viewer->output();
}

TEST_F(Gallery, AnArrowTurnsTheTablesPageAndATypedNameBecomesAPlayer) {
    constexpr QRgb kFourthGem = 0xFF61B1FF;
    constexpr QRgb kSelectionDot = 0xFFF0A030;
    ASSERT_TRUE(open(*tabs().at(2)));
    display.click(window, {754, 205});
    EXPECT_TRUE(awaitColor({380, 205}, kFourthGem));

    ASSERT_TRUE(open(*tabs().at(3)));
    display.click(window, {200, 160});
    display.type("Annx");
    display.press("BackSpace Return");
    display.click(window, {200, 160});
    // BackSpace has turned "Annx" into "Ann", the first player. The field still holds that name
    // when it is clicked again, so "ie" makes the second one "Annie".
    display.type("ie");
    display.press("Return");
    EXPECT_TRUE(awaitColor({80, 341}, kSelectionDot)) << "the second player is listed and selected";

    viewer->requestEnd();
    ASSERT_EQ(viewer->awaitExit(), 0);
    // The folder of the options below the home folder is not known here, so the file is searched
    // for. This comes after the viewer's exit, when the options have been written.
    QDirIterator saved(installation.homeFolder(), {"options.xml"}, QDir::Files, QDirIterator::Subdirectories);
    ASSERT_TRUE(saved.hasNext());
    GData options;
    ASSERT_TRUE(options.loadFromString(unscrambled(*readFile(toPath(saved.next())))));
    EXPECT_EQ(options.getValue("p0.name"), "Ann");
    EXPECT_EQ(options.getValue("p1.name"), "Annie");
}

} // namespace
} // namespace tessarine::test
