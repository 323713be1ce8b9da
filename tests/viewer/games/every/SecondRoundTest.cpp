/*
 * Checks that a game looks the same at the start of a later round as in the first, and that the
 * clocks beside the games run one way only. SecondRound loads a level with its displays into the
 * rig; begin() sends the level's opening commands, opening() samples what is drawn, and play()
 * makes random gestures in between. Later openings are compared with the first as text, so they
 * only match because the random generator is seeded with 1 before each round.
 */
#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/every/Displays.h"
#include "viewer/widgets/basic/displays/GTimer.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

class SecondRound : public SceneRig {
public:
    explicit SecondRound(const Beside& beside, const char* timers = "")
        : m_level(*std::ranges::find(levels(), std::string_view(beside.level), &Level::name)) {
        log.on = false;
        writeFiles(m_level, project);
        openProject();
        addImages(media);
        media.addImage(30, 10, 10);
        // Seeded before load() so that whatever is drawn while the level loads repeats from run to
        // run. begin() seeds again, so its commands do not depend on how many numbers were used
        // here.
        engine().random.seed(1);
        load(withDisplays(m_level, beside, timers), m_level.scene);
        frame(0);
    }

    void enterScreen(int screen) {
        engine().random.seed(1);
        engine().navigation.nextScreenId = screen;
        frame(0);
        // A failed ASSERT leaves only this method; the calling test goes on.
        ASSERT_TRUE(settle());
        frame(0);
    }
    void begin() {
        engine().random.seed(1);
        for (const Level::Command& command : m_level.begin)
            object(command.object).state(command.state);
    }
    /// Over the first seconds, with nobody playing.
    std::vector<std::string> opening() {
        std::vector<std::string> shown;
        // The waits add up: the five samples are taken after 0, 10, 210, 1210 and 4210 ms of game
        // time.
        for (const int wait : {0, 10, 200, 1000, 3000}) {
            for (int time = 0; time < wait; time += 10)
                game().update(10);
            shown.push_back(display());
        }
        return shown;
    }
    std::string display() {
        frame(0);
        constexpr float kLeft = 600;
        std::string all;
        for (const auto& drawn : media.fonts.drawn()) {
            // Whatever starts at 600 or further left is ignored, here and for the quads below, so
            // a display has to lie beyond that to be compared.
            if (drawn.position.x > kLeft)
                all += formatText("%s@%g,%g ", drawn.text.c_str(), drawn.position.x, drawn.position.y);
        }
        for (const auto& quads : {media.drawnRects(), media.drawnImages()}) {
            for (const DrawnQuad& quad : quads) {
                if (quad.bounds.x > kLeft)
                    all += formatText("%d:%.0f,%.0f+%.0f ", quad.clip, quad.bounds.x, quad.bounds.y, quad.bounds.w);
            }
        }
        return all;
    }
    void play(std::uint32_t seed) {
        Random dice{seed};
        const auto anywhere = [&] {
            return GVec2f{m_level.area.x + dice.unit() * m_level.area.w, m_level.area.y + dice.unit() * m_level.area.h};
        };
        for (int gesture = 0; gesture < 150; ++gesture) {
            const GVec2f from = anywhere();
            // Many moves lead only to a neighbour.
            constexpr GVec2f kNear[] = {{40, 0}, {0, 40}, {-40, 0}, {0, -40}};
            const int way = dice.below(8);
            // Ways 0 to 3 lead 40 pixels to one side, so (100, 100) with way 2 goes to (60, 100).
            // Ways 4 to 7 lead anywhere in the area.
            const GVec2f to = way < 4 ? from + kNear[way] : anywhere();
            press(from.x, from.y);
            if (dice.below(2) == 0) {
                dragTo((from.x + to.x) / 2, (from.y + to.y) / 2);
                dragTo(to.x, to.y);
                release(to.x, to.y);
            } else {
                release(from.x, from.y);
            }
            // With 150 gestures these updates add up to a minute of game time.
            for (int time = 0; time < 400; time += 20)
                game().update(20);
        }
    }

private:
    // Refers to an element of levels(), which has to outlive this object.
    const Level& m_level;
};

using AnotherRound = TestWithParam<Beside>;

TEST_P(AnotherRound, BeginsWithTheSameDisplaysAsTheFirst) {
    SecondRound game(GetParam());
    game.begin();
    const std::vector<std::string> first = game.opening();
    game.play(1);
    // Shows that playing has changed the displays. If they stood still, the comparisons below
    // would prove nothing.
    EXPECT_NE(game.display(), first.back());
    game.enterScreen(SceneRig::kScreenId);
    game.begin();
    EXPECT_EQ(game.opening(), first) << "on the same screen";
    game.play(2);
    game.enterScreen(SceneRig::kOtherScreenId);
    game.enterScreen(SceneRig::kScreenId);
    game.begin();
    EXPECT_EQ(game.opening(), first) << "after another screen";
    // These states start a new round without entering the screen again. The generator is seeded by
    // hand, as begin() would also send the level's commands.
    for (const char* again : GetParam().again) {
        game.play(3);
        game.engine().random.seed(1);
        game.object(1).state(again);
        EXPECT_EQ(game.opening(), first) << again;
    }
}

/// A game, its timer as it comes from the catalogue, and which way the time runs.
struct Clocked {
    Beside beside;
    bool countsDown;
};

TEST(GameClocks, RunOneWayFromTheFirstMomentOfPlayAndStandInAPause) {
    static const char* const kGame = R"(<obj id="1")";
    const Clocked games[] = {
        {{"jewels", {{kGame, R"( timer="70" tmBeg="1500")"}}}, true},
        {{"collapse", {{kGame, R"( timer="70" tmBeg="1500")"}}}, false},
        {{"battle", {{R"(<obj id="2")", R"( mode="1" bltime="60" objehp="70" objehpc1="71")"}}}, true},
        {{"memo", {{kGame, R"( modvis="70" preShowNeeded="1" tmOpen="1500")"}}}, true},
        {{"jigsaw", {{kGame, R"( timer="70" state="open" tmOpn="1500" tmMix="1500")"}}}, false},
        {{"patchwork", {{kGame, R"( timer="70")"}}}, false},
        {{"hiddenlist", {{kGame, R"( timer="70")"}}}, false}};
    for (const auto& [beside, countsDown] : games) {
        for (const char* first : {"run", "start", "beg", "open"}) {
            SCOPED_TRACE(beside.level + std::string(" ") + first);
            SecondRound game(beside, formatText(R"(state="%s" tmBeg="700" tmOpn="700")", first).c_str());
            const auto shown = [&] { return game.object<GTimer>(70).value(); };
            const std::int64_t whole = shown();
            std::int64_t last = whole;
            for (int time = 0; time < 12'000; time += 100) {
                // Only this game is sent its opening commands, and only after three seconds; the
                // others get nothing but updates.
                if (time == 3000 && std::string_view(beside.level) == "patchwork")
                    game.begin();
                game.game().update(100);
                // Equal readings pass, since a clock may stand for a while. The comparison with
                // the first reading after the loop makes sure that it has moved at all.
                ASSERT_TRUE(countsDown ? shown() <= last : shown() >= last) << last << " to " << shown();
                last = shown();
            }
            EXPECT_NE(last, whole);
            if (!game.object(1).findStateName("pause"))
                continue;
            game.object(1).state("pause");
            for (int time = 0; time < 5000; time += 100)
                game.game().update(100);
            EXPECT_EQ(shown(), last);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Games, AnotherRound, ValuesIn(gamesWithDisplays()), PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
