/*
 * Checks the word game from its parts up to the whole: building grids from fields and texts,
 * drawing words, scoring exchanges and bending the path of a flying letter, then the game object
 * on a screen. The `Words` fixture writes the library, scores and level, shows the game, and finds
 * letters on the screen through its field. Moves are made by presses, drags or hint states and
 * finish after a short flight, so a test steps before it reads the result. Counter 60 holds the
 * moves left and 61 the score, while 50 and 51 count wins and losses.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/minigames/MiniGameRig.h"
#include "viewer/games/words/GWords.h"
#include "viewer/games/words/WordField.h"
#include "viewer/games/words/rules/GridBuilder.h"

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using namespace words;

/// Each word as "type@col,row", with its clues and "_" for the other letters.
std::string describe(const std::optional<WordGrid>& grid) {
    std::string text;
    // A grid that could not be built has no words and gives an empty text, which is how the tables
    // below write a failure.
    for (const Word& word : grid ? grid->words : std::vector<Word>()) {
        // `first` is an index into the letters of the grid, and the cell of that letter is where
        // the word starts.
        const GridPos start = grid->letters[word.first].cell;
        text += formatText("%s%d@%d,%d:", text.empty() ? "" : " ", word.type, start.col, start.row);
        for (const Letter& letter : grid->lettersOf(word))
            appendUtf8(text, letter.fixed ? letter.character : U'_');
    }
    return text;
}

TEST(WordGrids, RunsOfAFieldBecomeWordsWithClues) {
    // In "0333033" the zeros separate a run of three from a run of two, starting at columns 1 and
    // 5. In the 3 by 3 field the row and the column of ones both start at 0,0 and become two words
    // of the same type. The digit A stands for type 10.
    const struct {
        int cols, rows;
        const char* field;
        const char* words;
    } cases[] = {{7, 1, "0333033", "3@1,0:_о_ 3@5,0:д_"},
                 {4, 1, "0330", ""},
                 {3, 3, "111 1,0,0 1", "1@0,0:_о_ 1@0,0:_о_"},
                 {7, 2, "AAAAAAA 2222220", "10@0,0:a_c_e_g 2@0,1:a_c__f"},
                 {4, 1, "9999", "9@0,0:____"},
                 {5, 1, "11111", ""}};
    // There is one word of each length, so the result is certain in spite of the random draw. None
    // has five letters, which is why the run "11111" yields no grid.
    const WordLibrary library("кот\tда\nabcd abcdef  abcdefg");
    Random random;
    for (const auto& each : cases) {
        CellGrid<int> field(each.cols, each.rows);
        readDigitGrid(each.field, field);
        EXPECT_EQ(describe(buildField(field, {{9, {.hasNoClues = true}}}, library, random)), each.words);
    }
}

// The middle letter of a three-letter word is its clue. Three of the five words have an a there,
// so the three chosen must be "dog", "pin" and one of those, or two clues would be the same.
TEST(WordGrids, TargetsDifferInTheirCluesAndNoLetterStartsInPlace) {
    Random random;
    for (int i = 0; i < 20; ++i) {
        CellGrid<int> field(3, 3);
        readDigitGrid("111 222 333", field);
        const auto grid = buildField(field, {}, WordLibrary("cat bar ham dog pin"), random);
        std::u32string clues;
        for (const Letter& letter : grid->letters) {
            // A letter is in its place at the start exactly when it is a clue. A loose one that
            // was already correct would fail here.
            EXPECT_EQ(letter.isCorrect(), letter.fixed);
            clues += letter.fixed ? std::u32string(1, letter.target) : U"";
        }
        EXPECT_THAT(clues, UnorderedElementsAre('a', 'o', 'i'));
    }
}

// The second argument steers the shape of the layout, and the words get the types 1, 2, 3 in the
// order of the text.
TEST(WordGrids, ATextIsLaidOutInCentredLinesNearItsRatio) {
    Random random;
    EXPECT_EQ(describe(layoutText("ab cd ef", 1, random)), "1@0,0:a_ 2@0,1:c_ 3@0,2:e_");
    // At 0.5 two words share the first line, which is then 5 cells wide with the gap. The third, 2
    // wide, is centred under it at (5 - 2) / 2 = 1, rounded down.
    EXPECT_EQ(describe(layoutText("ab \r\ncd\tef", 0.5F, random)), "1@0,0:a_ 2@3,0:c_ 3@1,1:e_");
    // No-break and ideographic spaces also separate words.
    EXPECT_EQ(describe(layoutText("ab\u00A0cd\u202Fef", 1, random)), "1@0,0:a_ 2@0,1:c_ 3@0,2:e_");
    EXPECT_EQ(describe(layoutText("ab\u3000cd", 1, random)), "1@0,0:a_ 2@0,1:c_");
    EXPECT_EQ(describe(layoutText("я", 1, random)), "1@0,0:я");
    // The Arabic word starts at column 1 and runs to the left, while the number below starts at
    // column 0 and runs to the right.
    EXPECT_EQ(describe(layoutText("\u0627\u0628 25", 1, random)), "1@1,0:\u0627_ 2@0,1:2_");
    EXPECT_FALSE(layoutText("  ", 1, random));
}

// These words repeat letters, so a shuffle can easily spell one of them again. The fixed seeds
// make a failure repeatable.
TEST(WordGrids, AWordIsNeverSolvedThatCanStandOtherwise) {
    for (std::uint32_t seed = 0; seed < 100; ++seed) {
        Random random;
        random.seed(seed);
        for (const char* text : {"evening", "letter", "banana", "coffee letter"}) {
            const auto grid = layoutText(text, 1, random);
            for (const Word& word : grid->words)
                EXPECT_FALSE(std::ranges::all_of(grid->lettersOf(word), &Letter::isCorrect)) << text << ' ' << seed;
        }
    }
}

// The first 40,000 words are alike and the second 40,000 differ from them. A draw that reached no
// further than 32,767 would find the first kind alone, whereas 50 even draws practically always
// find both.
TEST(WordLibrary, EveryWordOfALargeOneCanBeDrawn) {
    std::string text;
    for (int i = 0; i < 80'000; ++i)
        text += i < 40'000 ? "ab " : "cd ";
    const WordLibrary library(text);
    Random random;
    std::set<std::u32string> drawn;
    for (int i = 0; i < 50; ++i)
        drawn.insert(library.pick(2, random));
    EXPECT_THAT(drawn, SizeIs(2));
}

TEST(WordRules, ChainsAndCombosRaiseTheScore) {
    // Words of two letters, "ab", "cd" and so on, whose second letters have been dealt as given.
    const auto play = [](std::u32string_view dealt, const std::vector<WordRules::Exchange>& moves) {
        WordGrid grid;
        // Word n owns the letters 2n and 2n + 1, with the targets 'a' + 2n and 'b' + 2n. The
        // second letter is then replaced by the one dealt.
        for (char32_t word = 0; word < dealt.size(); ++word) {
            grid.addWord(1, {}, kStepRight, 2);
            grid.setTarget(grid.words.back(), std::u32string{U'a' + 2 * word, U'b' + 2 * word});
            grid.letters.back().character = dealt[word];
        }
        WordRules rules(grid, {.combo = 2000, .chainFactor = 1.5F}, -1);
        for (const auto& [one, other] : moves) {
            // The moves name words, and 2 * word + 1 is the second letter of that word. The words
            // are checked after each exchange, because a chain depends on what the previous one
            // solved.
            rules.swapLetters(2 * one + 1, 2 * other + 1, true);
            rules.checkWords();
        }
        return std::pair(rules.score(), rules.stars());
    };
    // One exchange solves both words: 200 for the first, 200 * 1.5 = 300 for the second, and 2000
    // for the combo.
    EXPECT_EQ(play(U"db", {{0, 1}}), std::pair(200 + 300 + 2000, 3));
    // Each exchange solves one word. The second follows directly on the first and earns 300, but
    // there is no combo.
    EXPECT_EQ(play(U"dfhjb", {{0, 4}, {1, 4}}), std::pair(200 + 300, 1));
    // The middle exchange solves nothing and breaks the chain, so the next word is worth 200
    // again. The last one solves two at once, adding 300 and the combo.
    EXPECT_EQ(play(U"dfhjb", {{0, 4}, {1, 3}, {2, 3}}), std::pair(200 + 200 + 300 + 2000, 3));
}

TEST(SwapPath, IsStretchedAndTurnedOntoTheFlight) {
    const RecordingEngineLog log;
    const auto keyOf = [](const char* key) {
        GData machine;
        machine.setValue("st.id", "swap");
        machine.setValue("st.spline.key", key);
        return parseFloatList(SwapPath(machine).between({10, 10}, {10, 210}));
    };
    // The path is 100 wide and the flight 200 long, a scale of 2. The middle point lies halfway
    // along and 20 to the side, so it lands at y 110 and 40 beside the line, at x 50. The last
    // point becomes the exact end, whatever its own height.
    EXPECT_THAT(keyOf("5,5,55,-15,105,9"), ElementsAre(10, 10, 50, 110, 10, 210));
    EXPECT_THAT(log.text, Not(HasSubstr("newLetter")));
    // A path whose ends have the same x has no width to stretch. The flight is then a straight
    // line, and a message is logged.
    EXPECT_THAT(keyOf("5,5,5,80"), ElementsAre(10, 10, 10, 210));
    EXPECT_THAT(log.text, HasSubstr("newLetter"));
}

/// Three words of four letters in cells of 50, around (400, 300).
struct Words : Test, MiniGameRig {
    // `levelAttributes` go into the opening tag of the level, `groups` into the game and
    // `levelChildren` behind the level's user data. The files are written before `show`, which
    // needs them.
    void begin(const std::string& levelAttributes, const std::string& groups = {},
               const std::string& levelChildren = {}) {
        project.write("lib.xml", "<lib>мост рука зима</lib>");
        project.write("scores.xml", R"(<s comboScore="5"><word id="4" score="10"/><word id="40" score="1"/></s>)");
        project.write("words.xml", R"(<a><level id="1" w="4" h="3" time="30" )" + levelAttributes +
                                       R"(><field>1111 2222 3333</field><user_data prize="cup"/>)" + levelChildren +
                                       "</level></a>");
        // Machine 2 is the pattern for the letters, and its swap takes 100 ms. Of the two
        // libraries `lib_tag` picks the one with tag 3, so the missing none.xml does no harm.
        show(R"(<obj id="2" type="machine" vis="0" x="7"><st id="init"/><st id="end"/><st id="drag"/>
                <st id="select"><wait tm="20" go="end"/></st><st id="unselect"><wait tm="20" go="end"/></st>
                <st id="swap"><spline key="0,0,50,20,100,0" tm="100" go="end"/></st></obj>
            <obj id="1" type="words" x="400" y="300" w="200" h="400" mletter="2" levels_file="words.xml" scores_file="scores.xml"
                 lib_tag="3" cell1="1" cell2="2" counter_moves="60" counter_score="61" battle="40" state="restart">
                <lib tag="0" path="none.xml"/><lib tag="3" path="lib.xml"/><wst obj="50" st="count"/><lst obj="51" st="count"/>)" +
             groups + "</obj>");
    }
    const WordField& field() { return *object<GWords>(1).field(); }
    // The field is 4 by 3 cells of 50, thus 200 by 150, and centred at (400, 300). Its upper left
    // corner is at (300, 225).
    GVec2f placeOf(LetterId letter) { return GVec2f{300, 225} + field().centreOf(letter); }
    long misplaced() { return std::ranges::count_if(field().rules().grid().letters, &Letter::isMisplaced); }
    // Needs a field with a misplaced letter, as the hint is used without a check.
    void makeGoodMove(bool byDragging) {
        const auto [one, other] = *field().rules().hintLetter();
        clickOrDrag(one, other, byDragging);
    }
    void clickOrDrag(LetterId one, LetterId other, bool byDragging) {
        if (byDragging) {
            press(placeOf(one).x, placeOf(one).y);
            dragTo(placeOf(other).x, placeOf(other).y);
            release(placeOf(other).x, placeOf(other).y);
        } else {
            clickAt(placeOf(one));
            clickAt(placeOf(other));
        }
        // Longer than the 100 ms flight, so the exchange has been made when the next line of a
        // test runs.
        step(300);
    }
    // Works on a copy of the rules, so that counting leaves the field as it is. It follows the
    // hints until there is none.
    int movesToSolve() {
        WordRules rules = field().rules();
        int moves = 0;
        for (auto pair = rules.hintLetter(); pair; pair = rules.hintLetter(), ++moves)
            rules.swapLetters(pair->first, pair->second, false);
        return moves;
    }
};

// The distance is measured from the right edge, first at a width of 800 and then at 1600. A
// restart lays the field out again and must not shift it.
TEST_F(Words, KeepTheirDistanceFromTheEdgeToWhichTheyArePinned) {
    begin("");
    object(1).alHor = Pin::End;
    const auto right = [this] { return object(1).localToScreen({object(1).w, 0}).x; };
    const float distance = 800 - right();
    const auto profile = std::make_shared<GData>("dev");
    profile->setAttr("auto", "1");
    game().player().settings.devices = {profile};
    game().resize(1600, 1200);
    EXPECT_EQ(1600 - right(), distance);
    tell("restart");
    step();
    EXPECT_EQ(1600 - right(), distance);
}

TEST_F(Words, AreSolvedByDragsAndPressesWithoutALimit) {
    begin("");
    EXPECT_EQ(quadsOf(1).front().bounds.centre(), (GVec2f{325, 250}));
    int moves = 0;
    // Even moves are drags and odd ones pairs of presses, so both ways are tried. The limit of 10
    // ends the loop if the hints do not lead to the solution.
    for (; moves < 10 && misplaced() > 0; ++moves)
        makeGoodMove(moves % 2 == 0);
    step(300);
    EXPECT_EQ(std::pair(fired(50), fired(51)), std::pair(1, 0));
    // The battle hears 1 and 2 for each move and a 3 after the winning one, so three moves give
    // "1212123", 2 * 3 + 1 characters.
    EXPECT_THAT(battle().heard, AllOf(EndsWith("123"), SizeIs(2 * moves + 1)));
    EXPECT_THAT(counter(61), AllOf(Ge(40), object(1).params().getValueInt("result.score")));
    // Joins three values into one check: the result 1, the prize from the level's user data, and
    // the level's 30 seconds as handed to the battle.
    EXPECT_EQ(object(1).getParam("result.result") + object(1).getParam("user_data.prize") + battle().getParam("bltime"),
              "1cup30");
    for (const auto& letter : media.fonts.drawn())
        EXPECT_EQ(letter.color, IGColor::fromRgb(0x333333));
    for (const char* player : {"Ann", "Bob"})
        options().addPlayer(player);
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(object(1).getParam("result.result"), "") << "Bob has yet to play";
}

TEST_F(Words, GoOnWhenAScriptSetsAParameterButThatOfTheirLevel) {
    begin(R"(moves="9")");
    makeGoodMove(true);
    // An unrelated parameter leaves the game at 8 moves after the first one. Setting `level_id`
    // starts the level anew with all 9, so it has to come second.
    for (const auto& [name, moves] : {std::pair{"vis", 8}, {"level_id", 9}}) {
        object(1).giveParam(name, "1");
        object(1).init();
        EXPECT_EQ(field().rules().moves(), moves) << name;
    }
}

TEST_F(Words, TheLastMoveLosesOnceUnlessItSolves) {
    begin(R"(moves="1")");
    EXPECT_EQ(counter(60), 1);
    makeGoodMove(true);
    // The single move is spent and the game lost, so this attempt must change nothing: one loss
    // and no moves below zero.
    makeGoodMove(false);
    EXPECT_THAT((std::array{fired(50), fired(51), counter(60)}), ElementsAre(0, 1, 0));
    EXPECT_EQ(battle().heard + object(1).getParam("result.result"), "12-1");

    tell("restart");
    EXPECT_EQ(object(1).position(), (GVec2f{300, 225}));
    // The hints cost no move and leave one exchange to do. The single move of the restarted level
    // then solves it and wins, although it is the last; the loss at 51 is the one from before.
    for (int hints = movesToSolve() - 1; hints > 0; --hints, step(300))
        tell("hint_letter");
    makeGoodMove(false);
    EXPECT_EQ(std::pair(fired(50), fired(51)), std::pair(1, 1));
}

TEST_F(Words, HintsCostNothingAndLettersFlyToTheirCells) {
    begin(R"(moves="5")");
    tell("hint_word");
    // Half of the 100 ms flight, so the letter is still on its way.
    step(50);
    EXPECT_NE(field().machine(1).position(), field().centreOf(1));
    step(300);
    EXPECT_EQ(field().machine(1).position(), field().centreOf(1));
    EXPECT_TRUE(field().rules().grid().words[0].solved);
    EXPECT_EQ(counter(60), 5);

    // Counts the letters drawn in black. Before `hint_correct` these include some that are in
    // their place; afterwards they are exactly the misplaced ones.
    const auto inTextColour = [&] {
        return std::ranges::count(media.fonts.drawn(), kBlack, &RecordingFonts::DrawnText::color);
    };
    tell("hint_letter");
    step(300);
    EXPECT_GT(inTextColour(), misplaced());
    tell("hint_correct");
    step();
    EXPECT_EQ(inTextColour(), misplaced());
}

// The hint arrives while two letters are flying. It has to wait and then be carried out, neither
// lost nor mixed with the move, so the solution is two exchanges nearer.
TEST_F(Words, AHintThatIsAskedForDuringAMoveFollowsIt) {
    begin("");
    const int moves = movesToSolve();
    const auto [one, other] = *field().rules().hintLetter();
    clickAt(placeOf(one));
    clickAt(placeOf(other));
    tell("hint_letter");
    step(1000);
    EXPECT_EQ(movesToSolve(), moves - 2);
}

TEST_F(Words, NobodyMovesAfterTheLastMoveWhileAHintWaits) {
    begin(R"(moves="1")");
    // A copy, because the exchange changes the letters of the grid itself.
    const std::vector<Letter> before = field().rules().grid().letters;
    // Letters 1 and 5 use up the only move. The presses on 2 and 6 follow during the flight and
    // must not start another, although a hint is still waiting.
    for (const LetterId letter : {1, 5, 2, 6})
        clickAt(placeOf(letter));
    tell("hint_correct");
    step(1000);
    const auto isMoved = [&](LetterId id) {
        return field().rules().grid().letters[id].character != before[id].character;
    };
    EXPECT_EQ((std::array{isMoved(1), isMoved(5), isMoved(2), isMoved(6)}), (std::array{true, true, false, false}));
    EXPECT_EQ(fired(51), 1);
}

TEST_F(Words, APauseHoldsAMoveUntilItIsResumed) {
    begin(R"(moves="5")");
    const auto [one, other] = *field().rules().hintLetter();
    clickAt(placeOf(one));
    clickAt(placeOf(other));
    // The pause comes within the 100 ms flight. The move is counted when the letters arrive, so
    // the counter still shows 5 after half a second of pause.
    step(60);
    tell("pause");
    tell("pause");
    step(500);
    EXPECT_EQ(counter(60), 5);
    tell("resume");
    step(300);
    // A second pause or resume has no effect. The held move and the next one together leave 3.
    tell("resume");
    makeGoodMove(true);
    EXPECT_EQ(counter(60), 3);
}

// A letter in the hand returns to its cell both when the game object is paused and when the whole
// program is. The release that comes during the pause must not drop it.
TEST_F(Words, APausePutsADraggedLetterBack) {
    begin(R"(moves="5")");
    const std::string before = drawnTexts();
    const auto [one, other] = *field().rules().hintLetter();
    for (const bool leavesGame : {false, true}) {
        press(placeOf(one).x, placeOf(one).y);
        step(50);
        dragTo(placeOf(other).x, placeOf(other).y);
        // Casting to void gives both branches the same type, which the conditional operator needs.
        leavesGame ? game().onPause() : static_cast<void>(object(1).state("pause"));
        release(placeOf(other).x, placeOf(other).y);
        leavesGame ? game().onResume(true) : static_cast<void>(object(1).state("resume"));
        step(100);
        EXPECT_EQ(drawnTexts(), before);
    }
    makeGoodMove(false);
    EXPECT_EQ(counter(60), 4);
}

// The level's rule for word type 1 forbids exchanging letter 1 with letter 5 of the second word.
// It holds for presses and drags alike.
TEST_F(Words, ARefusedExchangeAndADropOutsideCountNothing) {
    begin(R"(moves="5")", {}, R"(<words><word type="1" swap="1"/></words>)");
    const std::string before = drawnTexts();
    clickOrDrag(1, 5, false);
    clickOrDrag(1, 5, true);
    // This pair could be exchanged, but the release at (10, 10) lies outside the field, so the
    // letter goes home and no move is counted.
    press(placeOf(5).x, placeOf(5).y);
    step(50);
    dragTo(placeOf(6).x, placeOf(6).y);
    release(10, 10);
    step(100);
    EXPECT_EQ(drawnTexts(), before);
    EXPECT_EQ(counter(60), 5);
}

TEST_F(Words, ALetterThatIsPutBackCostsNoMove) {
    begin(R"(moves="5")");
    const std::string before = drawnTexts();
    const GVec2f place = placeOf(5);
    press(place.x, place.y);
    step(50);
    dragTo(placeOf(6).x, placeOf(6).y);
    // Back over its own cell, 5 pixels from the centre. Having passed over another letter on the
    // way does not make it a move.
    dragTo(place.x + 5, place.y);
    release(place.x + 5, place.y);
    step(500);
    EXPECT_EQ(drawnTexts(), before);
    EXPECT_EQ(counter(60), 5);
}

TEST_F(Words, ALevelThatCannotBeBuiltFailsWithoutAResult) {
    begin("");
    const struct {
        const char* file;
        const char* content;
        const char* line;
    } cases[] = {{"lib.xml", "<lib>да</lib>", "can't start level_id: 1, levels_file: words.xml, lib_file: lib.xml"},
                 {"lib.xml", "<lib", "Can't load lib: "},
                 {"words.xml", R"(<a><level id="1"/></a>)", "GWords::Load() error: field is empty"},
                 {"words.xml", R"(<a><level id="1" txtID="5"/></a>)", "can't start"},
                 {"words.xml", "<a/>", "GWords::Load() level[1] not found"},
                 {"words.xml", "<!-- -->", "GWords::Load() not found root XML"},
                 {"words.xml", "<a", "GWords::Load() document.LoadFile error"}};
    // The files are not restored between the cases, so from the third one on the library stays
    // broken as well. Clearing the log ensures that the expected line comes from this restart.
    for (const auto& each : cases) {
        project.write(each.file, each.content);
        log.text.clear();
        tell("restart");
        step();
        EXPECT_TRUE(logged(each.line)) << each.line;
        EXPECT_EQ(drawnTexts(), "");
    }
    // A level that does not start is neither won nor lost, so no script waiting for an end is
    // triggered.
    EXPECT_EQ(fired(50) + fired(51), 0);
}

TEST_F(Words, SurviveAnyStateAtAnyTime) {
    // The win restarts the game and the loss clears it from within its own groups, which is the
    // hardest moment for either.
    begin(R"(moves="2")", R"(<wst obj="1" st="restart"/><lst obj="1" st="clear"/>)");
    // The field's rectangle with a margin of 10 on every side, so that some presses also fall just
    // outside.
    misuse({290, 215, 220, 170});
}

} // namespace
} // namespace tessarine::viewer
