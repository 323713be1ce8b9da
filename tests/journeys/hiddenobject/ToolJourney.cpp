/*
 * Takes a key into the inventory, quits, and finds it there after a restart of the same build,
 * then uses it up on a door. Between the two, a drop on the wrong place and both kinds of hint are
 * tried. The steps build on each other through the game's saved state and through tallies that
 * count each result.
 */
#include "tests/journeys/hiddenobject/Attic.h"

namespace tessarine::test {
namespace {

using Inventory = Attic;

TEST_F(Inventory, KeepsTheKeyOverARestartUntilItOpensTheDoor) {
    project.addImage(14, GameProject::box({120, 200}, Qt::darkRed, "Locked"), QPoint());
    project.addImage(15, GameProject::box({120, 200}, Qt::white, "Open"), QPoint());
    project.addImage(16, GameProject::box({60, 40}, Qt::yellow, "Hint"));
    // Zone 23 has the same place and size as the door, and dropping tool 24 on it sets the door to
    // open, which counts in tally 1. The tool itself counts in tally 2 when it is taken and in
    // tally 3 when a drop fails.
    project.addScreen(QString(kRoom).arg(109) + R"(<obj id="20" type="machine" res="14" x="150" y="-100"><st id="shut"/>
            <st id="open"><init res="15"/><set obj="1" st="count"/></st></obj>
        <obj id="21" type="azmanager" hintobj="22"><obj id="23" type="activezone" x="150" y="-100" w="120" h="200" state="active" saveopt="1">
            <reaction drop="24" obj="20" st="open"/></obj></obj>
        <obj id="22" type="machine" res="12" vis="0" passClk="1"><st id="idle"/><st id="beg"/></obj>
        <obj id="24" type="tool" res="1" w="60" h="60" x="-200" y="-150" inv="30" del="1" flyer="31"><drag x1="-9999" x2="9999" y1="-9999" y2="9999"/>
            <add obj="2" st="count"/><fail obj="3" st="count"/></obj>)",
                      kScene);
    // Both buttons call the zone manager, one for a hint at the zone and one for a hint at the
    // tool.
    project.addOverlay(table(110) + R"(<obj id="30" type="inventory" table="110" vf="900"/>
        <obj id="31" type="flyer" state="end" res="12" num="1" tot="1" r="0" v2="0"/>
        <obj id="32" type="button" res="16" x="50" y="500"><nst obj="21" st="hint"/></obj>
        <obj id="33" type="button" res="16" x="50" y="560"><nst obj="21" st="hint_tool"/></obj>)" +
                       GameProject::tally(1, "opened") + GameProject::tally(2, "taken") +
                       GameProject::tally(3, "failed"));
    project.write();
    const QPoint inCell(200, 575);
    const QString build = game.exportBuild(project.projectFile());
    ASSERT_TRUE(game.start(build));
    ASSERT_TRUE(sees(0));
    game.click(on(0));
    ASSERT_TRUE(game.awaitColour(inCell, kColours[0]));
    ASSERT_TRUE(game.quit());

    // The same build again, so the key can only come from what the first run saved.
    ASSERT_TRUE(game.start(build));
    ASSERT_TRUE(game.awaitColour(inCell, kColours[0]));
    // The key must not lie in the room as well as in the inventory.
    EXPECT_TRUE(game.awaitColour(on(0), kWall));
    // Far from the door, so the drop fails and the key returns to its cell, where the next drag
    // picks it up.
    game.drag({inCell, {300, 300}});
    EXPECT_TRUE(game.awaitOption("failed", "1"));
    ASSERT_TRUE(game.awaitColour(inCell, kColours[0]));
    game.click({50, 500});
    EXPECT_TRUE(game.awaitColour({610, 300}, kMarker));
    game.click({50, 560});
    EXPECT_TRUE(seesSome(kMarker, {150, 510, 100, 85}));
    game.keepPicture("key-hinted");
    // Inside the door, which changes its picture from dark red to white.
    game.drag({inCell, {600, 350}});
    EXPECT_TRUE(game.awaitOption("opened", "1"));
    EXPECT_TRUE(game.awaitColour({600, 370}, Qt::white));
    game.keepPicture("door-open");
    ASSERT_TRUE(game.quit());
    // The key is deleted by its use, so no tool may be left in the saved inventory, and the zone
    // has to be saved as used.
    EXPECT_EQ(game.option("p0.inv30id"), "");
    EXPECT_EQ(game.option("p0.azones.z23.st"), "work");
}

} // namespace
} // namespace tessarine::test
