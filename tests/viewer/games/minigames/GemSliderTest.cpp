/*
 * Checks a game in which gems are shot onto a board from its edges, at three depths: reading the
 * level, the rules alone, and the whole widget in a scene. Boards are short strings that levelOf()
 * turns into level XML and textOf() turns back, so a test can state the board before and after a
 * shot. Rules drives the model directly and is its view, while GemSliderRig clicks on screen
 * places and lets time pass for the animations. Counter objects in the scene record the states
 * that the game fires, and their counts go on growing when a test starts the game again.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/minigames/MiniGameRig.h"
#include "viewer/games/gemslider/GGemSlider.h"
#include "viewer/widgets/basic/GButton.h"

namespace tessarine::viewer {
namespace {

using namespace gemslider;
using namespace test;
using namespace testing;
using Event = GGemSliderModel::Event;

/// Boards are written row by row, with "/" between: a hole, an empty cell, three colours, a gray stone, the first two
/// colours with a lock, and a spray.
const std::map<char, std::string> kTokens{{'#', "000"}, {'.', "100"}, {'1', "110"}, {'2', "120"}, {'3', "130"},
                                          {'g', "1E0"}, {'A', "111"}, {'B', "121"}, {'s', "1M0"}};

// The width is taken from the first row, so all rows must be equally long. Cells become
// three-character tokens and "/" a line break: "1./.#" gives "110 100", then "100 000". A
// character that kTokens lacks makes at() throw.
std::string levelOf(std::string_view board, std::string_view attributes = {}) {
    const std::vector<std::string_view> rows = strTok(board, "/");
    std::string field;
    for (const char cell : board)
        field += cell == '/' ? "\n" : kTokens.at(cell) + " ";
    return formatText(R"(<levels><level id="0" scols="%zu" srows="%zu" %s><field>%s</field></level></levels>)",
                      rows[0].size(), rows.size(), std::string(attributes).c_str(), field.c_str());
}

// The reverse of levelOf(): the cell flag, the gem as one character and the lock form the token to
// look up. Gem number 14 is the letter E, so it reads "1E0" without a lock and comes out as g. The
// board may hold just the pieces that kTokens lists.
std::string textOf(const GemGrid& grid) {
    std::string text;
    for (const GGemSliderNode& node : grid) {
        const std::string token =
            formatText("%d%c%d", node.hasCell, "0123456789ABCDEFGHIJKLM"[static_cast<int>(node.gem)], node.lock);
        text += std::ranges::find(kTokens, token, [](const auto& each) { return each.second; })->first;
        if (text.size() % (grid.cols() + 1) == static_cast<std::size_t>(grid.cols()))
            text += '/';
    }
    return text.substr(0, text.size() - 1);
}

std::optional<GGemSliderLevel> read(const std::string& xml) {
    return GGemSliderLevel::read(LevelFile::parse(xml)->findLevel(0));
}

/// A game whose view is never busy.
struct Rules : GemView {
    explicit Rules(std::string_view board, std::string_view attributes = {}, GemRules rules = {.colorCount = 3})
        : model(*read(levelOf(board, attributes)), rules, random, *this) {}

    // Shoots from one launchpad of a side and returns the events of that turn. As isBusy() is
    // false, two advances are enough to finish the flight and settle the turn. Taking events until
    // none is left keeps them out of the next call.
    std::vector<Event> shoot(Kind kind, Side side = Left, int slot = 0) {
        EXPECT_TRUE(model.launch(kind, shotsFrom(side, model.board().grid())[slot]));
        model.advance(1);
        model.advance(1);
        std::vector<Event> events;
        while (const auto event = model.takeEvent())
            events.push_back(*event);
        return events;
    }
    std::string board() const { return textOf(model.board().grid()); }

    void addItem(Kind, GridPos, int) override {}
    void removeItem(GridPos) override {}
    void moveItem(GridPos, GridPos) override {}
    void shiftItem(GridPos, GridPos) override {}
    void matchItem(GridPos) override {}
    void unlockItem(GridPos) override {}
    void launchFlying(Kind, GridPos, GridPos) override {}
    void addMarker(Kind, GridPos) override {}
    void removeMarker() override {}
    void showCross(GridPos) override {}
    void showFeedback(Feedback, GridPos) override {}
    void playSound(Moment moment, Kind) override { matchSounds += moment == Moment::Match; }
    bool isBusy() const override { return false; }
    void finishMoves() override {}

    int matchSounds = 0;
    // The model's constructor is given random, so random has to be declared before it.
    Random random;
    GGemSliderModel model;
};

TEST(GemSliderLevel, ReadsTokensAndSyncLists) {
    const RecordingEngineLog log;
    // Unknown signs in "1**" and "1?0" still make empty cells, "111999" makes one locked gem and
    // no more, and the two cells that the text does not reach become holes. In the sync lists the
    // unknown side 7 is dropped, and the semicolon ends its list after side 1.
    const auto level = read(R"(<a><level id="0" scols="3" srows="2" border_sync1="0,7,2," border_sync2="1;3"
        border_time_left="4" gray_drop_amount="x"><field>1**,111999
        1E0   1?0</field></level></a>)");
    EXPECT_EQ(textOf(level->grid), ".Ag/.##");
    EXPECT_THAT(level->syncGroups, ElementsAre(ElementsAre(Top, Bottom), ElementsAre(Right)));
    EXPECT_THAT(level->borderTimes, ElementsAre(0, 0, 0, 4));
    EXPECT_THAT(log.text, HasSubstr("GemSlider sync is wrong"));
}

TEST(GemSliderRules, AShotFromTheLeftEndsOneTurn) {
    constexpr Kind kOne = Kind::FirstColor;
    // A chain of four earns 2 extra points, five 4 and seven 8, which is 2 for each gem beyond
    // three. In "..1A" the lock counts 1, the three gems 3 and the combo 3 more, while the locked
    // gem stays behind unlocked. Painting a stone scores a point, but the turn still counts as
    // futile.
    const struct {
        const char* what;
        const char* before;
        Kind shot;
        const char* after;
        int score;
        bool isFutile;
        std::optional<Event> earns;
    } cases[] = {
        {"stops at a hole", "...#2", kOne, "..1#2", 0, true},
        {"pushes", ".2..", kOne, "..12", 0, true},
        {"pushes from the entry", "2...", kOne, "..12", 0, true},
        {"stops at a lock", "..B.", kOne, ".1B.", 0, true},
        {"paints a stone", "..g.", kOne, ".11.", 1, true},
        {"the pushed gem paints", ".2.g", kOne, ".122", 1, true},
        {"the pushed gem chains", ".2..22", kOne, "..1...", 3, false},
        {"a lock withstands, and starts a combo", "..1A", kOne, "...1", 1 + 3 + 3, false},
        {"four", "..1112", kOne, ".....2", 4 + 2, false, Event::BombEarned},
        {"five", "..11112", kOne, "......2", 5 + 4, false, Event::TileEarned},
        {"seven", ".1111112", kOne, ".......2", 7 + 8, false, Event::LineRemoverEarned},
        {"bomb", "..B2/g.12", Kind::Bomb, "..22/...2", 1, false},
        {"tile", ".#2#", Kind::Tile, "..2.", 0, false},
        {"line remover", "1#g2/...2", Kind::LineRemover, ".#../...2", 0, false},
        {"line remover on a lock", ".B.", Kind::LineRemover, ".2.", 1, false},
        {"line remover on nothing", ".../..2", Kind::LineRemover, ".../..2", 0, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Rules game(each.before);
        std::vector<Event> events = game.shoot(each.shot);
        // The table has no column for ColorRemoved, so it is left out of the comparison. TurnDone
        // must come before the bonus that the turn has earned.
        std::erase(events, Event::ColorRemoved);
        EXPECT_EQ(game.board(), each.after);
        EXPECT_EQ(game.model.board().scoring.total(), each.score);
        EXPECT_EQ(game.model.futileTurns(), each.isFutile);
        EXPECT_EQ(events, each.earns ? (std::vector{Event::TurnDone, *each.earns}) : std::vector{Event::TurnDone});
    }
}

TEST(GemSliderRules, AChainIsHeardAlsoWhenTheFarEdgeStopsItsGem) {
    // In the first board the shot stops against its own colour. In the second it crosses the empty
    // bottom row to the far edge and completes the right column there.
    for (const auto& [board, slot] : {std::pair(".11", 0), {"..1/..1/...", 2}}) {
        Rules rules(board);
        rules.shoot(Kind::FirstColor, Left, slot);
        EXPECT_EQ(rules.matchSounds, 1) << board;
    }
}

TEST(GemSliderRules, FutileTurnsDropGemsAndRecolourSynchronisedLaunchpadsTogether) {
    // Top and Bottom share a sync list, so Bottom follows Top's time of 3 and not its own 9. Right
    // has no time and changes after each shot.
    Rules game("123../...../.....", R"(steps_to_drop="3" drop_amount="2" gray_drop_amount="1" border_sync1="0,2"
        border_time_top="3" border_time_bottom="9" border_time_left="9")");
    const Launchpads& pads = game.model.launchpads();
    const Kind first = pads.offer(Top);
    const Kind left = pads.offer(Left);
    for (int turn = 1; turn <= 3; ++turn) {
        EXPECT_EQ(pads.offer(Top), first);
        const Kind right = pads.offer(Right);
        EXPECT_EQ(std::ranges::count(game.shoot(Kind::LineRemover, Left, 1), Event::GemsDropped), turn == 3);
        EXPECT_EQ(pads.offer(Bottom), pads.offer(Top));
        EXPECT_NE(pads.offer(Right), right);
    }
    EXPECT_NE(pads.offer(Top), first);
    EXPECT_EQ(pads.offer(Left), left);
    // Of 15 cells 3 were filled, and the drop adds 2 colours and 1 gray stone: 15 - 3 - 3 = 9. The
    // line remover runs along an empty row and takes nothing away.
    EXPECT_EQ(std::ranges::count(game.board(), '.'), 9);
    EXPECT_EQ(std::ranges::count(game.board(), 'g'), 1);
}

TEST(GemSliderRules, ScoresInQuickSuccessionEarnAGrowingBonus) {
    Scoring scoring({.perUnlock = 10, .comboFactor = 2, .comboTime = 100});
    // The scores fall at 0, 40, 80 and 120. The window of 100 runs from the first of them, so the
    // fourth earns nothing. If each score restarted it, the fourth would still be inside.
    for (const float dt : {40.0F, 40.0F, 40.0F, 0.0F}) {
        scoring.addUnlock();
        scoring.advance(dt);
    }
    EXPECT_EQ(scoring.comboScore(), 0 + 20 + 40 + 0);
}

/// The board lies around (400, 300).
struct GemSliderRig : MiniGameRig {
    // Button 6 covers the whole screen below the game and so counts the presses that the game lets
    // through. Objects 50 to 54 count turns, wins, losses, refused bonuses and placed bonuses. The
    // level is written with a slash but named with a backslash in the scene, and both must lead to
    // the same file.
    void begin(std::string_view board, const std::string& attributes = {}, const std::string& groups = {}) {
        project.write("levels/gems.xml", levelOf(board));
        show(R"(<obj id="6" type="button" w="800" h="600"/><obj id="3" type="flyer" res="9" state="end"/>
            <obj id="4" type="image" res="7" vis="0"/><obj id="5" type="machine" res="8" vis="0"><st id="hidden"/><st id="beg">
            <init vis="1"/></st></obj><obj id="2" type="image" x="400" y="300">
            <obj id="1" type="gemslider" res="1" level_file="levels\gems.xml" color_1_res="2" color_2_res="3"
                 color_1_res_locked="4" bomb_res="5" unlock_res="6" btl="40" score_counter="60" )" +
             attributes + R"(><turn_done_state obj="50" st="count"/><game_won_state obj="51" st="count"/>
            <game_lost_state obj="52" st="count"/><bonus_placing_futile_state obj="53" st="count"/>
            <bonus_placed_state obj="54" st="count"/>)" +
             groups + "</obj></obj>");
    }
    const GemGrid& grid() { return object<GGemSlider>(1).model()->board().grid(); }
    // Gives the centre of a cell on the screen, with cells of 40. On five columns, column 0 lies
    // at 320 and column 4 at 480. Places one step outside the board, such as column -1 at 280, are
    // the launchpads.
    GVec2f placeOf(int col, int row) {
        return {static_cast<float>(420 - 20 * grid().cols() + 40 * col),
                static_cast<float>(320 - 20 * grid().rows() + 40 * row)};
    }
    void play(int col, int row) {
        clickAt(placeOf(col, row));
        step(1000);
    }
};

struct GemSlider : Test, GemSliderRig {};

TEST_F(GemSlider, IsShotAtFromAllSidesAndStoresItsScoresWhenCleared) {
    begin("#..../...../..A../...../.....", R"(score_per_turns_left="10" timed_combo_coef="0")",
          R"(<game_won_state obj="70" st="won"/><obj id="70" type="machine"><st id="idle"/>
             <st id="won"><set obj="39" par="cur_player" val="0"/></st></obj>)");
    options().addPlayer("Bob");
    options().addPlayer("Ann");
    // Five launchpads on four sides make 20, and the hole in the corner closes one at the top and
    // one at the left.
    EXPECT_THAT(quadsOf(2), SizeIs(18));
    // This place faces the hole, so nothing is shot. The battle hears "12" five times for the five
    // presses that follow, not six times.
    play(0, -1);
    play(2, -1);
    EXPECT_EQ(textOf(grid()), "#..../..1../..A../...../.....");
    play(-1, 2);
    EXPECT_EQ(textOf(grid()), "#..../...../..1../...../.....");
    play(5, 2);
    EXPECT_EQ(textOf(grid()), "#..../...../11.../...../.....");
    play(2, 5);
    EXPECT_EQ(textOf(grid()), "#.1../...../11.../...../.....");
    play(5, 2);
    tell("remove_color");
    step(500);
    tell("mix_field");
    EXPECT_EQ(fired(51), 1);
    EXPECT_EQ(battle().heard, "12121212123");
    // The first chain gives 3 for its gems and 1 for the lock, the second gives 3, which makes 7.
    // The 70 is 10 for each of 7 turns left. Clearing by remove_color adds nothing.
    EXPECT_EQ(counter(60), 7 + 70);
    // The win's own state switches to player 0, so the scores must be stored before it runs, or
    // they would land with the wrong player. Switching back to 1 finds them with Ann.
    ASSERT_EQ(options().currentPlayer(), 0);
    options().setParam("cur_player", "1");
    for (const auto& [key, value] : {std::pair{"scbsc", 7}, {"sclng", 0}, {"sctim", 0}, {"sctrn", 70}, {"sccmb", 0}})
        EXPECT_EQ(options().getPlayerInt("gemslider1." + std::string(key), -1), value) << key;
    object(1).parent()->start();
    EXPECT_EQ(counter(60), 0) << "the next game shows the last one's score";
}

TEST_F(GemSlider, StaysCentredWhereverItIsPinned) {
    begin(".A");
    const GVec2f place = object(1).position();
    object(1).setPinOffset({30, 0});
    object(1).sayToAll(Broadcast::Resize);
    EXPECT_EQ(object(1).position(), place);
}

TEST_F(GemSlider, ATimeBattlePaysForTheSecondsLeft) {
    begin(".11", R"(score_per_time_left="10" move_speed="0")");
    battle().limit = IBattle::Mode::Time;
    play(-1, 0);
    EXPECT_EQ(options().getPlayerInt("gemslider1.sctim"), 120);
}

TEST_F(GemSlider, ABlockedBoardLoses) {
    begin(".A");
    // The shot takes the last free cell and makes no chain, so no launchpad can shoot any more.
    play(-1, 0);
    EXPECT_EQ(fired(52), 1);
    EXPECT_EQ(battle().heard, "4");
}

TEST_F(GemSlider, ABoardThatIsFullAtTheStartIsLostOnce) {
    begin("12A");
    step(3000);
    // This press must not report the loss again. The mix below is an action of its own, and as the
    // board stays full it ends in a second loss.
    play(-1, 0);
    EXPECT_EQ(fired(52), 1);
    tell("mix_field");
    step(3000);
    EXPECT_EQ(fired(52), 2) << "the mix has freed nothing";
}

TEST_F(GemSlider, ABombIsRefusedOnAFullBoardAndBarsNoOtherBonus) {
    begin("12A");
    tell("spray");
    EXPECT_EQ(fired(53), 1);
    tell("unlock_gem");
    play(2, 0);
    EXPECT_EQ(fired(54), 1);
}

TEST_F(GemSlider, AnEarnedBonusIsOfferedForOneShotWithItsSoundAndFlyers) {
    begin(".111./....A", R"(memo="1" bomb_idle_sound="7" bomb_idle_flyer="3")",
          R"(<bomb_match_state obj="55" st="count"/>)");
    play(-1, 0);
    EXPECT_EQ(fired(55), 1);
    // Two rows and five columns have 2 * (2 + 5) = 14 launchpads, and each shows the bomb with a
    // flyer of its own.
    EXPECT_THAT(quadsOf(5), SizeIs(14));
    EXPECT_THAT(object(1).descendants(), SizeIs(1 + 14));
    EXPECT_TRUE(media.sounds.isSoundFilePlaying(7));
    ASSERT_TRUE(revisit(*this));
    EXPECT_TRUE(media.sounds.isSoundFilePlaying(7));
    play(-1, 0);
    EXPECT_EQ(textOf(grid()), "...../....1");
    EXPECT_THAT(quadsOf(5), IsEmpty());
    EXPECT_THAT(object(1).descendants(), SizeIs(1));
    EXPECT_FALSE(media.sounds.isSoundFilePlaying(7));
}

TEST_F(GemSlider, AnEarnedTileAndLineRemoverFlyAcrossTheBoard) {
    // The first shot joins four gems to a chain of five, which earns the tile, or five to a chain
    // of six, which earns the line remover. The second shot uses it: the tile fills both holes,
    // while the line remover takes the stone, keeps the hole and opens the lock.
    const struct {
        const char* before;
        const char* earned;
        const char* after;
    } cases[] = {{".1111../#..#..A", "tile", "......./......A"},
                 {".11111./g...#.A", "line_remover", "......./....#.1"}};
    begin(".A", {}, R"(<tile_match_param obj="56" par="earned" val="tile"/>
        <line_remover_match_param obj="56" par="earned" val="line_remover"/>)");
    for (const auto& each : cases) {
        project.write("levels/gems.xml", levelOf(each.before));
        object(1).parent()->start();
        play(-1, 0);
        EXPECT_EQ(object(56).getParam("earned"), each.earned);
        play(7, 1);
        EXPECT_EQ(textOf(grid()), each.after);
        EXPECT_THAT(quadsOf(2), SizeIs(Ge(18))) << "every slot offers the colour again";
    }
    EXPECT_EQ(fired(50), 4);
}

TEST_F(GemSlider, BonusesArePlacedByOnePressAndGoOffAtTheNext) {
    begin("1...g/..A../2..../2...2", R"(wrong_place_bonus_sound="7" cross_bomb_flyer="3")");
    const struct {
        const char* action;
        GridPos wrong, right;
        const char* after;
    } steps[] = {{"unlock_gem", {0, 0}, {2, 1}, "1...g/..1../2..../2...2"},
                 {"break_gem", {1, 0}, {4, 0}, "1..../..1../2..../2...2"},
                 {"spray", {0, 0}, {1, 1}, "...../...../...../2...2"},
                 {"cross_bomb", {0, 3}, {4, 0}, "...../...../...../2...."}};
    int count = 0;
    // While a bonus waits to be placed, a press on a launchpad shoots nothing and sounds nothing.
    // The refused place sounds once, and the bonus goes on waiting for a place that suits it.
    for (const auto& each : steps) {
        tell(each.action);
        play(-1, 1);
        play(each.wrong.col, each.wrong.row);
        play(each.right.col, each.right.row);
        // The old count is compared before it grows, so a placed bonus must not have made a turn
        // yet. After the next press turns, placements and wrong-place sounds must all have grown
        // by one.
        EXPECT_EQ(fired(50), count++);
        play(3, 3);
        EXPECT_EQ(textOf(grid()), each.after);
        EXPECT_THAT((std::array{fired(50), fired(54), static_cast<int>(media.sounds.played.size())}), Each(count));
    }
    tell("unlock_gem");
    tell("break_gem");
    EXPECT_EQ(fired(53), 2);
    tell("remove_color");
    step(500);
    EXPECT_EQ(fired(51), 1);
}

TEST_F(GemSlider, ARefusedBonusShowsAMachineOrAnImage) {
    for (const auto& [shown, picture] : {std::pair{4, 7}, {5, 8}}) {
        GemSliderRig rig;
        rig.begin("1..", formatText(R"(wrong_place_bonus_flyer="%d")", shown));
        rig.tell("spray");
        rig.play(0, 0);
        EXPECT_EQ(rig.quadsOf(picture).back().bounds.centre(), rig.placeOf(0, 0));
    }
}

TEST_F(GemSlider, APressOnItActsOnNothingBelow) {
    begin("1.#");
    const auto& below = object<GButton>(6);
    play(2, 0);
    EXPECT_EQ(below.runCount(), 1) << "in a gap";
    play(-1, 0);
    play(1, 0);
    EXPECT_EQ(below.runCount(), 1);
}

TEST_F(GemSlider, APlacedBonusNeverStaysBehindAsADeadPiece) {
    begin("1A..../....../....2B");
    int turns = 0;
    // The action comes while the bonus is placed but has not gone off. Both must end in one turn,
    // so the count grows once per round.
    for (const char* bonus : {"spray", "cross_bomb"}) {
        for (const char* action : {"mix_field", "remove_color"}) {
            object(1).parent()->start();
            tell(bonus);
            play(2, 1);
            tell(action);
            step(1000);
            EXPECT_THAT(textOf(grid()), Not(HasSubstr("s"))) << bonus << ", " << action;
            EXPECT_EQ(fired(50), ++turns);
        }
    }
}

TEST_F(GemSlider, AnActionDuringAShotMakesOneTurnWithIt) {
    begin("....../A....g");
    int turns = 0;
    for (const char* action : {"mix_field", "remove_color"}) {
        const std::vector<Shot> shots = shotsFrom(Top, grid());
        // The shot must still be in flight when the action comes, so a column is sought whose
        // first two cells are free. It is sought anew in each round, since the first action has
        // changed the board.
        const GridPos slot = std::ranges::find_if(shots, [&](Shot shot) {
                                 return grid()[shot.entry].isFree() && grid()[shot.entry + shot.step].isFree();
                             })->slot();
        clickAt(placeOf(slot.col, slot.row));
        step();
        tell(action);
        step(1000);
        EXPECT_EQ(fired(50), ++turns) << action;
    }
}

TEST_F(GemSlider, WithoutItsLevelThereIsNoBoard) {
    begin("1..");
    const std::pair<const char*, const char*> cases[] = {
        {"<a><level", "GBSLevel::Load() document.LoadFile error"},
        {R"(<a><level id="3"/></a>)", "GBSLevel::Load level[0] not found"},
        {R"(<a><level id="0"/></a>)", "field is not specified"},
        {R"(<a><level id="0" scols="1" srows="1"><field/></level></a>)", "field is empty"},
        {R"(<a><level id="0" scols="99999" srows="99999"><field>110</field></level></a>)", "field is too large"}};
    for (const auto& [file, line] : cases) {
        project.write("levels/gems.xml", file);
        object(1).parent()->start();
        tell("mix_field");
        step();
        EXPECT_TRUE(logged(line)) << line;
        EXPECT_THAT(media.drawnImages(), IsEmpty());
    }
    // A game without a board must not take its lack of gems for a cleared board.
    EXPECT_EQ(fired(51), 0);
}

TEST_F(GemSlider, SurvivesAnyStateAtAnyTime) {
    // The game sends a state and a parameter to itself here, so a mix or a new level number can
    // arrive in the middle of its own turn.
    begin("#.1.g/.A.2./..#B./1...2", R"(general_match_flyer="3" general_move_flyer="2" cross_bomb_flyer="3")",
          R"(<color_removed_state obj="1" st="mix_field"/><game_won_param obj="1" par="level_num" val="0"/>)");
    // The area is the board of 5 by 4 cells with its launchpads: 7 * 40 = 280 by 6 * 40 = 240,
    // centred on (400, 300).
    misuse({260, 180, 280, 240});
}

} // namespace
} // namespace tessarine::viewer
