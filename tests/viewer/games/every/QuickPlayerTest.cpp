/*
 * Plays small puzzle games by scripted touches at different speeds and expects the same outcome
 * however little time passes between the touches. A table entry holds the scene, the gestures and,
 * where needed, project files and board numbers. The shared fixture opens a fresh scene with a
 * fixed random seed, replays the gestures with a chosen pause, lets the scene settle and turns
 * what it shows into text. Tests compare that text with the one from slow play. Further fixtures
 * reuse these steps for help asked of a busy game, for losses that a click may still avert, and
 * for wins that clicks must not disturb.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/every/Levels.h"
#include "viewer/games/gemslider/GGemSlider.h"
#include "viewer/games/jigsaw/GPuzzle.h"
#include "viewer/games/match3/board/GBoard.h"
#include "viewer/games/memory/GMemory.h"
#include "viewer/games/memory/rules/Card.h"
#include "viewer/games/puzzles/digitz/GDigitz.h"
#include "viewer/games/puzzles/dragbox/GDragBox.h"
#include "viewer/games/puzzles/pipes/GPipes.h"
#include "viewer/widgets/basic/GButton.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

using Gesture = std::vector<GVec2f>;

// One game and how to play it. The game under test must have id 1, because the fixture looks it up
// by that id to set and describe its board. Other objects may stand beside it or around it, as the
// image that holds the gem slider does.
struct Moves {
    const char* game;
    std::string objects;
    /// None is in the way of another.
    std::vector<Gesture> gestures;
    /// The numbers of a board, row by row.
    std::vector<int> numbers = {};
    // Name and content of files that are written before the project is opened.
    std::vector<std::pair<const char*, std::string>> files = {};
};

// GoogleTest finds this by argument-dependent lookup and prints the game's name for a parameter.
void PrintTo(const Moves& moves, std::ostream* out) {
    *out << moves.game;
}

/// Cells 40 apart from (120, 120) on.
Gesture cells(std::initializer_list<std::pair<int, int>> places) {
    // For example {5, 2} becomes (320, 200). On a board at (100, 100) that is 240 by 120 with 6
    // columns and 3 rows, these points are the middles of the cells.
    Gesture points;
    for (const auto& [col, row] : places)
        points.push_back({120.0F + 40.0F * static_cast<float>(col), 120.0F + 40.0F * static_cast<float>(row)});
    return points;
}

std::string board(const char* type, const char* attributes) {
    // The times of 150 lie between the pauses of 130 and 250 in the first test, so the next move
    // is tried on both sides of them.
    return formatText(R"(<obj id="1" type="%s" x="100" y="100" w="240" h="120" cols="6" rows="3" tmRot="150" tmMov="150"
        tmDel="150" %s/>)",
                      type, attributes);
}

// The fixtures do not derive from SceneRig, so begin() needs openProject to be public here.
struct Rig : SceneRig {
    using SceneRig::openProject;
};

/// Two letters that are pressed one after the other change places.
const Moves kWords{
    "words",
    R"(<obj id="1" type="words" x="200" y="200" w="200" h="100" mletter="2" levels_file="words.xml" cell1="1"
                  cell2="2" state="restart"><lib path="lib.xml"/></obj><obj id="2" type="machine" vis="0"><st id="init"/>
                  <st id="end"/><st id="drag"/><st id="select"><wait tm="20" go="end"/></st><st id="unselect">
                  <wait tm="20" go="end"/></st><st id="swap"><spline key="0,0,50,20,200,0" tm="200" go="end"/></st></obj>)",
    {{{125, 175}}, {{175, 225}}, {{225, 175}}, {{225, 225}}},
    {},
    {{"words.xml", R"(<a><level id="1" w="4" h="2" moves="50"><field>1110 2222</field></level></a>)"},
     {"lib.xml", "<lib>cat dog bird fish</lib>"}}};

// The helpers are static and take what they play as arguments, so the fixtures below can share
// them. Those that run under TEST_F have no parameter and must not call GetParam(), nor the play()
// that takes a pause alone.
class QuickPlayer : public TestWithParam<Moves> {
protected:
    static std::string play(int pauseMs) { return play(GetParam(), pauseMs); }
    /// Gives what the game shows in the end.
    static std::string play(const Moves& moves, int pauseMs) {
        // A new rig for each play, so that two results can differ by nothing but the pause.
        Rig rig;
        begin(rig, moves);
        makeMoves(rig, moves, pauseMs);
        // Lets moves that still wait or run come to rest. Without it a quick play would be
        // described half-way and differ from a slow one for that reason alone.
        rig.step(5000);
        return describe(rig);
    }
    // The order matters: the files must exist when the project is opened, and the seed must be set
    // before the objects are loaded, so that whatever they draw at random is the same in each
    // play. The board's numbers come last, once the game has had a second to set itself up.
    static void begin(Rig& rig, const Moves& moves) {
        rig.log.on = false;
        writeFiles({.name = moves.game, .files = moves.files}, rig.project);
        rig.openProject();
        addImages(rig.media);
        rig.engine().random.seed(3);
        rig.load(moves.objects);
        rig.step(1000);
        arrange(rig.object(1), moves.numbers);
    }
    static void makeMoves(Rig& rig, const Moves& moves, int pauseMs) {
        // A gesture needs at least one point, as front() and back() of an empty one are undefined.
        // With a single point it is a plain click; with more, the pointer visits them in order and
        // is let go at the last.
        for (const Gesture& gesture : moves.gestures) {
            rig.press(gesture.front().x, gesture.front().y);
            for (const GVec2f point : gesture)
                rig.dragTo(point.x, point.y);
            rig.release(gesture.back().x, gesture.back().y);
            rig.step(pauseMs);
        }
    }

    // Two plays count as equal when these texts are equal, so whatever a move can change must show
    // up here. A game that fits no branch, such as the words, is told by its drawn letters and
    // their places alone.
    static std::string describe(Rig& rig) {
        GObject& game = rig.object(1);
        std::string text = rig.drawnTexts();
        if (auto* tokens = game.as<match3::GBoard>()) {
            for (const match3::Cell& cell : tokens->board().grid)
                text += formatText(" %d", cell.token.number);
        } else if (auto* puzzle = game.as<GPuzzle>()) {
            // The column is enough to tell a piece, since the jigsaws here have a single row. With
            // more rows, pieces of the same column would read alike.
            for (const jigsaw::Piece& piece : puzzle->board().pieces)
                text += formatText(" %d/%d", piece.home.col, piece.step);
        } else if (auto* boxes = game.as<dragbox::GDragBox>()) {
            for (const dragbox::GDragBoxCell& cell : boxes->level()->board)
                text += formatText(" %d", cell.token.colour);
        } else if (auto* pipes = game.as<pipes::GPipes>()) {
            for (const pipes::GPipeNode& node : pipes->board().nodes)
                text += formatText(" %d", node.turns());
        } else if (auto* memory = game.as<GMemory>()) {
            // A card that is still partly open counts as up, so the text is steady only after the
            // cards have stopped turning.
            for (const memo::Card& card : memory->cards())
                text += card.openness > 0 ? " up" : " down";
        } else if (auto* slider = game.as<GGemSlider>()) {
            for (const gemslider::GGemSliderNode& node : slider->model()->board().grid())
                text += formatText(" %d", static_cast<int>(node.gem));
        }
        return text;
    }
    // Replaces what the game has dealt itself by a known board. An empty list changes nothing, and
    // games of other kinds ignore the numbers. There must be no more numbers than cells, as the
    // index is not checked against the grid.
    static void arrange(GObject& game, const std::vector<int>& numbers) {
        if (auto* digits = game.as<digitz::GDigitz>()) {
            for (std::size_t at = 0; at < numbers.size(); ++at)
                digits->grid().begin()[at].value = numbers[at];
        } else if (auto* tokens = game.as<match3::GBoard>()) {
            for (std::size_t at = 0; at < numbers.size(); ++at)
                tokens->board().grid[static_cast<int>(at)].token.number = numbers[at];
        }
    }
};

// After three seconds a move has ended before the next begins, which gives the text to compare
// with. A click that is dropped, or that lands on a board not yet up to date, leaves another text.
TEST_P(QuickPlayer, LosesNoMoveToTheAnimationOfTheLast) {
    const std::string slow = play(3000);
    for (const int pause : {30, 80, 130, 250})
        EXPECT_EQ(play(pause), slow) << pause;
}

// The button is held for 60 frames of 30 ms, thus 1800 ms, while the quick moves before it are
// still being shown. It must run exactly once: the game may neither take the press away nor make
// it count twice.
TEST_P(QuickPlayer, CanHoldAButtonWhileTheLastMovesAreShown) {
    Moves moves = GetParam();
    moves.objects += R"(<obj id="99" type="button" x="700" y="500" w="50" h="50"/>)";
    Rig rig;
    begin(rig, moves);
    makeMoves(rig, moves, 30);
    rig.press(705, 505);
    for (int frame = 0; frame < 60; ++frame)
        rig.step(30);
    rig.release(705, 505);
    EXPECT_EQ(rig.object<GButton>(99).runCount(), 1);
}

// A suite of its own, so that the long test runs with the words and not with the other games.
class LastingQuickPlayer : public QuickPlayer {};

TEST_P(LastingQuickPlayer, SwapsNoLettersButThoseOfEachPair) {
    Moves moves = GetParam();
    // With the first four clicks this makes 36 clicks, or 18 swaps, which stays below the level's
    // moves="50". The source is GetParam(), because a vector must not be given a range of itself
    // to insert.
    for (int round = 0; round < 8; ++round)
        moves.gestures.insert(moves.gestures.end(), GetParam().gestures.begin(), GetParam().gestures.end());
    std::string shown = play(moves, 70);
    // One letter for both of a pair.
    std::ranges::replace(shown, 'g', 's');
    // The clicks swap g with s and d with i. Nine swaps a pair may leave either letter in either
    // place, so both are written alike: s at (121,175) and (171,225), i at (221,175) and
    // (221,225). A swap across the pairs would still show, as an s where an i is expected.
    std::ranges::replace(shown, 'd', 'i');
    EXPECT_EQ(shown, "s@121,175 o@171,175 i@221,175 f@121,225 s@171,225 i@221,225 h@271,225");
}

// Parameters are not inherited from the base suite, so this one needs its own.
INSTANTIATE_TEST_SUITE_P(Words, LastingQuickPlayer, Values(kWords));

// Some boards are made so that the moves surely do something. In match10 the gestures join 4 with
// 6 and 7 with 3. In collapse the two clicks hit groups of three 0s and three 3s. In jewels the
// first swap makes no line, while the second brings a 5 down into the last row, which then ends in
// four 5s. In pipes the first node is clicked three times, so a click lost during a turn changes
// its count.
INSTANTIATE_TEST_SUITE_P(
    Games, QuickPlayer,
    Values(
        Moves{"pipes",
              R"(<obj id="1" type="pipes" res="1" x="120" y="120" cols="2" rows="1" rott="200" level="2,0,2,0"/>)",
              {cells({{0, 0}}), cells({{1, 0}}), cells({{0, 0}}), cells({{0, 0}})}},
        Moves{
            "2048",
            R"(<obj id="1" type="twentyfourtyeight" x="100" y="100" cols="4" rows="4" cell_res="1" state="create_items"/>)",
            {{{200, 200}, {350, 200}}, {{200, 200}, {200, 350}}, {{200, 200}, {50, 200}}}},
        Moves{
            "digitz",
            R"(<obj id="1" type="digitz" x="100" y="100" cols="3" rows="3" cell_size="40" field_busy="0" game_add_good="0"
                  game_add_bad="0"/>)",
            {cells({{0, 0}}), cells({{0, 1}}), cells({{2, 0}}), cells({{2, 1}})},
            {2, 0, 4, 0, 0, 0, 8, 0, 16}},
        Moves{"jigsaw",
              R"(<obj id="1" type="puzzle" x="300" y="300" res="20" load="0" tmFin="-1" tmSwp="200" cols="4" rows="1"
                  state="mix"/>)",
              {{{210, 300}}, {{270, 300}}, {{330, 300}}, {{390, 300}}}},
        Moves{"turning jigsaw",
              R"(<obj id="1" type="puzzle" x="300" y="300" res="20" load="0" tmFin="-1" tmRot="200" cols="2" rows="1"
                  rot="4" swp="0" state="mix"/>)",
              {{{240, 300}}, {{360, 300}}, {{240, 300}}}},
        kWords,
        // A third card, and a second gem.
        Moves{"memo",
              R"(<obj id="1" type="memory" x="200" y="120" rows="1" cols="4" tmOpen="0" tmOpening="150" tmClosing="150">
                  <memoClassicPars bg="1" pict0="2"/></obj>)",
              {cells({{0, 0}}), cells({{1, 0}}), cells({{2, 0}})}},
        Moves{"gemslider",
              R"(<obj id="9" type="image" x="300" y="300"><obj id="1" type="gemslider" res="1" color_1_res="2"
                  color_2_res="3" level_file="gems.xml"/></obj>)",
              {{{200, 260}}, {{200, 300}}},
              {},
              {{"gems.xml", R"(<a><level id="0" scols="4" srows="4" steps_to_drop="99"><field>100 100 100 110
                  100 100 100 100 100 100 100 100 110 100 100 100</field></level></a>)"}}},
        Moves{"dragbox",
              R"(<obj id="1" type="dragbox" x="100" y="100" cols="6" rows="3" field_w="240" field_h="120" tmPreIn="0"
                  tmIn="50" steps="9" cell_layout="0|0|0,1,3,2,4,1"/>)",
              {{{160, 200}, {180, 200}}, cells({{1, 2}, {2, 2}, {3, 2}}), cells({{5, 2}, {4, 2}, {3, 2}})}},
        Moves{"collapse",
              board("collapse", R"(rules="3")"),
              {cells({{0, 2}}), cells({{5, 2}})},
              {1, 2, 1, 2, 1, 2, 0, 1, 2, 1, 2, 3, 0, 0, 1, 2, 3, 3}},
        Moves{"match10",
              board("match10", R"(rules="1")"),
              {cells({{0, 2}, {1, 2}}), cells({{4, 2}, {5, 2}})},
              {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 4, 6, 1, 1, 7, 3}},
        Moves{"jewels",
              board("bejewelled", ""),
              {cells({{0, 0}, {1, 0}}), cells({{4, 1}, {4, 2}})},
              {0, 1, 2, 3, 4, 5, 1, 2, 3, 4, 5, 0, 2, 3, 5, 5, 1, 5}}),
    [](const auto& each) {
        std::string name = each.param.game;
        // A parameter's name may hold only letters, digits and underscores, and "turning jigsaw"
        // has a space. The names must also stay different from each other.
        std::erase(name, ' ');
        return name;
    });

// These three make fewer moves than their namesakes above, so that there is something left for the
// help to change.
const Moves kJigsaw{"jigsaw",
                    R"(<obj id="1" type="puzzle" x="300" y="300" res="20" load="0" tmFin="-1" tmSwp="200" tmMix="200"
                       tmHnt2="200" cols="6" rows="1" state="mix"/>)",
                    {{{200, 300}}, {{280, 300}}}};
const Moves kMemo{"memo",
                  R"(<obj id="1" type="memory" x="200" y="120" rows="1" cols="4" tmOpen="100" tmOpening="150"
                     tmClosing="150"><memoClassicPars bg="1" pict0="2" preShowNeeded="1" preShowTm="100"/></obj>)",
                  {cells({{0, 0}}), cells({{1, 0}})}};
const Moves kGems{"gemslider",
                  R"(<obj id="9" type="image" x="300" y="300"><obj id="1" type="gemslider" res="1" color_1_res="2"
                     color_2_res="3" level_file="gems.xml"/></obj>)",
                  {{{200, 260}}},
                  {},
                  {{"gems.xml", R"(<a><level id="0" scols="4" srows="4" steps_to_drop="99"><field>100 100 100 110
                     100 100 100 100 100 100 100 100 110 100 100 100</field></level></a>)"}}};

/// What buttons beside the game ask for after a move, and what is pressed once it has come.
struct Help {
    // The gestures are made first, and the clicks follow after the same pause.
    Moves move;
    // States to set on the game, not places on the screen. The list must not be empty, since the
    // tests take its first and last entry.
    std::vector<const char*> clicks;
    // Played slowly after everything has settled, for help that needs a touch to take effect, such
    // as "spray".
    std::vector<Gesture> later = {};
};

class QuickHelp : public QuickPlayer {
protected:
    // Hides the play() of the base. The pause also separates the clicks, so with 0 they all arrive
    // while the last gesture may still be shown.
    static std::string play(const Help& help, int pauseMs) {
        Rig rig;
        begin(rig, help.move);
        makeMoves(rig, help.move, pauseMs);
        for (const char* click : help.clicks) {
            rig.object(1).state(click);
            rig.step(pauseMs);
        }
        rig.step(5000);
        // makeMoves() reads nothing but the gestures, so the other members may stay empty. The
        // pause is fixed at 3000, because the speed under test is that of the help and not that of
        // what follows.
        makeMoves(rig, {.gestures = help.later}, 3000);
        return describe(rig);
    }
};

TEST_F(QuickHelp, ComesAlsoWhenTheGameIsBusyAsItIsAskedFor) {
    for (const Help& help :
         {Help{kJigsaw, {"swap"}}, Help{kJigsaw, {"mix", "swap"}}, Help{kJigsaw, {"hint", "swap"}},
          Help{kMemo, {"match_pair"}}, Help{kMemo, {"beg", "match_pair"}}, Help{kMemo, {"match_pair", "match_pair"}},
          Help{kWords, {"pause", "hint_letter", "resume"}}, Help{kGems, {"spray"}, {{{240, 300}}, {{240, 300}}}}}) {
        const std::string calm = play(help, 3000);
        Help without = help;
        // Leaving out the last click must change the outcome. Otherwise the comparison below would
        // also hold for help that is silently ignored.
        without.clicks.pop_back();
        EXPECT_NE(calm, play(without, 3000)) << help.move.game << ' ' << help.clicks.back();
        // The failure message names the first click, while the check above names the last.
        for (const int pause : {0, 30, 80, 130})
            EXPECT_EQ(play(help, pause), calm) << help.move.game << ' ' << help.clicks.front() << " after " << pause;
    }
}

// A bar that becomes full asks the game for help. The game that is shown after the revisit must
// look the same whether or not that happened, so the help must not be carried over.
TEST_F(QuickHelp, OfAFullBarIsForTheGameOfItsDay) {
    const Moves tiles{
        "2048",
        R"(<obj id="1" type="twentyfourtyeight" x="100" y="100" cols="4" rows="4" cell_res="1" state="create_items"/>)"};
    for (const Help& help : {Help{kJigsaw, {"swap"}}, Help{kMemo, {"match_pair"}}, Help{kWords, {"hint_letter"}},
                             Help{kGems, {"remove_color"}}, Help{tiles, {"mix"}}}) {
        const auto nextGame = [&](bool isBarFull) {
            Moves moves = help.move;
            // With maxVal="1" a single "next" is meant to fill the bar, whose end then sets the
            // help's state on the game.
            moves.objects += formatText(R"(<obj id="50" type="progress" maxVal="1"><stEnd obj="1" st="%s"/></obj>)",
                                        help.clicks.front());
            Rig rig;
            begin(rig, moves);
            if (isBarFull)
                rig.object(50).state("next");
            rig.step(5000);
            // The help may have drawn random numbers that the other run did not. Seeding again
            // just before the revisit gives both runs the same new game.
            rig.engine().random.seed(3);
            EXPECT_TRUE(revisit(rig));
            rig.step(5000);
            return describe(rig);
        };
        EXPECT_EQ(nextGame(true), nextGame(false)) << help.move.game;
    }
}

/// A losing move, and what is clicked while it is still shown.
struct Rescue {
    // The clicks are set as states right after the last pause, with no time between them. The
    // losses are how often the game may say that it is lost.
    Moves move;
    std::vector<const char*> clicks;
    int losses;
};

// Gives for example "digitz mix undo", so that a failure tells which clicks it belongs to.
void PrintTo(const Rescue& rescue, std::ostream* out) {
    *out << rescue.move.game;
    for (const char* click : rescue.clicks)
        *out << ' ' << click;
}

class LosingMove : public QuickPlayer {
protected:
    // The game's groups for a loss set "count" on object 51, whose x then holds the number of
    // times.
    static int countLosses(const Rescue& rescue, int pauseMs) {
        Rig rig;
        Moves move = rescue.move;
        move.objects += SceneRig::tally(51);
        begin(rig, move);
        makeMoves(rig, move, pauseMs);
        for (const char* click : rescue.clicks)
            rig.object(1).state(click);
        // Waits for 250 steps of 20 ms and keeps the pointer moving meanwhile. A loss that is told
        // late or twice is thereby counted too.
        for (int time = 0; time < 5000; time += 20) {
            rig.step(20);
            rig.dragTo(130, 130);
        }
        return static_cast<int>(rig.object(51).x);
    }
};

TEST_F(LosingMove, IsToldOnlyOnceNothingThatWaitsHasSavedTheGame) {
    // Three boxes of one colour vanish, and others are left.
    const auto boxes = [](const char* rules, Gesture move) {
        // Two groups lead to the same tally, so a loss counts whichever of them tells it, and a
        // loss told by both would give 2.
        return Moves{
            "dragbox",
            formatText(R"(<obj id="1" type="dragbox" x="100" y="100" cols="6" rows="3" field_w="240" field_h="120"
                tmPreIn="0" tmIn="50" %s><nst_cuf obj="51" st="count"/><nst_s1 obj="51" st="count"/></obj>)",
                       rules),
            {std::move(move)}};
    };
    // Here the single step is used up although boxes remain.
    const Moves usedUp = boxes(R"(steps="1" cell_layout="0|0,0,2,2|1,1,2,1,0")", cells({{2, 2}, {3, 2}, {4, 2}}));
    // Here steps are left, but of four boxes with the colour 1 three vanish, and the last one can
    // never make three.
    const Moves stuck = boxes(R"(steps="9" cell_layout="0|0|1,1,0,1,1")", cells({{3, 2}, {2, 2}, {1, 2}}));
    // Eight different numbers and one gap. The clicks take the 512 at column 1 of the last row and
    // then the gap beside it, so nothing can merge.
    const Moves digits{
        "digitz",
        R"(<obj id="1" type="digitz" x="100" y="100" cols="3" rows="3" cell_size="40" field_busy="0" game_add_good="0"
            game_add_bad="1"><game_lost_state obj="51" st="count"/></obj>)",
        {cells({{1, 2}}), cells({{2, 2}})},
        {4, 8, 16, 32, 64, 128, 256, 512, 0}};
    Moves words = kWords;
    // The tag must be there to be found: replace() throws std::out_of_range when find() gives
    // npos.
    words.objects.replace(words.objects.find("<lib "), 0, R"(<lst obj="51" st="count"/>)");
    words.files[0].second = R"(<a><level id="1" w="4" h="2" moves="1"><field>1110 2222</field></level></a>)";
    // Keeps the first pair of letters, thus one swap, which is all that moves="1" allows.
    words.gestures.resize(2);
    // Not all help averts a loss. Mixing eight different numbers leaves the game lost, unless
    // "undo" follows. One "hint_correct" is not enough for the words, while two "hint_word" are,
    // one for each word of the field.
    for (const Rescue& rescue : {Rescue{usedUp, {}, 1}, Rescue{usedUp, {"undo"}, 0}, Rescue{stuck, {}, 1},
                                 Rescue{stuck, {"undo"}, 0}, Rescue{digits, {}, 1}, Rescue{digits, {"undo"}, 0},
                                 Rescue{digits, {"mix"}, 1}, Rescue{digits, {"mix", "undo"}, 0}, Rescue{words, {}, 1},
                                 Rescue{words, {"hint_correct"}, 1}, Rescue{words, {"hint_word", "hint_word"}, 0}}) {
        for (const int pause : {0, 30, 80})
            EXPECT_EQ(countLosses(rescue, pause), rescue.losses) << PrintToString(rescue) << " after " << pause;
    }
}

/// The last move of a round, which the groups "%s" hear of, and the buttons beside the game.
struct Win {
    // The objects hold one "%s" where the tag for the tally goes. They serve as a format, so
    // another percent sign in them would be misread.
    Moves move;
    const char* group;
    std::vector<const char*> buttons;
};

class WinningMove : public QuickPlayer {
protected:
    /// Gives how often the game was won, and what it shows in the end.
    static std::string play(const Win& win, const std::function<void(Rig&)>& click) {
        Rig rig;
        Moves move = win.move;
        // For "wst" the inner call gives <wst obj="50" st="count"/>, which takes the place of
        // "%s". The tally itself is added behind the game's objects.
        move.objects = formatText(move.objects.c_str(), formatText(R"(<%s obj="50" st="count"/>)", win.group).c_str()) +
                       SceneRig::tally(50);
        begin(rig, move);
        makeMoves(rig, move, 0);
        // Clicks go on until the tally leaves 0, for at most 75 steps of 40 ms. As the tally is
        // looked at before each click, none is made once the win has been counted and a next round
        // may have begun.
        for (int time = 0; time < 3000 && rig.object(50).x == 0; time += 40) {
            click(rig);
            rig.step(40);
        }
        rig.step(5000);
        // The count and the final board are in one text, so a win told twice and a next round that
        // was touched both break the comparison.
        return formatText("won %g: ", rig.object(50).x) + describe(rig);
    }
};

TEST_F(WinningMove, WinsWhateverIsClickedMeanwhileAndLeavesTheNextRoundAlone) {
    Moves words = kWords;
    // Both tags are of the group "wst": one counts the win, and the other starts the next round at
    // once.
    words.objects.replace(words.objects.find("<lib "), 0, R"(%s<wst obj="1" st="restart"/>)");
    // Two swaps, of the first with the second letter and then of the second with the third. They
    // give "cat" only from "tca", so they depend on the seed that begin() sets.
    words.gestures = {{{130, 200}}, {{200, 200}}, {{200, 200}}, {{270, 200}}};
    words.files = {{"words.xml", R"(<a><level id="1" w="3" h="1" moves="9"><field>111</field></level></a>)"},
                   {"lib.xml", "<lib>cat</lib>"}};
    // Each last move is chosen to win. In digitz a 4 goes next to the other 4 and makes the 8 that
    // num_needed_2048 asks for. In jewels the swap lines up four 5s where goalTokens wants three
    // of them. Most entries with a second tag restart the game on the win, so that clicks left
    // waiting would spoil the new round.
    const Win wins[] = {
        {words, "wst", {"hint_letter", "hint_word"}},
        {{"digitz",
          R"(<obj id="1" type="digitz" x="100" y="100" cols="3" rows="3" cell_size="40" field_busy="0" game_add_good="0"
              game_add_bad="0" num_needed_2048="8">%s<game_value_reached_state obj="1" st="restart"/></obj>)",
          {cells({{2, 2}}), cells({{1, 0}})},
          {4, 0, 0, 0, 0, 0, 2, 0, 4}},
         "game_value_reached_state",
         {"undo", "mix"}},
        {{"dragbox",
          R"(<obj id="1" type="dragbox" x="100" y="100" cols="6" rows="3" field_w="240" field_h="120" tmPreIn="0"
              tmIn="50" cell_layout="0|0|1,1,0,1,0">%s<nst obj="1" st="init"/></obj>)",
          {cells({{3, 2}, {2, 2}, {1, 2}})}},
         "nst",
         {"undo", "delay_hint"}},
        {{"jigsaw",
          R"(<obj id="1" type="puzzle" x="300" y="300" res="20" load="0" tmSwp="200" cols="2" rows="1" state="mix">%s
              <nst obj="1" st="mix"/></obj>)",
          {{{240, 300}}, {{360, 300}}}},
         "nst",
         {"scale", "swap", "hint"}},
        {{"memo",
          R"(<obj id="1" type="memory" x="200" y="120" rows="1" cols="2" tmOpen="0" tmOpening="150" tmClosing="150">
              <memoClassicPars bg="1" pict0="2"/>%s<winChgSt obj="1" st="beg"/></obj>)",
          {{{180, 120}}, {{220, 120}}}},
         "winChgSt",
         {"hint", "match_pair"}},
        {{"2048",
          R"(<obj id="1" type="twentyfourtyeight" x="100" y="100" cols="2" rows="2" cell_res="1" state="create_items"
              value_to_reach="4">%s</obj>)",
          {{{200, 200}, {350, 200}}}},
         "game_value_reached_state",
         {"undo", "mix", "skip"}},
        {{"gemslider",
          R"(<obj id="9" type="image" x="300" y="300"><obj id="1" type="gemslider" res="1" color_1_res="2"
              level_file="gems.xml">%s</obj></obj>)",
          {{{200, 260}}},
          {},
          {{"gems.xml", R"(<a><level id="0" scols="4" srows="4" steps_to_drop="99"><field>100 100 100 100
              100 100 110 110 100 100 100 100 100 100 100 100</field></level></a>)"}}},
         "game_won_state",
         {"mix_field", "spray"}},
        {{"jewels",
          R"(<obj id="1" type="bejewelled" x="100" y="100" w="240" h="120" cols="6" rows="3" tmRot="150" tmMov="150"
              tmDel="150" override_goal="1" goalTokens="0,0,0,0,0,3">%s</obj>)",
          {cells({{4, 1}, {4, 2}})},
          {0, 1, 2, 3, 4, 5, 1, 2, 3, 4, 5, 0, 2, 3, 5, 5, 1, 5}},
         "nst",
         {}}};
    for (const Win& win : wins) {
        const std::string calm = play(win, [](Rig&) {});
        // Makes sure that the undisturbed play wins, and just once, before anything is compared
        // with it.
        EXPECT_THAT(calm, StartsWith("won 1: "));
        // The winning gestures themselves are repeated every 40 ms, which must neither win again
        // nor move anything in the next round.
        EXPECT_EQ(play(win, [&](Rig& rig) { makeMoves(rig, win.move, 0); }), calm) << win.move.game;
        // Jewels has no buttons, so for it the repeated gestures are the whole test.
        for (const char* button : win.buttons)
            EXPECT_EQ(play(win, [&](Rig& rig) { rig.object(1).state(button); }), calm)
                << win.move.game << " " << button;
    }
}

} // namespace
} // namespace tessarine::viewer
