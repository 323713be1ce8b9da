/*
 * Plays levels with random presses, drags and state changes while the level's objects answer its
 * groups by switching one another's states. The constructor loads the level and hangs random
 * answers on its objects, and play() then revisits the screen and runs the given number of steps.
 * One seed feeds both the test's dice and the engine's, so the seed printed last before a crash
 * names the run that failed. Apart from the revisit nothing is asserted: getting to the end is the
 * result.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/every/Levels.h"
#include "tests/viewer/games/every/Long.h"
#include "tests/viewer/games/every/Settings.h"

#include <gtest/gtest.h>

#include <iostream>

namespace tessarine::viewer {
namespace {

using namespace test;

constexpr int kLastObject = 9;
constexpr int kStepsInAGame = 300;

/// A level that answers whatever it tells with random states of its own objects, as when a win begins the next game.
class AnsweredLevel : public SceneRig {
public:
    AnsweredLevel(const Level& level, std::uint32_t seed) : m_level(level), m_dice(seed) {
        log.on = false;
        for (const auto& [name, text] : level.files)
            project.write(name, text);
        addImages(media);
        engine().random.seed(seed);
        const std::string curtain =
            formatText(R"(<obj id="%d" type="machine"><st id="on"><set obj="1" par="vis" val="1"/>
            </st><st id="off"><set obj="1" par="vis" val="0"/></st></obj>)",
                       Level::kCurtain);
        // About half of the seeds keep the level's own settings and the others play it with random
        // ones.
        const std::string objects =
            m_dice.below(2) == 0 ? level.objects : withRandomSettings(level.objects, m_dice).objects;
        load(tally(Level::kWon) + tally(Level::kLost) + curtain + objects, level.scene);
        for (int id = 1; id <= kLastObject; ++id) {
            if (GObject* object = engine().objects.at(id))
                answer(*object);
        }
    }

    void play(int steps) {
        begin();
        for (; steps > 0; --steps) {
            const GVec2f from = anywhere();
            press(from.x, from.y);
            if (m_dice.below(2) == 0) {
                const GVec2f to = anywhere();
                dragTo((from.x + to.x) / 2, (from.y + to.y) / 2);
                dragTo(to.x, to.y);
                release(to.x, to.y);
            } else {
                release(from.x, from.y);
            }
            if (m_dice.below(20) == 0) {
                GObject& object = anyObject();
                object.state(anyState(object));
            }
            if (m_dice.below(100) == 0)
                begin();
            // The lengths run from an empty frame to a very long one, so timers are met both at a
            // standstill and well past their end.
            constexpr int kFrames[] = {0, 16, 40, 100, 250, 700};
            frame(kFrames[m_dice.below(std::size(kFrames))]);
            consoleLines().clear();
        }
    }

private:
    // A group stays without an answer one time in three. Otherwise it gets a child named after the
    // group, whose target is one time in three a random object, which may again be this one, and
    // else the object itself.
    void answer(GObject& object) {
        for (const std::string& group : groupsOfStates(object.classInfo().tag)) {
            if (m_dice.below(3) == 0)
                continue;
            GObject& target = m_dice.below(3) == 0 ? anyObject() : object;
            GData& element = object.params().addChild(group);
            element.setValueInt("obj", target.id());
            element.setValue("st", anyState(target));
        }
    }
    /// Shows the screen anew.
    void begin() {
        ASSERT_TRUE(revisit(*this));
        for (const Level::Command& command : m_level.begin)
            object(command.object).state(command.state);
    }
    /// "init" is one that every object has.
    [[nodiscard]] std::string_view anyState(const GObject& object) {
        // The test for empty names comes first, so the dice are never asked for a number below 0.
        const StateNames names = object.stateNames();
        return names.empty() || m_dice.below(3) == 0 ? "init"
                                                     : names[m_dice.below(static_cast<int>(names.size()))].name;
    }
    // Draws ids from 1 to 9 until one is taken, so gaps in the numbering do no harm. At least one
    // object must have such an id, or the loop would not end.
    [[nodiscard]] GObject& anyObject() {
        while (true) {
            if (GObject* object = engine().objects.at(1 + m_dice.below(kLastObject)))
                return *object;
        }
    }
    [[nodiscard]] GVec2f anywhere() {
        const float across = m_dice.unit();
        return {m_level.area.x + across * m_level.area.w, m_level.area.y + m_dice.unit() * m_level.area.h};
    }

    const Level& m_level;
    Random m_dice;
};

using AnsweredGame = testing::TestWithParam<const char*>;

TEST_P(AnsweredGame, OutlivesWhateverItsGroupsSetOff) {
    // With 3000 steps this makes ten games, each with the next seed. A remainder still gets a
    // whole game: 301 steps would make two.
    int steps = longForm("TESSARINE_GAMES_STEPS", 10 * kStepsInAGame);
    for (auto seed = firstSeed(); steps > 0; ++seed, steps -= kStepsInAGame) {
        // Not a trace, which a crash would take with it.
        std::cerr << "seed " << seed << std::endl;
        AnsweredLevel(*std::ranges::find(levels(), std::string_view(GetParam()), &Level::name), seed)
            .play(kStepsInAGame);
    }
}

INSTANTIATE_TEST_SUITE_P(Games, AnsweredGame, testing::ValuesIn([] {
                             std::vector<const char*> names;
                             for (const Level& level : levels())
                                 names.push_back(level.name);
                             return names;
                         }()),
                         [](const auto& each) { return std::string(each.param); });

} // namespace
} // namespace tessarine::viewer
