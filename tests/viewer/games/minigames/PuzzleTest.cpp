/*
 * Plays the jigsaw as a player would and checks its states, counters, timer, saved boards and
 * stored results. The first two tests look at the board and its saved bytes alone; the others load
 * a scene with begin(), find a piece that is not at home, and move it with presses or drags until
 * the win fires machine 50. Leaving and coming back is played by revisit(), and ending the program
 * by kill() and restart(). Both must find what was saved, so the order of moves, steps and visits
 * matters in these tests.
 */
#include "common/formats/LittleEndian.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/minigames/MiniGameRig.h"
#include "viewer/games/jigsaw/GPuzzle.h"

namespace tessarine::viewer {
namespace {

using namespace jigsaw;
using namespace test;
using namespace testing;

// A copy, so that it can still be compared once the board has changed.
std::vector<Piece> piecesOf(const PuzzleBoard& board) {
    return {board.pieces.begin(), board.pieces.end()};
}

TEST(PuzzleBoard, AMixNeverLeavesNothingToDo) {
    Random random;
    for (int i = 0; i < 50; ++i) {
        // The smallest boards show a bad mix soonest: two pieces have just two orders, and one of
        // them is solved, so a plain shuffle would fail in about half of the 50 rounds.
        PuzzleBoard swapped(2, 1);
        swapped.shuffle(random);
        PuzzleBoard turned(1, 1, 2);
        turned.shuffleRotations(random);
        PuzzleBoard slid(1, 2, 0, true);
        slid.shuffle(random);
        EXPECT_FALSE(swapped.isSolved() || turned.isSolved() || slid.isSolved());
    }
}

TEST(PuzzleSave, IsAppliedOnlyWhenWholeAndConsistent) {
    PuzzleSave save{PuzzleBoard(4, 3, 4), 70'000, 5, 2, 1};
    save.board.swapCells({0, 0}, {3, 1});
    save.board.rotateStep({0, 0});
    const std::string bytes = save.encode();
    // A head of 21 bytes and 21 for each of the 12 pieces: 21 + 252 = 273.
    ASSERT_EQ(bytes.size(), 273);
    // 70'000 is 0x11170, which is stored lowest byte first as 70 11 01 00, right behind the five
    // bytes of the magic.
    EXPECT_EQ(bytes.substr(0, 13), std::string("puz02\x70\x11\1\0\5\0\0\0", 13));
    // The first piece came from (3, 1), so its home is stored as row 1, then column 3. Its step
    // follows at byte 16 of the record and a flag at byte 20.
    EXPECT_EQ(bytes.substr(21, 21), std::string("\1\0\0\0\3\0\0\0\0\0\0\0\0\0\0\0\1\0\0\0\1", 21));
    const PuzzleBoard shape(4, 3, 4);
    EXPECT_EQ(piecesOf(PuzzleSave::decode(bytes, shape)->board), piecesOf(save.board));

    // One byte less than the whole must be refused, not read in part.
    EXPECT_FALSE(PuzzleSave::decode(bytes.substr(0, 272), shape));
    // The magic, a home outside, a home twice, two steps out of range, and a hole.
    for (const auto& [offset, value] : {std::pair{0, 0}, {21, 3}, {25, 2}, {37, 4}, {37, -1}, {38, 0}}) {
        std::string damaged = bytes;
        // Four bytes are written each time. Those at 38 reach from the upper bytes of the first
        // piece's step, which are zero already, to its flag at 41, so that flag alone changes. At
        // 25, column 2 makes the home (2, 1), which another piece has.
        writeLittleEndian32(damaged, offset, value);
        EXPECT_FALSE(PuzzleSave::decode(damaged, shape)) << offset;
    }
}

/// A picture of 400 x 300 around (400, 300).
struct Puzzle : Test, MiniGameRig {
    // Loads the picture first, then the scene, and lets one step pass. The text of before stands
    // in front of the timer and counters, that of after behind the game, and groups inside it next
    // to the one that counts wins in 50. A name repeated in attributes takes the place of the
    // default, as count="70" does in a later test.
    void begin(const std::string& attributes, const std::string& groups = {}, const std::string& after = {},
               const std::string& before = {}) {
        media.addImage(20, 400, 300, {.px = 200, .py = 150});
        show(before +
             R"(<obj id="2" type="timer"/><obj id="3" type="counter" max="1"/><obj id="4" type="counter" max="1"/>
            <obj id="5" type="flyer" state="end"/>
            <obj id="1" type="puzzle" x="400" y="300" timer="2" count="60" cntShw="3" cntSwp="4" tmSwp="30" tmRot="30"
                 tmFin="-1" )" +
             attributes + R"(><nst obj="50" st="count"/>)" + groups + "</obj>" + after);
        step();
    }
    const PuzzleBoard& board() { return object<GPuzzle>(1).board(); }
    // The middle of a slot on the screen. With 4 x 3 slots of 100 x 100, the slot (0, 0) gives
    // (250, 200). It uses the present shape of the board, so it must be asked again after a mix
    // that changes the columns.
    GVec2f placeOf(GridPos slot) {
        return {200 + (static_cast<float>(slot.col) + 0.5F) * 400 / static_cast<float>(board().pieces.cols()),
                150 + (static_cast<float>(slot.row) + 0.5F) * 300 / static_cast<float>(board().pieces.rows())};
    }
    void tap(GridPos slot) {
        clickAt(placeOf(slot));
        // Longer than the 30 of tmSwp and tmRot, so that the movement is over before the next
        // press.
        step(50);
    }
    // There must be a piece away from home: on a board in order the search finds nothing, and its
    // result may not be read.
    GridPos misplaced() {
        const std::vector<GridPos> slots = board().pieces.positions();
        return *std::ranges::find_if(slots, [&](GridPos slot) { return !board().isHome(slot); });
    }
    // Exchanges a misplaced piece with the one that lies in its home. That one cannot be at home
    // itself, so no finished slot is lost, and 12 pieces need at most 11 such moves. The home is
    // read before the move, as the slot holds another piece afterwards.
    void bringOneHome(bool byDragging) {
        const GridPos from = misplaced();
        const GridPos home = board().pieces[from].home;
        if (byDragging) {
            dragBetween(placeOf(from), placeOf(home));
            step(50);
        } else {
            tap(from);
            tap(home);
        }
        ASSERT_TRUE(board().isHome(home));
    }
    // Four presses take a piece of four steps past upright from any of them. The win that the
    // callers expect can come only if a piece at home stays as it is once it is upright.
    void turnAllUpright() {
        for (const GridPos slot : board().pieces.positions()) {
            for (int turn = 0; turn < 4; ++turn)
                tap(slot);
        }
    }
    // Takes drags and pairs of presses in turn, so both ways are tried. The limit of 20 ends the
    // loop if moves have no effect; the result is the number of moves made.
    int solve() {
        int moves = 0;
        for (; moves < 20 && !board().isSolved(); ++moves)
            bringOneHome(moves % 2 == 0);
        return moves;
    }
    // Lets 5000 ms pass while the program is away and opens the project anew. The battle type and
    // the picture have to be given again before settle(), as the scene needs both.
    void restart() {
        clock.elapsedMs += 5000;
        openProject();
        engine().factory.Register<RecordingBattle>();
        media.addImage(20, 400, 300, {.px = 200, .py = 150});
        ASSERT_TRUE(settle());
        step(100);
    }
};

TEST_F(Puzzle, IsSolvedByDragsAndPressesAndKeepsItsBestResults) {
    begin(R"(res="20" cols="4" rows="3" game="cats" level="one" ctBest="20" scCnt="61" prof="1" fly="5" sOk="7"
             battle="40")");
    step(2000);
    const int moves = solve();
    EXPECT_EQ(stateOf(1) + stateOf(2), "finalstop");
    EXPECT_THAT((std::array{fired(50), counter(60), counter(61)}), ElementsAre(1, moves, 120));
    // Two messages for a move and one more for the game: 11 moves leave 23 digits.
    EXPECT_THAT(battle().heard, AllOf(EndsWith("123"), SizeIs(2 * moves + 1)));
    EXPECT_THAT(media.sounds.playedIds(), Contains(7));

    // No game can be won in 0 moves, so the second one earns the lower mark. The stored mark must
    // stay at 2 while that of the last game becomes 1.
    object(1).setParam("ctBest", "0");
    tell("mix");
    step(5000);
    solve();
    EXPECT_EQ(options().getPlayerStr("cats.one") + options().getPlayerStr("last_game.star0"), "21");
    // The exact 2000 holds because the moves take less than a second: 11 of them are six drags of
    // 50 ms and five pairs of presses of 100 ms, 800 ms together. The second game waits 5000 and
    // may not replace it.
    EXPECT_EQ(options().getPlayerInt("cats.onetm"), 2000);
    EXPECT_EQ(options().getPlayerInt("cats.onect"), std::min(moves, counter(60)));
}

TEST_F(Puzzle, TakesNoReleaseOfAPressThatWasMadeElsewhere) {
    begin(R"(res="20" cols="4" rows="3")");
    step(1000);
    const GVec2f place = placeOf(misplaced());
    // This point is outside the picture, which begins at (200, 150). The release over a piece must
    // not choose it, which would lead to wait2.
    press(5, 5);
    dragTo(place.x, place.y);
    release(place.x, place.y);
    EXPECT_EQ(stateOf(1), "wait1");
}

TEST_F(Puzzle, GivesNoTimeBackForAVisitElsewhereNorForARestart) {
    begin(R"(res="20" cols="4" rows="3")");
    step(1000);
    bringOneHome(true);
    step(5000);
    const std::int64_t time = object<GTimer>(2).value();
    const std::vector<Piece> pieces = piecesOf(board());
    ASSERT_TRUE(revisit(*this));
    // The timer may have gone on during the visit, but it may not show less than before.
    EXPECT_GE(object<GTimer>(2).value(), time);
    step(5000);
    restart();
    EXPECT_GE(object<GTimer>(2).value(), time + 5000);
    EXPECT_EQ(piecesOf(board()), pieces);
}

TEST_F(Puzzle, MoreMovesAndHelpAreAddedToWhatIsLeftAndStayBought) {
    project.write("p.xml", R"(<a><level id="0" res="20" cols="4" rows="3" turns="30"/></a>)");
    begin(R"(lvlfile="p.xml")");
    // Adds 5 to what a counter holds at this moment, as a shop would do from outside the game.
    const auto buy = [this](int id) {
        object(id).setParam("val", std::to_string(toInt(object(id).getParam("val")) + 5));
    };
    const auto left = [this] { return std::array{counter(60), counter(3), counter(4)}; };
    for (const int id : {60, 3, 4})
        buy(id);
    step();
    // The level allows 30 moves and the counters for help begin at 1, so 5 more make 35, 6 and 6.
    EXPECT_THAT(left(), ElementsAre(35, 6, 6));
    bringOneHome(true);
    for (const int id : {60, 3, 4})
        buy(id);
    ASSERT_TRUE(revisit(*this));
    step();
    // One move has gone from the 35, and 5 were added after it: 34 + 5 = 39. The purchase was made
    // after the board had been saved by that move, and must come through the visit all the same.
    EXPECT_THAT(left(), ElementsAre(39, 11, 11));
    buy(60);
    (void)options().save(nullptr, CloudSave::No, "with what it has cost");
    kill();
    restart();
    // 39 and the last 5. The options were saved with the purchase before the program was killed,
    // so it must not be lost.
    EXPECT_EQ(counter(60), 44);
}

TEST_F(Puzzle, WhatAShopHasAddedToItsStoredHelpStays) {
    begin(R"(res="20" cols="4" rows="3")");
    // From here the counter keeps its value in the options under "help".
    object(4).giveParam("level", "help");
    bringOneHome(true);
    ASSERT_TRUE(visit(*this, kOtherScreenId));
    // Changed while the puzzle is not on the screen. The board saved before holds an older number,
    // which must not replace the 7 on return, nor may the mix below.
    options().setInt("help", 7);
    ASSERT_TRUE(visit(*this, kScreenId));
    step();
    EXPECT_EQ(counter(4), 7);
    object(1).state("mix");
    step(3000);
    EXPECT_EQ(counter(4), 7);
}

TEST_F(Puzzle, TheTimeOfOnePlayerIsNotThatOfTheNext) {
    begin(R"(res="20" cols="4" rows="3")");
    for (const char* player : {"Ann", "Bob"}) {
        options().addPlayer(player);
        ASSERT_TRUE(revisit(*this));
        step(1000);
        bringOneHome(true);
    }
    // This time belongs to Bob, who was added last. Ann, at place 0, has played for about one
    // second, so more than 2000 on the timer would mean that she was given his.
    step(50'000);
    options().selectPlayer(0);
    // In the same step, as a button does that changes the player and leaves the screen.
    object(1).sayToAll(Broadcast::Leave);
    ASSERT_TRUE(revisit(*this));
    EXPECT_LT(object<GTimer>(2).value(), 2000);
}

TEST_F(Puzzle, GoesOnWhereItWasLeftAlsoAfterAFullDisk) {
    begin(R"(res="20" cols="4" rows="3" scCnt="61")");
    step(3000);
    bringOneHome(true);
    const int score = counter(61);
    const std::vector<Piece> saved = piecesOf(board());
    {
        // While the disk is full the second move cannot be saved, so the file must still hold the
        // board after the first.
        const FullDisk full(100);
        bringOneHome(true);
    }
    EXPECT_TRUE(logged("GPuzzle::save()> can't open file"));
    // Timer, counter and game are set back, and the score too, so that what is found after the
    // start can have come only from the save.
    for (const int id : {2, 60, 1})
        object(id).init();
    object<GCounter>(61).value = 0;
    object(1).parent()->start();
    EXPECT_EQ(piecesOf(board()), saved);
    EXPECT_EQ(counter(61), score);
    EXPECT_EQ(std::pair(object<GTimer>(2).value(), counter(60)), std::pair(std::int64_t{3000}, 1));
    EXPECT_EQ(stateOf(1) + stateOf(2), "wait1run");

    // The magic without the rest: such a file is refused, and a new mix begins.
    host.folder.write("p20_3_4_0_0.puz", "puz02");
    object(1).parent()->start();
    EXPECT_EQ(stateOf(1), "mix");
}

TEST_F(Puzzle, ASolvedBoardStaysWholeForItsPlayerUntilTheGameIsStartedAgain) {
    begin(
        R"(res="20" cols="4" rows="3")", R"(<nst obj="70" st="open"/>)",
        R"(<obj id="70" type="machine"><st id="shut"/><st id="open"><set obj="39" par="p.door" val="1"/></st></obj>)");
    options().addPlayer("Ann");
    step();
    solve();
    // No orderly end follows the win, so the door and the finished board must have been saved by
    // the win itself.
    kill();
    restart();
    EXPECT_EQ(options().getPlayerInt("door"), 1) << "the win was saved with what it has set off";
    EXPECT_FALSE(board().isSolved()) << "a whole picture would leave nothing to do";

    solve();
    EXPECT_EQ(fired(50), 1);
    // Changes to the named player, comes back to the screen and tells whether a solved picture
    // without a grid is shown. A name that is already there finds its own board again.
    const auto isWhole = [&](const char* player) {
        options().addPlayer(player);
        EXPECT_TRUE(revisit(*this));
        step(100);
        // Its grid would be lines.
        return board().isSolved() && media.device.primitives.empty();
    };
    EXPECT_TRUE(isWhole("Ann"));
    EXPECT_FALSE(isWhole("Bob"));
    bringOneHome(true);
    const std::vector<Piece> bobs = piecesOf(board());
    EXPECT_TRUE(isWhole("Ann"));
    // Ann is at place 0. Her name is then added as a new player, who must not get the finished
    // picture, while Bob keeps his board as he left it.
    options().deletePlayer(0, true);
    EXPECT_FALSE(isWhole("Ann")) << "he has begun a new game";
    EXPECT_FALSE(isWhole("Bob"));
    EXPECT_EQ(piecesOf(board()), bobs);
}

TEST_F(Puzzle, ThePlayerWhomAWinHasChosenFindsItUnsolved) {
    begin(
        R"(res="20" cols="2" rows="1")", R"(<nst obj="70" st="won"/>)",
        R"(<obj id="70" type="machine"><st id="idle"/><st id="won"><set obj="39" par="cur_player" val="Bob"/></st></obj>)");
    // Bob is added first, so that Ann is the one who plays when the win hands over to Bob.
    options().addPlayer("Bob");
    options().addPlayer("Ann");
    step(100);
    // On a board of two pieces, one placement brings both home and wins.
    tell("swap");
    step(200);
    ASSERT_EQ(fired(50), 1);
    EXPECT_EQ(options().getParam("cur_player"), "Bob");
    ASSERT_TRUE(revisit(*this));
    step(100);
    EXPECT_FALSE(board().isSolved());
}

TEST_F(Puzzle, ASolvedLevelLeavesTheOthersToDo) {
    // The first two share their file.
    project.write("p.xml", R"(<a><level id="0" res="20" cols="4" rows="3"/><level id="1" res="20" cols="4" rows="3"/>
                                 <level id="2" res="20" cols="2" rows="2"/></a>)");
    begin(R"(lvlfile="p.xml")", R"(<chg obj="1" par="lvlnum" val="1"/>)");
    for (const int level : {0, 1, 2}) {
        // Each win has set the level to 1, so the wanted one is set again before the visit.
        object(1).setParamInt("lvlnum", level);
        ASSERT_TRUE(revisit(*this));
        step(100);
        ASSERT_FALSE(board().isSolved()) << level;
        solve();
        // The count goes on over the visits: 1, 2 and 3 for the levels 0, 1 and 2.
        EXPECT_EQ(fired(50), level + 1);
    }
    for (const int level : {0, 2}) {
        object(1).setParamInt("lvlnum", level);
        ASSERT_TRUE(revisit(*this));
        step(100);
        EXPECT_TRUE(board().isSolved()) << level;
    }
}

TEST_F(Puzzle, TheNextPictureThatAWinHasSetIsLeftToDo) {
    media.addImage(21, 400, 300, {.px = 200, .py = 150});
    begin(R"(res="20" cols="4" rows="3")", R"(<chg obj="1" par="res" val="21"/>)");
    solve();
    step();
    EXPECT_THAT(quadsOf(20), Not(IsEmpty())) << "the solved one is still to be seen";
    ASSERT_TRUE(revisit(*this));
    step(100);
    EXPECT_FALSE(board().isSolved());
    EXPECT_THAT(quadsOf(21), Not(IsEmpty()));
    solve();
    EXPECT_EQ(fired(50), 2);
}

TEST_F(Puzzle, LoadsThePictureThatAScriptOfItsScreenChooses) {
    media.addImage(21, 400, 300);
    begin(R"(res="20" cols="4" rows="3")", {}, {},
          R"(<obj id="70" type="machine"><st id="choose"><set obj="1" par="res" val="21" st="init"/></st></obj>)");
    // The picture was changed while the screen was being loaded. Exactly one use is left, so it is
    // neither missing nor held twice.
    EXPECT_EQ(media.images.findImage(21, 0)->vramUses, 1);
}

TEST_F(Puzzle, WhoeverStartsAfreshFindsNoBoardOfAFormerPlayer) {
    begin(R"(res="20" cols="4" rows="3")");
    const auto movesOf = [&](const char* player) {
        options().addPlayer(player);
        EXPECT_TRUE(revisit(*this));
        step(300);
        return counter(60);
    };
    const auto leaveBoards = [&] {
        for (const char* player : {"Ann", "Bob", "Tom"}) {
            EXPECT_EQ(movesOf(player), 0) << player;
            bringOneHome(true);
        }
    };
    leaveBoards();
    options().deletePlayer(0, true);
    // Tom is still at place 2 after place 0 has been cleared. Bob's board with its one move must
    // remain, while the other two begin at 0.
    options().deletePlayer(2, true);
    EXPECT_THAT((std::array{movesOf("Ann"), movesOf("Bob"), movesOf("Tom")}), ElementsAre(0, 1, 0));
    options().state("reset");
    leaveBoards();
}

TEST_F(Puzzle, ABoardThatWasLostIsMixedAnew) {
    project.write("p.xml", R"(<a><level id="0" res="20" cols="4" rows="3" time="5000"/>
                                 <level id="1" res="20" cols="4" rows="3" turns="2"/></a>)");
    begin(R"(lvlfile="p.xml")");
    bringOneHome(true);
    // Longer than the 5000 of the level, so the game is lost. The timer then shows 4000 of a fresh
    // limit, not what was left of the old one.
    step(7000);
    ASSERT_TRUE(revisit(*this));
    step(2000);
    EXPECT_EQ(object<GTimer>(2).value(), 4000);

    object(1).setParam("lvlnum", "1");
    tell("mix");
    ASSERT_TRUE(revisit(*this));
    step();
    // One move more than the 2 that the level allows.
    for (int move = 0; move < 3; ++move)
        bringOneHome(true);
    ASSERT_TRUE(revisit(*this));
    step();
    EXPECT_EQ(counter(60), 2);
}

TEST_F(Puzzle, ABoardIsLostAtTheMaximumOfItsMovesOnlyIfItCannotGoOn) {
    begin(R"(res="20" cols="4" rows="3" count="70")", {},
          R"(<obj id="70" type="counter" max="1"><maxChg obj="1" st="pause"/></obj>)");
    bringOneHome(true);
    for (const bool goesOn : {true, false}) {
        const GridPos from = misplaced();
        dragBetween(placeOf(from), placeOf(board().pieces[from].home));
        step(50);
        // The move that meets the full counter brings a pause. If the game is resumed before the
        // visit, its board is kept with the count of 1; if it is not, the board counts as lost and
        // a new one begins at 0.
        if (goesOn)
            tell("resume");
        step(50);
        ASSERT_TRUE(revisit(*this));
        step(500);
        EXPECT_EQ(counter(70), goesOn ? 1 : 0);
    }
}

TEST_F(Puzzle, AMixTakesThePlaceOfTheSavedBoardBeforeItsFirstMove) {
    begin(R"(res="20" cols="4" rows="3")", R"(<chg obj="1" par="cols" val="3"/><nst obj="1" st="mix"/>)");
    bringOneHome(true);
    tell("mix");
    step();
    object(1).parent()->start();
    EXPECT_EQ(stateOf(1), "mix");
    step();
    // With 10 of 12 placed, one exchange is left, and the placement makes it. bringOneHome() could
    // not check that move, because the win puts a newly mixed board of 3 columns in its place.
    while (board().placedCount() < 10)
        bringOneHome(true);
    tell("swap");
    step(50);
    EXPECT_EQ(std::pair(fired(50), board().pieces.cols()), std::pair(1, 3));
    object(1).setParam("cols", "4");
    object(1).parent()->start();
    EXPECT_EQ(stateOf(1), "mix") << "it was won, and has led on to another";
}

TEST_F(Puzzle, TakesWhatAScriptHasSetForItsLevelWithTheNextGame) {
    begin(R"(res="20" cols="2" rows="2" rot="4")");
    // Gives the columns after init and after the state that follows. The first must still be the
    // old number, since a change waits for the next game: 2 and then 4 for the first call.
    const auto colsAfter = [&](const char* key, const char* value, const char* state) {
        object(1).giveParam(key, value);
        object(1).init();
        const int before = board().pieces.cols();
        tell(state);
        return std::pair(before, board().pieces.cols());
    };
    EXPECT_EQ(colsAfter("cols", "4", "mix"), std::pair(2, 4));
    EXPECT_EQ(colsAfter("cols", "3", "beg"), std::pair(4, 3));
    // Nothing turns a piece back there.
    (void)colsAfter("nei", "1", "mix");
    EXPECT_TRUE(std::ranges::all_of(board().pieces, [](const Piece& piece) { return piece.step == 0; }));

    for (const int picture : {21, 22})
        media.addImage(picture, 400, 300);
    (void)colsAfter("res", "22", "mix");
    // One use, though the picture was changed in the middle of a visit; the same is asked of the
    // one that comes from the level file.
    EXPECT_EQ(media.images.findImage(22, 0)->vramUses, 1);

    project.write("p.xml", R"(<a><level id="0" res="21" cols="5"/></a>)");
    EXPECT_EQ(colsAfter("lvlfile", "p.xml", "mix"), std::pair(3, 5));
    EXPECT_EQ(media.images.findImage(21, 0)->vramUses, 1) << "it is loaded at once";
}

TEST_F(Puzzle, TakesShapeLimitsAndPictureFromItsLevel) {
    project.write("p.xml", R"(<a><level id="2" res="20" time="90000" turns="9"><user_data prize="cup"/>
        <rules><rule id="1" turns="6"/></rules></level></a>)");
    // The game names picture 1, but the level with the id 2 brings picture 20. Of its 9 turns the
    // rule leaves 6, so one placement makes the counter 5, while the time of the level stays.
    begin(R"(res="1" lvlfile="p.xml" lvlnum="2" rules_preset="1" vW="202")");
    object(1).init();
    step();
    EXPECT_THAT(quadsOf(20), AllOf(SizeIs(2 + 12), Contains(Field(&DrawnQuad::bounds, GRectf{300, 150, 50, 100}))));
    EXPECT_EQ(object(1).getParam("user_data.prize"), "cup");
    EXPECT_EQ(object<GTimer>(2).value(), 90'000);
    tell("swap");
    EXPECT_EQ(counter(60), 5);
    ResourceLists lists;
    object(1).getResources(lists);
    EXPECT_THAT(lists.video, Contains(20));
}

TEST_F(Puzzle, ALimitRunsDownWhileThePlayerPlaysAndTheResultsAreWhatWasUsedOfIt) {
    project.write("p.xml", R"(<a><level id="0" res="20" cols="4" rows="3" time="90000" turns="30"/></a>)");
    begin(R"(lvlfile="p.xml" game="cats" level="one" tmBest="9000" prof="1")");
    step(2000);
    tell("pause");
    step(5000);
    // 90'000 less the 2000 played; the 5000 of the pause do not count.
    EXPECT_EQ(object<GTimer>(2).value(), 88'000);
    tell("resume");
    step(3000);
    const int moves = solve();
    EXPECT_LE(object<GTimer>(2).value(), 85'000);
    // The timer shows what is left, so the stored time is the limit less that. About 5 seconds
    // were used, within the 9000 of tmBest, hence the mark 2.
    EXPECT_EQ(options().getPlayerInt("cats.onetm"), 90'000 - object<GTimer>(2).value());
    EXPECT_EQ(options().getPlayerInt("cats.onect"), moves);
    EXPECT_EQ(options().getPlayerStr("cats.one"), "2");
}

TEST_F(Puzzle, ItsClockRestsInAPauseAndAfterTheEndWhateverIsAskedFor) {
    begin(R"(res="20" cols="2" rows="1")");
    // Every row ends in a rest: neither help asked for in a pause nor a resume after the end may
    // set the clock going. The mix before each row begins a fresh game.
    for (const std::vector<const char*>& asked :
         {std::vector{"pause", "hint"}, {"pause", "swap"}, {"close"}, {"end", "pause", "resume"}}) {
        tell("mix");
        step(2000);
        for (const char* state : asked)
            tell(state);
        const std::int64_t shown = object<GTimer>(2).value();
        step(5000);
        EXPECT_EQ(object<GTimer>(2).value(), shown) << asked.back();
    }
}

TEST_F(Puzzle, HelpOfThePauseMenuComesAlsoWhenThePlayerLeavesByIt) {
    begin(R"(res="20" cols="4" rows="3")");
    bringOneHome(false);
    const int placed = board().placedCount();
    tell("pause");
    tell("swap");
    ASSERT_TRUE(revisit(*this));
    // The help waits while the game is paused and outlasts the visit: nothing has moved on return,
    // and the piece goes home once time passes.
    EXPECT_EQ(board().placedCount(), placed);
    step(2000);
    EXPECT_GT(board().placedCount(), placed);
}

TEST_F(Puzzle, HelpThatAnEarlierScriptBeginsAVisitWithActsOnTheSavedBoard) {
    // The machine stands in front of the game, so its request arrives before the game has taken up
    // its saved board. It must then act on that board and not on a new one.
    begin(R"(res="20" cols="4" rows="3")", {}, {},
          R"(<obj id="70" type="machine"><st><set obj="1" st="swap"/></st></obj>)");
    bringOneHome(false);
    const int placed = board().placedCount();
    ASSERT_TRUE(revisit(*this));
    step(2000);
    EXPECT_GT(board().placedCount(), placed);
}

TEST_F(Puzzle, TheBestMarkIsForTheTimeUsedAlsoWhenTheClockCountsDown) {
    begin(R"(res="20" cols="2" rows="1" game="cats" level="one" tmBest="20000")");
    object(2).giveParam("reverse", "1");
    object(2).giveParam("val", "60000");
    object(2).init();
    // After 50 seconds the clock shows 10 and after 5 it shows 55. Against a best time of 20
    // seconds the shown values would give the marks the wrong way round; the time used gives 1 and
    // then 2.
    for (const auto& [seconds, mark] : {std::pair{50, "1"}, {5, "2"}}) {
        tell("mix");
        step(seconds * 1000 + 100);
        tell("swap");
        step(100);
        EXPECT_EQ(options().getStr("cats.one"), mark);
        EXPECT_EQ(options().getInt("cats.onetm"), seconds * 1000);
    }
}

TEST_F(Puzzle, HintsAndPlacementsLastAsLongAsTheirCounters) {
    begin(R"(res="20" cols="4" rows="3" rot="4" tmHnt2="100")");
    tell("hint");
    step(50);
    EXPECT_EQ(stateOf(1) + stateOf(2), "hintPfast");
    // The quad drawn last is as wide as the whole picture, so the hint lies over the pieces.
    EXPECT_EQ(quadsOf(20).back().bounds.w, 400);
    step(100);
    // The one hint is spent, so the second request changes neither the state nor the timer. The
    // same goes for the five further placements below.
    tell("hint");
    EXPECT_EQ(stateOf(1) + stateOf(2), "wait1run");

    tell("swap");
    step(50);
    EXPECT_GE(board().placedCount(), 1);
    const std::vector<Piece> before = piecesOf(board());
    for (int i = 0; i < 5; ++i, step(50))
        tell("swap");
    EXPECT_EQ(piecesOf(board()), before);
}

TEST_F(Puzzle, AZoomEndsAHintAndItsFastTime) {
    begin(R"(res="20" tmHnt2="100")");
    tell("hint");
    step(50);
    tell("scale");
    EXPECT_EQ(stateOf(1) + stateOf(2), "wait1run");
}

TEST_F(Puzzle, AZoomHoldsUpNeitherTheIntroNorTheMixing) {
    project.write("levels.xml", R"(<a><level id="0" cols="2" rows="1" turns="9"/></a>)");
    begin(R"(res="20" lvlfile="levels.xml" tmOpn="200" tmMix="200")");
    tell("pause");
    tell("beg");
    // Half of the intro's 200. The zoom falls into it, and the next 200 must still end it and
    // begin the mix.
    step(100);
    tell("scale");
    step(200);
    EXPECT_EQ(stateOf(1), "mix") << "a new game is not paused";
    EXPECT_EQ(object(1).alpha(), 1);
    tell("scale");
    step(200);
    EXPECT_EQ(stateOf(1), "wait1");
    EXPECT_EQ(counter(60), 9);
}

TEST_F(Puzzle, AZoomedPictureIsPannedWithinItsPlace) {
    begin(R"(res="20")");
    object(1).setPinOffset({20, 0});
    tell("scale");
    dragBetween({400, 300}, {700, 289});
    // The drag asks for 300 to the right and is stopped after 220, of which 20 are the pin offset.
    // The 11 upwards are within the limit and are kept.
    EXPECT_EQ(object(1).position(), (GVec2f{620, 289}));
    EXPECT_EQ(stateOf(1), "wait1");
    dragBetween({10, 10}, {100, 10});
    EXPECT_EQ(object(1).x, 620) << "that was meant for what lies beside it";
    object(1).setPinOffset({30, 0});
    tell("scale");
    // Zooming out puts it back to 400 plus the new offset of 30, not to where it was panned.
    EXPECT_EQ((GVec2f{object(1).x, object(1).sx()}), (GVec2f{430, 1}));
}

TEST_F(Puzzle, AKeptOneThatBeginsAnewIsNoLongerZoomed) {
    begin(R"(res="20" memo="1")");
    tell("scale");
    tell("init");
    EXPECT_EQ(object(1).sx(), 1);
}

TEST_F(Puzzle, AShortDragIsAPressAndAPieceDroppedOutsideGoesBack) {
    begin(R"(res="20" cols="2" rows="1")");
    dragBetween(placeOf({0, 0}), {10, 10});
    step(50);
    EXPECT_EQ(stateOf(1), "wait1");
    // A way of 5 and 4 is too short for a drag. The piece is chosen, as by a press, and no move is
    // counted.
    dragBetween(placeOf({0, 0}), placeOf({0, 0}) + GVec2f{5, 4});
    EXPECT_EQ(stateOf(1), "wait2");
    EXPECT_EQ(counter(60), 0);
}

TEST_F(Puzzle, NoPieceIsLeftInTheAirWhereverItIsLetGo) {
    begin(R"(res="20" cols="2" rows="1")", {}, R"(<obj id="9" type="image" res="1" x="700" y="300"/>)");
    // Three ends of a drag: a release over the image that lies on the screen beside the puzzle, a
    // release during a pause, and an interruption of the program in which no release comes at all.
    const std::function<void()> ends[] = {[this] { release(700, 300); },
                                          [this] {
                                              tell("pause");
                                              release(700, 300);
                                              tell("resume");
                                          },
                                          [this] {
                                              game().onPause();
                                              game().onResume(true);
                                          }};
    for (const auto& end : ends) {
        press(placeOf({0, 0}).x, placeOf({0, 0}).y);
        dragTo(placeOf({1, 0}).x, placeOf({1, 0}).y);
        ASSERT_EQ(stateOf(1), "drag");
        end();
        step(100);
        EXPECT_EQ(stateOf(1), "wait1");
        EXPECT_EQ(counter(60), 0);
    }
}

TEST_F(Puzzle, TheTurningGameIsSolvedByTurnsAlone) {
    begin(R"(res="20" swp="0" rot="4" alRot="0")");
    // Exchanges are off, so this drag must leave the pieces where they are.
    dragBetween(placeOf({0, 0}), placeOf({1, 1}));
    step(50);
    turnAllUpright();
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Puzzle, AMixedBoardCanBeSolvedAlsoOnceItsGameIsOneOfTurningAlone) {
    begin(R"(res="20" cols="4" rows="3" rot="4")");
    bringOneHome(true);
    const std::vector<Piece> mixed = piecesOf(board());
    object(1).giveParam("swp", "0");
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(piecesOf(board()), mixed);
    // The saved board has pieces out of place, which turns alone could not mend. So presses must
    // still exchange them until all are in order; after that, what is left is to turn them.
    for (int move = 0; move < 12 && !board().isInOrder(); ++move)
        bringOneHome(false);
    turnAllUpright();
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Puzzle, AZoomDuringTheLastPlacementDoesNotTakeTheWin) {
    begin(R"(res="20" rot="4" cols="1" rows="1")");
    tap({0, 0});
    tell("swap");
    // No step lies between the placement and the zoom, so the win has to be brought to its end by
    // the zoom itself.
    tell("scale");
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Puzzle, ASinglePieceThatCannotTurnIsSolvedOnceMixed) {
    begin(R"(res="20" cols="1" rows="1" load="0")");
    EXPECT_EQ(stateOf(1), "final");
    EXPECT_EQ(fired(50), 1);
    object(1).setParam("fif", "1");
    tell("init");
    step();
    EXPECT_EQ(fired(50), 2);
}

TEST_F(Puzzle, TheSlideGameIsSolvedThroughItsHole) {
    begin(R"(res="20" fif="1" load="1")");
    // Four slots, one of which is the hole.
    EXPECT_THAT(quadsOf(20), SizeIs(3));
    tell("swap");
    const auto leadTheHoleRound = [this] {
        // A board of 2 x 2 with a hole has 4! / 2 = 12 positions that can be reached. The hole
        // follows the presses round, and at most the first of the 16 has no effect, so the solved
        // position is met.
        const GridPos round[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        // So it passes every position that can be reached.
        for (int i = 0; i < 16; ++i)
            tap(round[i % 4]);
    };
    leadTheHoleRound();
    EXPECT_EQ(fired(50), 1);
    ASSERT_TRUE(revisit(*this));
    leadTheHoleRound();
    EXPECT_TRUE(board().isSolved() && fired(50) == 1) << "a solved picture stays whole";
}

TEST_F(Puzzle, APieceThatIsDraggedIntoTheHoleStaysThere) {
    begin(R"(res="20" fif="1" cols="4" rows="1")");
    const auto findHole = [this] {
        return board().pieces.where([this](const Piece& piece) { return board().isHole(piece); }).front();
    };
    const GridPos hole = findHole();
    // The piece left of the hole, or the one right of it if the hole is in the first column.
    const GridPos piece = hole + (hole.col > 0 ? kStepLeft : kStepRight);
    press(placeOf(piece).x, placeOf(piece).y);
    step(50);
    dragTo(placeOf(hole).x, placeOf(hole).y);
    release(placeOf(hole).x, placeOf(hole).y);
    step(50);
    // The hole is now where the piece came from, so the release has not sent it back, and the
    // whole drag counts as one move.
    EXPECT_EQ(findHole(), piece);
    EXPECT_EQ(counter(60), 1);
}

TEST_F(Puzzle, TheNeighbourGameExchangesOnlyPiecesSideBySide) {
    begin(R"(res="20" nei="1" cols="4" rows="1" fra="1" frn="2")");
    tap({0, 0});
    tap({2, 0});
    EXPECT_EQ(counter(60), 0);
    // The second press has chosen slot 2 instead of exchanging: its frame begins at 200 + 2 * 100
    // = 400. The other two frames fit its neighbours, slots 1 and 3.
    EXPECT_EQ(quadsOf(1).at(0).bounds, (GRectf{400, 150, 100, 300}));
    EXPECT_THAT(quadsOf(2), SizeIs(2));
    tap({3, 0});
    // Sorts by exchanging neighbours. Twelve steps are four passes over the three pairs, and four
    // pieces need at most three passes.
    for (int i = 0; i < 12; ++i) {
        if (const int col = i % 3; board().pieces[{col, 0}].home.col > board().pieces[{col + 1, 0}].home.col) {
            tap({col, 0});
            tap({col + 1, 0});
        }
    }
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Puzzle, APlacementIsNotSpentOnAPieceThatIsHome) {
    begin(R"(res="20" nei="1" cols="4" rows="1")");
    int placed = 0;
    for (int use = 0; use < 2; ++use) {
        for (const GridPos slot : board().pieces.positions()) {
            // Pressing the pieces that are home first means that one of them may be the chosen one
            // when the placement comes.
            if (board().isPlaced(slot))
                tap(slot);
        }
        object(4).state("max");
        tell("swap");
        step(50);
        // exchange() hands back the count of the round before and stores the new one, so both
        // placements must have brought a gain.
        EXPECT_GT(board().placedCount(), std::exchange(placed, board().placedCount()));
    }
}

TEST_F(Puzzle, TheIntroFadesInAndTheEndFadesOut) {
    begin(R"(res="20" cols="2" rows="1" tmBeg="100" tmOpn="100" tmStt="100" tmCls="100")");
    tell("beg");
    step(150);
    // 100 of waiting, and then 50 of the 100 in which it fades in.
    EXPECT_EQ(object(1).alpha(), 0.5);
    click(400, 300);
    step();
    solve();
    for (const char* end : {"close", "final"}) {
        // A window that stops the game may have a button that ends it.
        tell("pause");
        tell(end);
        step(200);
        EXPECT_EQ(stateOf(1), "end") << end;
        EXPECT_THAT(quadsOf(20), IsEmpty()) << end;
        // Makes the game ready again for the second way of ending it.
        object(1).giveParam("tmFin", "0");
        object(1).init();
    }
}

TEST_F(Puzzle, WithoutItsLevelItIsNeverSolved) {
    begin(R"(res="20" lvlfile="../p.xml")");
    // Without a level there is no board to finish, so none of these states may count as a win.
    for (const char* state : {"swap", "check", "final", "nonsense"})
        tell(state);
    EXPECT_TRUE(logged("GPuzzleSettings:Load() document.LoadFile error"));
    EXPECT_TRUE(logged("GPuzzle::state: no state: |nonsense|"));
    EXPECT_EQ(fired(50), 0);
}

TEST_F(Puzzle, SurvivesAnyStateAtAnyTime) {
    // A win sends the game back to init from within its own final state, so starts are nested in
    // the middle of the disorder.
    begin(R"(res="20" rot="2" fly="5" fr="1" msk="2" load="0")", R"(<nst obj="1" st="init"/>)");
    // The area reaches 20 beyond the picture on each side, so that its edges and the space beside
    // it are hit too. Nothing is compared at the end; the test is passed by coming through.
    misuse({180, 130, 440, 340});
}

} // namespace
} // namespace tessarine::viewer
