/*
 * Plays four hidden object games in a row, first only the word game from the editor, then all of
 * them in an exported build. The constructor writes the project anew for each test, and
 * winTheWords() plays the first screen for both and leaves the game on the second. Winning leads
 * on to the next screen, while tallies that live outside the screens count wins, losses and
 * blocks. The second test needs the games in their order, since it expects those tallies to grow
 * from one to the next.
 */
#include "tests/journeys/hiddenobject/Attic.h"

namespace tessarine::test {
namespace {

/// Four screens in a row: words, icons with an actor, differences, and a game that is too short to win.
struct Search : Attic {
    Search() {
        project.addImage(13, GameProject::box({300, 100}, Qt::darkGray, "Slow down"));
        // Global, because the count of wins has to outlive the change of screen: it is expected to
        // be 1, 2 and then 3.
        project.addGlobalObjects(GameProject::tally(1, "won") + GameProject::tally(2, "lost") +
                                 GameProject::tally(3, "blocked"));
        project.addScreen(QString(kRoom).arg(109) + things(100), kScene);
        // Two of the three things are in play at a time, and the third follows when one is found.
        // Three wrong clicks start the block, whose machine counts it in tally 3 as it appears, so
        // a test can read that from outside.
        project.addOverlay(table(110) + R"(<obj id="111" type="counter" x="760" y="30" fn="0" fs="24" max="9999"/>
            <obj id="112" type="machine" res="13" x="400" y="60" al="0" passClk="1"><st id="end"><init al="0"/></st>
                <st id="beg"><init al="1"/><set obj="3" st="count"/></st></obj>
            <obj id="100" type="hidlst" table="110" num="3" numact="2" actal="0" acttm="500" vf="700" scale_object="1" score="50"
                score_counter="111" wrngC="3" wrngT="60000" blockTime="1500" blockImg="112" game_id="attic" scrOk="9001">
                <nstOk obj="1" st="count"/></obj>)");
        project.addScreen(QString(kRoom).arg(209) + things(200, 2), kScene);
        // The actor's states lead from fly over aim and fly_final to done, which sets the end. A
        // broken link in this chain would leave the actor short of its end.
        project.addOverlay(table(210) + R"(<obj id="211" type="machine" passClk="1"><st id="idle"/>
                <st id="fly"><move sx="1.5" sy="1.5" tm="200" go="aim"/></st><st id="aim"><set st="fly_final" go="fly_final"/></st>
                <st id="fly_final"><spline key="0,0,50,-30,100,0" tm="600" go="done"/></st><st id="done"><set st="end"/></st></obj>
            <obj id="200" type="hidlst" table="210" kind="4" cross="1" actor="211" scrOk="9002"><nstOk obj="1" st="count"/></obj>)");
        project.addScreen(QString(kRoom).arg(309) + things(300, 1), kScene);
        project.addOverlay(R"(<obj id="300" type="hidlst" kind="5" scrOk="9003"><nstOk obj="1" st="count"/></obj>)");
        project.addScreen(QString(kRoom).arg(409) + things(400), kScene);
        // The list names no next screen and nothing to count for a win, so running out of time is
        // the one result that is recorded.
        project.addOverlay(table(410) +
                           R"(<obj id="411" type="timer" x="400" y="30" fn="0" fs="24" val="2000" reverse="1"/>
            <obj id="400" type="hidlst" table="410" tmGm="2000" tmInt="1" timer="411"><nstOv obj="2" st="count"/></obj>)");
        project.write();
    }

    // Expects a fresh game on the first screen. Its assertions leave only this method, so a caller
    // that goes on afterwards has to check for fatal failures.
    void winTheWords() {
        ASSERT_TRUE(sees(0));
        EXPECT_TRUE(game.awaitColour(on(2), kWall)) << "the hat waits in the queue";
        // Far enough apart to be no double clicks.
        int misses = 0;
        ASSERT_TRUE(waitUntil([&] {
            // The clicks move by 50, 100 and 0 pixels in turn, all on bare wall.
            game.click(kBareWall - QPoint(++misses % 3 * 50, 0));
            return game.option("blocked") == "1";
        }));
        game.keepPicture("words-blocked");
        // The hat has to come after another thing, for it enters the room only when a place is
        // free.
        for (const int thing : {0, 1, 2}) {
            ASSERT_TRUE(sees(thing));
            game.click(on(thing));
            ASSERT_TRUE(game.awaitColour(on(thing), kWall));
            game.keepPicture(QString("words-%1").arg(thing));
        }
        EXPECT_TRUE(game.awaitOption("won", "1"));
        // Three things at 50 points each.
        EXPECT_EQ(game.option("p0.attic.kind1.record_total_score"), "150");
    }
};

TEST_F(Search, IsWonByMouseFromTheEditor) {
    ASSERT_TRUE(game.startFromEditor(project.projectFile()));
    winTheWords();
}

TEST_F(Search, EachKindOfGameIsPlayedInTheBuildAndTheRecordStays) {
    const QString build = game.exportBuild(project.projectFile());
    ASSERT_TRUE(game.start(build));
    ASSERT_NO_FATAL_FAILURE(winTheWords());

    ASSERT_TRUE(game.awaitColour({400, 555}, kColours[1])) << "the icon of the cup";
    game.click(on(0));
    // The first icon has to become darker at this point once its thing is found.
    EXPECT_TRUE(game.awaitPicture([](const QImage& picture) { return picture.pixelColor(185, 540).red() < 200; }));
    game.keepPicture("icons");
    game.click(on(1));
    ASSERT_TRUE(game.awaitOption("won", "2"));

    // The same spot in both halves of the screen, 400 pixels apart.
    const QPoint left(100, 234), right(500, 234);
    // The bare wall at the top middle belongs to the earlier screens, so its absence tells that
    // this one has come. Then exactly one half may show the thing.
    ASSERT_TRUE(game.awaitPicture([&](const QImage& picture) {
        return !PlayedGame::isNear(picture.pixelColor(400, 50), kWall) &&
               PlayedGame::isNear(picture.pixelColor(left), kColours[0]) !=
                   PlayedGame::isNear(picture.pixelColor(right), kColours[0]);
    }));
    game.keepPicture("difference");
    // Which half has the thing is left open, so both are clicked.
    game.click(left);
    game.click(right);
    ASSERT_TRUE(game.awaitOption("won", "3"));

    // Nothing is clicked on the last screen, and its time runs out.
    ASSERT_TRUE(game.awaitOption("lost", "1"));
    game.keepPicture("time-is-up");
    ASSERT_TRUE(game.quit());
    // The second run plays nothing, so the record that is read afterwards must have outlived a
    // whole start and exit.
    ASSERT_TRUE(game.start(build));
    ASSERT_TRUE(game.awaitColour(kBareWall, kWall));
    ASSERT_TRUE(game.quit());
    EXPECT_EQ(game.option("p0.attic.kind1.record_total_score"), "150");
}

} // namespace
} // namespace tessarine::test
