/*
 * Checks a memory card game, from the parser for card positions, the level loader and the dealing
 * of cards up to whole games played in a scene. MemoRig writes a level, shows the game and finds
 * cards by asking the game for its own card list, so the tests need not know how the cards were
 * dealt. Its helpers click a card and wait for the turn to settle, after which the tests read
 * counters, indicators, stored player values and drawn pictures. The waits have to outlast the
 * opening and closing times set in begin(), or a check would see a card still moving.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/minigames/MiniGameRig.h"
#include "viewer/games/memory/GMemoFieldPosParser.h"
#include "viewer/games/memory/GMemory.h"
#include "viewer/games/memory/rules/Deal.h"
#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer {
namespace {

using namespace memo;
using namespace test;
using namespace testing;

TEST(MemoPositions, KeepThePointsBeforeAnError) {
    // A point is kept once a comma or the end of the text follows it. So "(1,2)," keeps its point
    // and fails at offset 6, where the next one is missing, while "(1,2)(3,4)" fails at 5 and
    // keeps none. In "(10 20)" the error lies at the 2, where a comma is due.
    const struct {
        const char* text;
        std::vector<GVec2f> points;
        std::optional<std::size_t> error;
    } cases[] = {{" (10, 20) ,(-5.5,3)", {{10, 20}, {-5.5, 3}}, {}},
                 {"(10 20)", {}, 4},
                 {"(1,2),", {{1, 2}}, 6},
                 {"(1,2)(3,4)", {}, 5},
                 {"", {}, 0}};
    for (const auto& each : cases) {
        const GMemoFieldPosParser parser(each.text);
        EXPECT_EQ(parser.points(), each.points) << each.text;
        EXPECT_EQ(parser.errorOffset(), each.error) << each.text;
    }
}

TEST(MemoLevel, TakesItsRuleAndTheFirstShapeThatHasAText) {
    const TemporaryFolder folder;
    folder.write("memo.xml", R"(<a><level id="0"><field> </field></level>
        <level id="1" rows="1" cols="4" clipImgs="2" frames="3" turns="9"><field>1,A0 1</field><field_pos>(1,2)</field_pos>
            <rules><rule id="-1" turns="1"/><rule id="2" turns="5" clipImgs="7" frames="99"/></rules></level></a>)");
    const auto load = [&](int id, int preset) {
        return MemoLevel::Load({folder.path().string() + "/", "memo.xml", id, preset},
                               [](int image) { return 10 * image; });
    };
    // The blank field text of level 0 does not count as a shape, so 12 cards come up by default.
    EXPECT_EQ(load(0, -1).cardCount(), 12);
    EXPECT_EQ(load(0, -1).time, -1);
    // Four places of 40 with gaps of 10 take 50 each. They start at -100 + 20 = -80, and the
    // fourth lies at -80 + 150 = 70. The field text is used although field_pos, rows and cols are
    // given too, and just its first and last places hold a card.
    EXPECT_THAT(load(1, -1).layOut({40, 40}, {10, 0}), ElementsAre(GVec2f{-80, 0}, GVec2f{70, 0}));
    // A preset of -1 asks for no rule, so the rule with id -1 must not apply, and the unknown
    // preset 3 leaves the level's own values. Rule 2 asks for 99 frames of image 7, which has 10 *
    // 7 = 70, so 70 is the limit.
    EXPECT_EQ(std::pair(load(1, -1).turns, load(1, 3).frames), std::pair(9, 3));
    EXPECT_EQ(std::pair(load(1, 2).turns, load(1, 2).frames), std::pair(5, 70));
}

TEST(MemoDeal, GivesEveryCardItsPartnerWhateverIsAskedFor) {
    Random random;
    for (const int frames : {-1, 2, 99}) {
        for (const bool duplicates : {false, true}) {
            // Of the four fakes one is dealt: the second asks for a place already taken, and -1
            // and 14 lie outside places 0 to 13. One more place stays empty because its card would
            // have no partner, which leaves 13 cards.
            const MemoLevel level{.frames = frames,
                                  .duplicates = duplicates,
                                  .pictures = 1,
                                  .keys = 2,
                                  .fakes = {{3, 0}, {3, 1}, {-1, 2}, {14, 3}}};
            const std::vector<Card> cards = dealGroups(
                level, std::vector<GVec2f>(14), {{}, {}}, {.withKeys = true}, [](int) { return 4; }, random);
            EXPECT_EQ(cards.size(), 13);
            EXPECT_EQ(std::ranges::count(cards, true, &Card::fake), 1);
            // Keys count +1 and pictures -1 per frame, so 0 means that they match up. Frame 0 is
            // the one on the fake and must not turn up among the pairs. There may be no more
            // different frames than asked for, with 1 allowed when -1 is given.
            std::map<int, int> keysLessPictures;
            for (const Card& card : cards) {
                if (card.hasPartner())
                    keysLessPictures[card.frame] += card.image == 2 ? 1 : -1;
            }
            EXPECT_THAT(keysLessPictures, AllOf(Each(Pair(Ne(0), 0)), SizeIs(Le(std::max(frames, 1)))));
        }
    }
}

/// The game lies at (400, 300) and is scaled by 2.
struct MemoRig : MiniGameRig {
    static constexpr const char* kAnna = R"(<player key="anna" name="Anna" counter="60" indicator="2"/>)";

    // A level string that ends in ">" brings its own size. Any other gets two rows of three
    // places. Objects 50 and 51 count wins and losses, and counter 62 shows the classic score.
    void begin(const std::string& attributes, const std::string& groups = {},
               const std::string& level = "<level id='0'") {
        project.write("memo.xml", "<levels>" + level +
                                      (level.ends_with('>') ? "" : " rows='2' cols='3' clipBgs='1' clipImgs='2'>") +
                                      "</level></levels>");
        show(R"(<obj id="2" type="machine"><st id="inactive"/><st id="active"/></obj>
            <obj id="3" type="machine"><st id="inactive"/><st id="active"/></obj>
            <obj id="1" type="memory" x="400" y="300" sx="2" sy="2" lvlfile="memo.xml" tmOpen="0" tmOpening="40" tmClosing="40"
                 hint_open="40" hint_dif="40" hint_show="40" hint_close="40" battle="40" )" +
             attributes + ">" + groups + R"(<memoClassicPars scCnt="62"/><winChgSt obj="50" st="count"/>
            <loseChgSt obj="51" st="count"/></obj>)");
        step();
    }
    std::span<const Card> cards() { return object<GMemory>(1).cards(); }
    // Throws when nothing matches, so that a test stops there and does not go on with a reference
    // past the end.
    const Card& first(const std::function<bool(const Card&)>& test) {
        const auto found = std::ranges::find_if(cards(), test);
        if (found == cards().end())
            throw std::runtime_error("there is no such card");
        return *found;
    }
    const Card& closed() {
        return first([](const Card& card) { return card.isClosed() && !card.fake; });
    }
    // A card is 80 pixels wide on the screen, so 38 from its centre is just inside the lower right
    // corner and tries the scaled hit area too. The 200 outlasts opening and closing at 40 each.
    // The card is returned by reference and so shows its state after the click.
    const Card& touch(const Card& card) {
        clickAt(GVec2f{400, 300} + card.position * 2 + GVec2f{38, 38});
        step(200);
        return card;
    }
    // The first card is open by the time its partner is sought, so isClosed() keeps it from being
    // paired with itself.
    void findPair() {
        const Card& one = touch(closed());
        touch(first([&](const Card& card) { return card.isClosed() && card.pairsWith(one); }));
    }
    void missPair() {
        const Card& one = touch(closed());
        touch(first([&](const Card& card) { return card.isClosed() && !card.pairsWith(one); }));
    }
    void visitAnotherScreen() {
        for (const int screen : {kOtherScreenId, kScreenId}) {
            engine().navigation.nextScreenId = screen;
            step();
            if (!settle())
                throw std::runtime_error("the screen does not load");
        }
        step(200);
    }
    // Found cards that stay open are counted too, which is why many checks compare with
    // foundCards().
    long openCards() {
        return std::ranges::count_if(cards(), [](const Card& card) { return card.openness > 0; });
    }
    long foundCards() { return std::ranges::count(cards(), true, &Card::found); }
};

struct Memo : Test, MemoRig {};

TEST_F(Memo, PlayersTakeTurnsAndTheirPairsAreStored) {
    begin(R"(player_off_need="0" sndNode="7" sndNodeFail="8" sndWinGame="9")",
          kAnna + std::string(R"(<player key="off"/><player key="ben" name="Ben" counter="61" indicator="3"/>)"),
          "<level id='0' time='9500' turns='4'");
    EXPECT_EQ(battle().getParam("bltime") + " " + battle().getParam("strturns"), "9 4");
    EXPECT_EQ(stateOf(2) + stateOf(3), "activeinactive");
    missPair();
    EXPECT_EQ(openCards(), 0);
    EXPECT_EQ(stateOf(2) + stateOf(3) + object(1).getParam("active_player_name"), "inactiveactiveBen");
    // The turn passes after a pair as well as after a miss. Ben therefore finds the first and
    // third pair and Anna the second, which is the "21" after his name below.
    for (int i = 0; i < 3; ++i)
        findPair();
    tell("skip");
    tell("hint");
    step(500);
    EXPECT_EQ(stateOf(1), "end");
    EXPECT_EQ(fired(50), 1);
    EXPECT_EQ(counter(62), 30);
    EXPECT_EQ(battle().heard, "121212123");
    // The miss plays 8 and the first two pairs 7. The last pair is heard as the win's 9 alone.
    EXPECT_THAT(media.sounds.playedIds(), ElementsAre(8, 7, 7, 9));
    EXPECT_EQ(options().getPlayerStr("ben.name") + options().getPlayerStr("ben.counter") +
                  options().getPlayerStr("anna.counter"),
              "Ben21");
}

TEST_F(Memo, ALossEndsTheStep) {
    for (const char* limit : {R"(mod="1")", R"(mod="2")", R"(mod="2" snb="1")"}) {
        MemoRig game;
        // The pair takes two waits of 200 and the step adds 300, so 700 have passed against a
        // limit of 600. In the other two games the pair is the one turn allowed. The last touch
        // must not revive the lost game.
        game.begin(limit + std::string(R"( modvis="61")"), kAnna, "<level id='0' time='600' turns='1'");
        game.findPair();
        game.step(300);
        game.touch(game.closed());
        EXPECT_THAT((std::array{game.fired(50), game.fired(51), game.counter(61)}), ElementsAre(0, 1, 0)) << limit;
        EXPECT_EQ(game.object(1).getParam("hint_enable"), "0");
    }
}

TEST_F(Memo, ALevelWithoutALimitCannotRunOut) {
    // The level names neither time nor turns, and a missing limit must not be taken for one that
    // is used up.
    for (const char* limit : {R"(mod="1")", R"(mod="2")"}) {
        MemoRig game;
        game.begin(limit, kAnna);
        for (int i = 0; i < 3; ++i)
            game.findPair();
        game.step(300);
        EXPECT_EQ(std::pair(game.fired(50), game.fired(51)), std::pair(1, 0)) << limit;
    }
}

TEST_F(Memo, ALevelWithoutALimitShowsNothingOfTheLastOne) {
    begin(R"(mod="1" modvis="61")", {}, "<level id='0' rows='2' cols='3' clipBgs='1' clipImgs='2' time='60000'>");
    step(500);
    EXPECT_GT(counter(61), 50'000);
    project.write("memo.xml", "<levels><level id='0' rows='2' cols='3' clipBgs='1' clipImgs='2'/></levels>");
    tell("beg");
    step(500);
    EXPECT_EQ(counter(61), 0);
}

TEST_F(Memo, AClockThatIsSwitchedOffInPlayStands) {
    begin(R"(mod="1" modvis="60")", {}, "<level id='0' rows='1' cols='4' clipBgs='1' clipImgs='2' time='3000'>");
    // init() makes the running game take up the changed mod. The 5000 below then goes well past
    // the level's 3000.
    object(1).setParam("mod", "0");
    object(1).init();
    step(5000);
    EXPECT_EQ(fired(51), 0);
}

TEST_F(Memo, WithoutALimitLeavesItsClockToOtherGames) {
    // Timer 4 runs by itself and is also named as the display. A game without a limit must neither
    // set nor stop it, so it reads the full 5000.
    begin(R"(modvis="4")", R"(<obj id="4" type="timer" state="run"/>)");
    tell("skip");
    step(5000);
    EXPECT_EQ(stateOf(1), "end");
    EXPECT_EQ(object<GTimer>(4).value(), 5000);
}

TEST_F(Memo, AnotherPictureSetIsAtHandWhenAScriptChoosesIt) {
    begin("");
    object(1).params().setValueInt("memoClassicPars.pict3", 20);
    ResourceLists lists;
    object(1).getResources(lists);
    EXPECT_THAT(lists.video, Contains(20));
    media.addImage(20, 40, 40);
    tell("beg");
    EXPECT_EQ(media.images.findImage(20, 0)->vramUses, 1) << "it is loaded at once";
}

TEST_F(Memo, HintsAndTheSkipAlsoWorkWithACardOpenAndNeverPickAFake) {
    begin("", kAnna + std::string(R"(<bonus bonusType="1"/>)"),
          "<level id='0' rows='3' cols='4' clipBgs='1' clipImgs='2'><fakes><fake pos='0' frame='11'/></fakes>");
    // Returns the highest number of open cards not yet found while the action runs, looking once
    // per step. At the end no card but the found ones may be open.
    const auto mostOpenDuring = [&](const char* hint) {
        tell(hint);
        long most = 0;
        for (int i = 0; i < 30; ++i, step())
            most = std::max(most, openCards() - foundCards());
        EXPECT_EQ(openCards(), foundCards()) << hint;
        return most;
    };
    for (const bool withOpenCard : {false, true}) {
        for (const char* hint : {"hint", "hint_show_field", "match_pair"}) {
            // Twelve places less the fake leave 11, with the bonus card among them.
            const long unfound = 11 - foundCards();
            if (withOpenCard)
                touch(closed());
            EXPECT_EQ(mostOpenDuring(hint), hint == std::string("hint_show_field") ? unfound : 2) << hint;
        }
    }
    touch(cards()[0]);
    EXPECT_EQ(mostOpenDuring("match_pair"), 3);
    EXPECT_EQ(std::pair(foundCards(), counter(60)), std::pair(6L, 3));
    EXPECT_EQ(object(60).getParam("val"), "3") << "what a script finds";
    touch(cards()[0]);
    touch(first([](const Card& card) { return card.bonus.has_value(); }));
    // The bonus card counts as found and opens a pair, so 6 + 1 + 2 = 9, while the counter gains
    // one point for the pair.
    EXPECT_EQ(std::pair(foundCards(), counter(60)), std::pair(9L, 4));
    EXPECT_FALSE(cards()[0].found);
    touch(closed());
    tell("pause");
    tell("skip");
    step(200);
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Memo, ASkipDuringAHintWaitsAndDoesNotBeginTheGameAgain) {
    begin(R"(snb="2")");
    findPair();
    tell("hint");
    tell("skip");
    step(600);
    // The 10 is the pair found by hand, so the cards that the skip opens score nothing.
    EXPECT_EQ(std::pair(fired(50), counter(62)), std::pair(1, 10));
    EXPECT_THAT(quadsOf(1), Each(Field(&DrawnQuad::frame, 1)));
}

TEST_F(Memo, BonusCardsOpenAGroupOrGiveAnotherMove) {
    begin("",
          kAnna +
              std::string(
                  R"(<player indicator="3"/><bonus bonusType="1"/><bonus bonusType="2"/><bonus/><bonus need="0"/>)"),
          "<level id='0' rows='3' cols='3' clipBgs='1' clipImgs='2' frames='1' >");
    const auto bonus = [&](int type) -> const Card& {
        return first([=](const Card& card) { return card.bonus == BonusType{type}; });
    };
    touch(bonus(2));
    touch(bonus(0));
    // With frames='1' the ordinary cards share one picture, so two touches make a pair without a
    // search for the partner.
    touch(closed());
    EXPECT_EQ(openCards(), 1);
    EXPECT_EQ(stateOf(2), "active");
    touch(closed());
    touch(bonus(1));
    EXPECT_EQ(foundCards(), 4);
    EXPECT_EQ(stateOf(3), "active");
}

TEST_F(Memo, ABonusCardClosesWithTheNextAttemptWhenNobodyTakesTurns) {
    begin(R"(snb="1")", R"(<bonus bonusType="2"/>)",
          "<level id='0' rows='3' cols='3' clipBgs='1' clipImgs='2' frames='4'>");
    touch(first([](const Card& card) { return card.bonus.has_value(); }));
    EXPECT_EQ(openCards(), 1);
    missPair();
    EXPECT_EQ(openCards(), 0);
}

TEST_F(Memo, TwoCardsOfOneSideAreAMismatch) {
    // Picture cards come from image 2 and key cards from image 3. With one frame they all show the
    // same, so missPair() takes two cards of one side, and a pair is one of each.
    begin("", R"(<memoClassicPars subType="1"/>)",
          "<level id='0' rows='2' cols='2' clipBgs='1' clipImgs='2' clipKeys='3' frames='1'>");
    missPair();
    EXPECT_EQ(openCards(), 0);
    findPair();
    EXPECT_EQ(quadsOf(2).size() + quadsOf(3).size(), 2);
}

TEST_F(Memo, TheComputerAlwaysPlaysOn) {
    for (const char* computer :
         {R"(pltime="0" plmemo="0" probability="1")", R"(pltime="30" plmemo="-3" probability="0")", R"(pltime="1")"}) {
        MemoRig game;
        game.begin(
            "", formatText(R"(<player pltype="1" counter="60" %s/><bonus bonusType="1"/>)", computer),
            "<level id='0' rows='2' cols='4' clipBgs='1' clipImgs='2'><fakes><fake pos='0' frame='11'/></fakes>");
        // A hint in the computer's turn must not help it. The cap of 3000 frames of 50 ends the
        // test if the computer ever stops playing.
        game.tell("match_pair");
        for (int i = 0; i < 3000 && game.fired(50) == 0; ++i)
            game.frame(50);
        EXPECT_EQ(std::pair(game.fired(50), game.counter(60)), std::pair(1, 3)) << computer;
    }
}

TEST_F(Memo, GroupsOfThreeCanBeFoundHintedAndWonByTheComputer) {
    const std::string level = "<level id='0' rows='2' cols='5' clipBgs='1' clipImgs='2'>";
    begin(R"(targetNum="3")", {}, level);
    ASSERT_EQ(cards().size(), 9) << "a card that is left over is left out";
    const Card& one = touch(closed());
    for (int i = 0; i < 2; ++i)
        touch(first([&](const Card& card) { return card.isClosed() && card.pairsWith(one); }));
    EXPECT_EQ(foundCards(), 3);
    // One card is open when the hint comes, and the hint must complete its group with the two
    // partners, which gives 6. The second call finds the last group.
    touch(closed());
    tell("match_pair");
    step(600);
    EXPECT_EQ(foundCards(), 6);
    tell("match_pair");
    step(600);
    EXPECT_EQ(fired(50), 1);

    MemoRig computer;
    computer.begin(R"(targetNum="3")", R"(<player pltype="1" pltime="30" plmemo="0" probability="1"/>)", level);
    for (int i = 0; i < 3000 && computer.fired(50) == 0; ++i)
        computer.frame(50);
    EXPECT_EQ(computer.fired(50), 1);
}

TEST_F(Memo, ATableTooSmallForOneGroupHoldsOneOfAllItsCards) {
    begin(R"(targetNum="9")");
    // Six cards cannot fill a group of nine, so they form one group of six, and any order of
    // touches completes it.
    for (int card = 0; card < 6; ++card)
        touch(closed());
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Memo, ASingleCardIsWonOnceItIsOpen) {
    begin("", "", "<level id='0' rows='1' cols='1' clipBgs='1' clipImgs='2'>");
    touch(closed());
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Memo, ANewGameIsNotPausedAndAHintHelpsNoComputer) {
    begin("", R"(<player pltype="1" pltime="30000" counter="60"/>)");
    EXPECT_EQ(object(1).getParam("hint_enable"), "0");
    tell("match_pair");
    step(600);
    EXPECT_EQ(std::pair(foundCards(), counter(60)), std::pair(0L, 0));

    MemoRig next;
    next.begin("");
    next.tell("pause");
    // Beginning again must lift the pause, or the clicks of findPair() would be ignored.
    next.tell("beg");
    next.step(100);
    next.findPair();
    EXPECT_EQ(next.foundCards(), 2);
}

TEST_F(Memo, ThePointerHasNoSayWhileTheComputerPlays) {
    begin("", kAnna + std::string(R"(<player pltype="1" pltime="30000" indicator="3"/>)"));
    missPair();
    EXPECT_EQ(stateOf(2) + stateOf(3), "inactiveactive");
    touch(closed());
    EXPECT_EQ(openCards(), 0);
    // How many frames the computer needs is not fixed, so the loop runs until the turn comes back,
    // 100 at the most. It may find a pair by luck, which is why the last check adds to
    // foundCards().
    for (int i = 0; i < 100 && stateOf(3) == "active"; ++i)
        frame(1000);
    EXPECT_EQ(stateOf(2) + stateOf(3), "activeinactive");
    touch(closed());
    EXPECT_EQ(openCards(), foundCards() + 1);
}

TEST_F(Memo, EachAnimationShowsItsSideOfAnOpeningCard) {
    // Three quarters open. A card is 80 pixels on the screen.
    const struct {
        int type;
        GVec2f face;
        int alpha;
        std::size_t backs;
    } cases[] = {{0, {60, 60}, 255, 6},
                 {1, {40, 80}, 255, 5},
                 {2, {80, 40}, 255, 5},
                 {3, {80, 80}, 191, 6},
                 {4, {92.5, 92.5}, 255, 5}};
    for (const auto& each : cases) {
        MemoRig game;
        game.begin(formatText(R"(animType="%d")", each.type));
        game.clickAt(GVec2f{400, 300} + game.closed().position * 2);
        // 30 of the 40 for opening is three quarters. Type 0 grows to 0.75 * 80 = 60. Types 1 and
        // 2 turn the card and show the face from the half on: (0.75 - 0.5) * 2 * 80 = 40. Type 3
        // fades to 0.75 * 255 = 191, rounded down, and type 4 is beyond its final 80 at this
        // moment. Types 0 and 3 still draw the sixth back.
        game.step(30);
        const DrawnQuad face = game.quadsOf(2).at(0);
        EXPECT_EQ((GVec2f{face.bounds.w, face.bounds.h}), each.face) << each.type;
        EXPECT_EQ(face.colors.topLeft.a, each.alpha);
        EXPECT_EQ(game.quadsOf(1).size(), each.backs) << each.type;
    }
}

TEST_F(Memo, ThePreviewShowsAllCardsOfABoardThatFitsItsBox) {
    begin(R"(preShowNeeded="1" autoSc="1" w="60" h="200")");
    step(1500);
    // Three columns in a width of 60 leave 20 units a card, which is 40 pixels at scale 2. The
    // height of 200 would allow more, so the width decides.
    EXPECT_THAT(quadsOf(2), AllOf(SizeIs(6), Each(Field(&DrawnQuad::bounds, Field(&GRectf::w, 40)))));
    // The pause must also hold up the preview: 2000 pass and no card closes.
    tell("pause");
    step(2000);
    EXPECT_EQ(openCards(), 6);
    tell("resume");
    step(1600);
    EXPECT_EQ(openCards(), 0);
}

TEST_F(Memo, FindOwnScoresRunsAndEndsAlsoWhenFoundCardsClose) {
    begin(R"(memoType="1" animType="1" snb="1")",
          kAnna + std::string(R"(<player counter="61"/><memoFindOwnPars bg="1" pict="2" pictNeutral="3"/>)"));
    EXPECT_EQ(quadsOf(1).front().bounds.centre(), (GVec2f{320, 260}));
    // Touches a card not yet found, chosen by its owner: 0 or 1 for a player, empty for a neutral
    // card.
    const auto open = [&](std::optional<std::size_t> owner) {
        return touch(first([=](const Card& card) { return !card.found && card.owner == owner; })).frame;
    };
    EXPECT_EQ(open(0), object(2).getParamInt("player_frame", -1));
    open(std::nullopt);
    open(0);
    EXPECT_EQ(std::pair(counter(60), counter(61)), std::pair(60, 10));
    open(1);
    open(1);
    EXPECT_EQ(std::pair(counter(60), counter(61)), std::pair(40, 30));
    EXPECT_EQ(fired(50), 1);
    EXPECT_EQ(options().getPlayerInt("anna.counter"), 40);
}

TEST_F(Memo, GoesOnAtTheNextVisitWhenItWasLeftInAPause) {
    begin("");
    tell("pause");
    visitAnotherScreen();
    findPair();
    EXPECT_EQ(foundCards(), 2);
}

TEST_F(Memo, KeptBetweenVisitsShowsWhatItHasShown) {
    begin(R"(memo="1" mod="2" modvis="61")", kAnna + std::string(R"(<player indicator="3"/>)"),
          "<level id='0' turns='4' rows='2' cols='3' clipBgs='1' clipImgs='2'>");
    findPair();
    const auto displays = [this] {
        return std::tuple(counter(60), counter(61), counter(62), stateOf(2), stateOf(3), foundCards());
    };
    const auto shown = displays();
    // One pair gives Anna 1 point and 10 in the classic score, and it uses one of the 4 turns.
    EXPECT_EQ(shown, std::tuple(1, 3, 10, "inactive", "active", 2));
    visitAnotherScreen();
    EXPECT_EQ(displays(), shown);
}

TEST_F(Memo, KeptBetweenVisitsBeginsAnewWhenOtherRulesAreAskedFor) {
    begin(R"(memo="1" mod="1")");
    for (const auto& [name, value] : {std::pair{"modtm", "10000"}, {"memoType", "1"}}) {
        findPair();
        EXPECT_EQ(foundCards(), 2);
        // The parameter has to change while the game is off the screen, so that the kept game
        // meets other rules when it comes back.
        ASSERT_TRUE(visit(*this, kOtherScreenId));
        object(1).giveParam(name, value);
        visitAnotherScreen();
        EXPECT_EQ(foundCards(), 0) << name;
    }
}

TEST(KeptMemo, StaysPausedOnlyWithAMenuThatIsKeptToo) {
    for (const auto& [asker, staysPaused] : {std::pair{R"("machine")", false},
                                             {R"("machine" memo="1")", true},
                                             {R"("checkbox" memo="1")", true},
                                             // They only open a menu.
                                             {R"("button" memo="1")", false},
                                             {R"("timer" memo="1")", false}}) {
        MemoRig game;
        game.begin(R"(memo="1")", formatText(R"(<obj id="4" type=%s/>)", asker));
        // The pause is asked for by object 4. A menu that is kept will still be there to resume
        // the game, but without one the game would stand still for good, so it has to go on by
        // itself.
        game.object(1).state("pause", &game.object(4));
        game.visitAnotherScreen();
        game.findPair();
        EXPECT_EQ(game.foundCards(), staysPaused ? 0 : 2) << asker;
    }
}

TEST(KeptMemo, CountsOnWhereverATurnWasLeft) {
    // Opening takes 40, so leaving after 0 to 60 meets the second card before, during and after
    // its opening. The pair must be counted once in all of these cases.
    for (int left = 0; left <= 60; left += 5) {
        MemoRig game;
        game.begin(R"(memo="1")", MemoRig::kAnna);
        game.findPair();
        const Card& one = game.touch(game.closed());
        const Card& other = game.first([&](const Card& card) { return card.isClosed() && card.pairsWith(one); });
        game.clickAt(GVec2f{400, 300} + other.position * 2);
        game.step(left);
        game.visitAnotherScreen();
        game.step(200);
        EXPECT_EQ(game.counter(60), 2) << left;
    }
}

TEST_F(Memo, CopyShowsAPatternForEachIteration) {
    begin(R"(memoType="2")",
          R"(<memoCopyPars imgs0="1" imgs1="2" imgs2="3" bgs="4" emptyArray="2" numIters="2" preShowTm="1000"/>)");
    step(200);
    // The places are noted while the pattern is shown, as they have to be clicked after its 1000
    // are over.
    const std::vector<DrawnQuad> pattern = quadsOf(4);
    ASSERT_THAT(pattern, SizeIs(2));
    step(800);
    for (const DrawnQuad& target : pattern)
        clickAt(target.bounds.centre());
    step();
    EXPECT_THAT(quadsOf(2), SizeIs(2));
    step(1600);
    EXPECT_THAT(quadsOf(1), SizeIs(6));
    touch(first([](const Card& card) { return !card.owner; }));
    EXPECT_THAT(quadsOf(3), SizeIs(1));
    EXPECT_EQ(fired(50), 0);
    step(1000);
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Memo, AWinGroupMayBeginTheNextGame) {
    // The win group starts a new game from inside the end of the old one. That end must not run on
    // and overwrite the new state.
    begin("", R"(<winChgSt obj="1" st="beg"/>)");
    tell("skip");
    step(200);
    EXPECT_EQ(stateOf(1), "run");
    EXPECT_EQ(std::pair(fired(50), foundCards()), std::pair(1, 0L));
}

TEST_F(Memo, IsWonOnceThoughAWinGroupClosesIt) {
    begin("", R"(<winChgSt obj="1" st="close"/>)");
    tell("skip");
    step(200);
    EXPECT_EQ(std::pair(fired(50), stateOf(1)), std::pair(1, std::string("end")));
}

TEST_F(Memo, WithoutItsLevelItIsNeverWon) {
    begin(R"(lvlnum="4")");
    // With no cards there is nothing left to find, and this must not pass for a win.
    for (const char* state : {"skip", "match_pair", "close"}) {
        tell(state);
        step(300);
    }
    EXPECT_TRUE(logged("GMemoSettings::Load level[4] not found"));
    EXPECT_EQ(fired(50), 0);
}

TEST_F(Memo, SurvivesAnyStateAtAnyTime) {
    begin(R"(snb="2" animType="4" osc_time="30")",
          kAnna + std::string(R"(<player pltype="1" pltime="50"/><bonus bonusType="1"/>
        <memoFindOwnPars bg="1"/><memoCopyPars imgs0="1" preShowTm="50"/><winChgSt obj="1" st="beg"/>)"));
    // All three types play with a win group that begins the game anew. The area is the table
    // itself: 3 * 80 = 240 by 2 * 80 = 160, centred on (400, 300).
    for (const char* type : {"0", "1", "2"}) {
        object(1).setParam("memoType", type);
        misuse({280, 220, 240, 160});
    }
}

} // namespace
} // namespace tessarine::viewer
