/*
 * Checks that games keep their progress when the screen is left, begin anew once they have ended,
 * and leave presses beside them to other objects. A level from the shared table is loaded into a
 * scene with two tallies, played with random drags from a fixed seed, and compared before and
 * after a visit to another screen. The comparison uses the tokens of a board or else a hash of the
 * drawn picture. The last test plays a bubble shooter over many seeds and checks after each turn
 * that its goals can still be met.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/bubbles/ShooterRig.h"
#include "tests/viewer/games/every/Levels.h"
#include "tests/viewer/games/every/Long.h"
#include "tests/viewer/games/match3/BoardText.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/match3/board/GBoard.h"

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

const Level& levelOf(std::string_view name) {
    // Compares the text, not the pointers, since the name sought is a string_view. The name has to
    // be in the table, because the result is dereferenced at once.
    return *std::ranges::find(levels(), name, &Level::name);
}

/// A level among other objects, which lie beneath and above it.
struct Desk : SceneRig {
    // The commands in level.begin are not sent here, and there is no object 52. A test that needs
    // a round to begin has to pass a state attribute or a script.
    explicit Desk(const Level& level, const std::string& beneath = {}, const std::string& attributes = {},
                  const std::string& above = {}) {
        log.on = false;
        for (const auto& [name, text] : level.files)
            project.write(name, text);
        addImages(media);
        const std::string objects = level.objects;
        // Points just behind the opening of object 1, wherever it is nested, so that attributes
        // land in front of its id. They have to start with a space, and each level has to write
        // the id of its game as the first attribute.
        const std::size_t game = objects.find(R"(<obj id="1")") + std::string_view("<obj").size();
        load(tally(Level::kWon) + tally(Level::kLost) + beneath + objects.substr(0, game) + attributes +
                 objects.substr(game) + above,
             level.scene);
        step(1000);
    }
    /// What a return must not change: the tokens of a board, else the picture.
    std::string contents() {
        if (auto* board = object(1).as<match3::GBoard>())
            return numbersOf(board->board());
        // Other games have no board to read, so whatever they draw stands for their contents.
        return std::to_string(pictureHash());
    }

    void dragAnywhere(const GRectf& area, Random& dice) {
        // Braces evaluate from left to right, so x takes its random number before y with any
        // compiler, and a seed gives the same drags everywhere.
        const auto anywhere = [&] { return GVec2f{area.x + dice.unit() * area.w, area.y + dice.unit() * area.h}; };
        const GVec2f from = anywhere();
        const GVec2f to = anywhere();
        press(from.x, from.y);
        // Moves in quarters, since a game may need to see the way and not just its ends: from 80
        // to 280 it passes 130, 180 and 230.
        for (const float way : {0.25F, 0.5F, 0.75F, 1.0F})
            dragTo(std::lerp(from.x, to.x, way), std::lerp(from.y, to.y, way));
        release(to.x, to.y);
    }

private:
    std::size_t pictureHash() {
        // Draws without letting time pass. The flush has to come before the batches are read, or
        // the last vertices could be absent from them.
        frame(0);
        media.render.flush();
        std::string vertices = drawnTexts();
        for (const auto& batch : media.device.batches)
            vertices.append(reinterpret_cast<const char*>(batch.vertices.data()),
                            batch.vertices.size() * sizeof(Vertex));
        return std::hash<std::string>()(vertices);
    }
};

using Board = TestWithParam<const char*>;

TEST_P(Board, LeavesThePressesBesideItToWhateverLiesThere) {
    // Its cells end at 240.
    Desk desk(levelOf(GetParam()), SceneRig::tally(70) + R"(<obj id="71" type="button" res="1" x="262" y="160">
        <nst obj="70" st="count"/></obj>)");
    // The button is 40 wide around 262 and so begins at 242. The press at 250 hits it but lies
    // outside the cells, though still inside the 100 + 160 that the board declares.
    desk.click(250, 160);
    EXPECT_EQ(desk.object(70).x, 1);
}

INSTANTIATE_TEST_SUITE_P(Games, Board, Values("jewels", "collapse", "match", "match10"),
                         [](const auto& each) { return std::string(each.param); });

class KeptGame : public TestWithParam<const char*> {
protected:
    static std::string attributes() {
        std::string text = R"( memo="1")";
        // Turns what begins a round into the state attribute of the game; for digitz the text
        // becomes memo="1" state="restart". Commands to other objects are dropped. A level may
        // have only one command for object 1, or the attribute would appear twice.
        for (const Level::Command& command : levelOf(GetParam()).begin)
            text += command.object == 1 ? formatText(R"( state="%s")", command.state) : "";
        return text;
    }
    static std::string others() {
        std::string text = R"(<obj id="71" type="options"/>)";
        // At each visit.
        if (GetParam() == std::string_view("2048"))
            text += R"(<obj id="70" type="machine"><st id="go"><set obj="1" st="create_items"/></st></obj>)";
        return text;
    }

    // Declared before the desk, which is built from it; members are initialised in the order of
    // their declaration.
    const Level& level = levelOf(GetParam());
    Desk desk{level, {}, attributes(), others()};
    Random dice{3};
};

TEST_P(KeptGame, IsFoundAgainAsItWasLeft) {
    desk.engine().options()->addPlayer("Ann");
    const std::string fresh = desk.contents();
    // Until something has changed for good.
    std::string left = fresh;
    for (int tries = 0; tries < 200 && left == fresh; ++tries) {
        desk.dragAnywhere(level.area, dice);
        desk.step(3000);
        left = desk.contents();
    }
    // Without a change, finding the fresh game again would look like finding the kept one.
    ASSERT_NE(left, fresh);
    // The first way enters the same screen again, the second goes through another one.
    for (const int screen : {SceneRig::kScreenId, SceneRig::kOtherScreenId}) {
        ASSERT_TRUE(visit(desk, screen) && visit(desk, SceneRig::kScreenId));
        desk.step(6000);
        EXPECT_EQ(desk.contents(), left) << "by way of " << screen;
    }

    // What is kept belongs to a player, so Bob must not see the game that Ann left.
    desk.engine().options()->addPlayer("Bob");
    ASSERT_TRUE(revisit(desk));
    desk.step(6000);
    EXPECT_NE(desk.contents(), left) << "by another player";
}

INSTANTIATE_TEST_SUITE_P(Games, KeptGame,
                         Values("jewels", "collapse", "match", "match10", "gemslider", "firstshooter", "secondshooter",
                                "digitz", "patchwork", "dragbox", "pipes", "words", "2048", "memo"),
                         [](const auto& each) { return std::string(each.param); });

class EndedKeptGame : public KeptGame {
protected:
    void playToTheEnd() {
        const auto ends = [this] { return desk.object(Level::kWon).x + desk.object(Level::kLost).x; };
        // The tallies are compared with their value at the start, because a test may play several
        // rounds.
        const float before = ends();
        // At 50 ms a step this allows 5,000 seconds of play, with a drag every half second.
        for (m_steps = 0; m_steps < 100'000 && ends() == before; ++m_steps) {
            if (m_steps % 10 == 0)
                desk.dragAnywhere(level.area, dice);
            // Set before the step, so that a save made during it already holds this number.
            desk.engine().options()->setInt("steps", m_steps);
            desk.step(50);
        }
        ASSERT_NE(ends(), before);
    }

    int m_steps = 0;
};

TEST_P(EndedKeptGame, HasItsResultWrittenBeforeTheScreenIsLeft) {
    ASSERT_NO_FATAL_FAILURE(playToTheEnd());
    desk.step(3100);
    GData written;
    ASSERT_TRUE(written.load(desk.engine().host.userFolder() / GOptions::kFile, true));
    // The loop counts once more after the step that ended the game: if that was step 37, "steps"
    // is 37 and m_steps is 38. Equality shows that the file was written no earlier than the
    // ending.
    EXPECT_EQ(written.getInt("steps"), m_steps - 1);
}

TEST_P(EndedKeptGame, BeginsAnewOnTheNextVisit) {
    for (int round = 0; round < 3; ++round) {
        ASSERT_NO_FATAL_FAILURE(playToTheEnd());
        // While it may still celebrate, and has perhaps been stopped for what a script shows over it.
        if (round % 2 == 0 && desk.object(1).findStateName("pause"))
            desk.object(1).state("pause");
        ASSERT_TRUE(revisit(desk));
    }
}

INSTANTIATE_TEST_SUITE_P(Games, EndedKeptGame,
                         Values("jewels", "collapse", "match", "match10", "gemslider", "firstshooter", "secondshooter",
                                "digitz", "pipes", "words", "2048", "memo", "tapthebubble", "dragbox"),
                         [](const auto& each) { return std::string(each.param); });

TEST(AScript, BeginsAGameWhereverItLiesInTheTree) {
    for (const Level& level : levels()) {
        std::string commands;
        for (const Level::Command& command : level.begin) {
            // Other targets, such as the curtain 52, do not exist on the desk.
            if (command.object == 1)
                commands += formatText(R"(<set obj="1" st="%s"/>)", command.state);
        }
        if (commands.empty())
            continue;
        const std::string script = R"(<obj id="70" type="machine"><st id="go">)" + commands + "</st></obj>";
        // The script lies before the game in one desk and behind it in the other. State and number
        // of images and texts have to agree, whichever of the two is loaded first.
        Desk first(level, script);
        Desk last(level, {}, {}, script);
        EXPECT_EQ(first.stateOf(1), last.stateOf(1)) << level.name;
        EXPECT_EQ(first.media.drawnImages().size(), last.media.drawnImages().size()) << level.name;
        EXPECT_EQ(first.media.fonts.drawn().size(), last.media.fonts.drawn().size()) << level.name;
    }
}

/// For each colour, the jokers that the player still has to remove and cannot.
int unreachableJokers(const bubbles::Board& board) {
    // A copy, to which the jokers still on the field are added.
    bubbles::ColorCounts available = board.field.jokersRemoved;
    for (const bubbles::GBSBubble& bubble : board.field.cells())
        available[bubble.color] += bubble.kind == bubbles::BSFunc::Joker;
    int missing = 0;
    for (std::size_t color = 0; color < available.size(); ++color)
        missing += std::max(board.goals.jokers[color] - available[color], 0);
    return missing;
}

TEST(ColourGoals, StayWithinReachWhateverThePlayerDoes) {
    constexpr int kMostTurns = 30;
    // The usual 360 steps make 12 rounds; fewer than 30 make none.
    const int rounds = longForm("TESSARINE_GAMES_STEPS", 12 * kMostTurns) / kMostTurns;
    for (std::uint32_t seed = firstSeed(), last = seed + rounds; seed != last; ++seed) {
        // The field holds 1007 three times, 2007 twice and 3007 once, exactly what the goals ask
        // for, so there is none to spare.
        bubbles::ShooterRig rig(
            bubbles::Generation::Second,
            {R"(save="1" opt="game" cmap="1" addrow="1" stepsinit="2")", R"(<fpargear vel="900"/><fparfire num="1"/>)",
             bubbles::levelFile("1007 2 3007 4 1/2007 3 4 1007 2/1 200A 300F 4 500E/2 1007 3 2007 1", "colors='4'",
                                "<goal goal1007='3' goal2007='2' goal3007='1'/>")});
        Random dice{seed};
        // The engine draws its own random numbers, so it is seeded too. The seed in a failure
        // message then repeats the round.
        rig.engine().random.seed(seed);
        for (int turn = 0; turn < kMostTurns && rig.isAiming(); ++turn) {
            if (dice.below(3) == 0)
                rig.hint(dice.below(6));
            if (dice.below(5) == 0) {
                rig.shooter().start();
                rig.awaitTurn();
            }
            rig.click(5 + dice.unit() * 120, 200);
            rig.awaitTurn();
            ASSERT_EQ(unreachableJokers(rig.board()), 0) << "seed " << seed << ", turn " << turn;
        }
    }
}

} // namespace
} // namespace tessarine::viewer
