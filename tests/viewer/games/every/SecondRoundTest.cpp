#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/every/Levels.h"
#include "viewer/widgets/basic/displays/GTimer.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// Everything that a game shows on other objects: the counters 60 to 69, the timers 70 and 71, the bars 80 to 89 and
/// the markers 90 to 94, all to the right of the game.
struct Beside {
    const char* level;
    /// What its objects get: each text goes behind the first place of the other.
    std::vector<std::pair<const char*, const char*>> links;
    /// The states that begin another round on the spot.
    std::vector<const char*> again = {};
};

void PrintTo(const Beside& beside, std::ostream* out) {
    *out << beside.level;
}

const std::vector<Beside>& games() {
    static const char* const kGame = R"(<obj id="1")";
    static const char* const kBattle = R"(<obj id="2")";
    static const char* const kFight =
        R"( objscore="60" objpshields="80" objpshieldsc1="61" objpshieldsc2="62" objphp="81"
        objphpc1="63" objphpc2="64" objeshields="82" objeshieldsc1="65" objeshieldsc2="66" objehp="83" objehpc1="67"
        objehpc2="68")";
    static const std::vector<Beside> kGames{
        {"jewels", {{kGame, R"( score="60" timer="70")"}}},
        {"collapse", {{kGame, R"( timer="70" time="60000" override="1" numStatic="3" cntStatic="60" prgStatic="80")"}}},
        {"match", {{kGame, R"( timer="70")"}}},
        {"match10", {{kGame, R"( timer="70" time="60000" cntscore="60")"}}},
        {"battle", {{kBattle, kFight}}},
        {"turns", {{kBattle, kFight}}},
        {"firstshooter", {{kGame, R"( stv="60" lsv="61" lsa="90")"}}},
        {"secondshooter", {{kGame, R"( stv="60" lsv="61" lsa="90")"}}},
        {"tapthebubble", {{kGame, R"( counter_time="60" counter_score="61" fever_progr="80")"}}, {"restart"}},
        {"2048", {{kGame, R"( score_counter="60")"}}},
        {"gemslider", {{kGame, R"( score_counter="60" futile_turns_progress="80" top_border_progress="81")"}}},
        {"memo",
         {{kGame, R"( modvis="80")"},
          {"<memoClassicPars", R"( scCnt="60")"},
          {R"(<player key="a")", R"( counter="61" indicator="90")"},
          {R"(<player key="b")", R"( counter="62" indicator="91")"}},
         {"beg"}},
        {"memoown",
         {{R"(<player key="a")", R"( counter="61" indicator="90")"},
          {R"(<player key="b")", R"( counter="62" indicator="91")"}},
         {"beg"}},
        {"jigsaw", {{kGame, R"( timer="70" count="60" cntShw="61" cntSwp="62" scCnt="63")"}}, {"mix", "init"}},
        {"slidepuzzle", {{kGame, R"( timer="70" count="60" cntShw="61" cntSwp="62" scCnt="63")"}}, {"mix", "init"}},
        {"words", {{kGame, R"( counter_moves="60" counter_score="61")"}}, {"restart"}},
        {"dragbox", {{kGame, R"( count="60" score="61")"}}, {"init"}},
        {"patchwork", {{kGame, R"( timer="70" count="60")"}}, {"mix", "mix_and_fly"}},
        {"digitz",
         {{kGame, R"( score_counter="60" aSel="90" aMov="91" aMat="92" aNewBest="93" aStep="94")"}},
         {"restart", "init"}},
        {"hiddenlist",
         {{kGame, R"( timer="70" score_counter="60" score_counter_test="61" objScCnt="62" hdncnt="63" cmbScCnt="64"
            cmbRwCnt="65" cmb2Pr="80")"}},
         {"init"}},
    };
    return kGames;
}

class SecondRound : public SceneRig {
public:
    explicit SecondRound(const Beside& beside, const char* timers = "")
        : m_level(*std::ranges::find(levels(), std::string_view(beside.level), &Level::name)) {
        log.on = false;
        writeFiles(m_level, project);
        openProject();
        addImages(media);
        std::string game = m_level.objects;
        for (const auto& [place, link] : beside.links) {
            const std::size_t found = game.find(place);
            if (found == std::string::npos)
                throw std::logic_error(place);
            game.insert(found + std::string_view(place).size(), link);
        }
        std::string displays =
            R"(<obj id="52" type="machine"><st id="idle"/><st id="on"><set obj="1" par="vis" val="1"/>
            </st><st id="off"><set obj="1" par="vis" val="0"/></st></obj>)" +
            tally(Level::kWon) + tally(Level::kLost);
        const auto add = [&](int id, const char* element) {
            if (game.find(formatText(R"(="%d")", id)) != std::string::npos)
                displays += formatText(element, id, 20 * (id - 60));
        };
        for (int id = 60; id < 70; ++id)
            add(id, R"(<obj id="%d" type="counter" x="700" y="%d" fn="0" max="99999"/>)");
        for (int id = 70; id < 72; ++id)
            add(id, (R"(<obj id="%d" type="timer" x="700" y="%d" fn="0" )" + std::string(timers) + "/>").c_str());
        for (int id = 80; id < 90; ++id)
            add(id, R"(<obj id="%d" type="progress" x="700" y="%d" w="80" h="10" tp="1" plain="1" vel="1000"/>)");
        for (int id = 90; id < 95; ++id)
            add(id,
                R"(<obj id="%d" type="machine" res="30" x="700" y="%d" al="0"><st id="idle"><set obj="-2" par="al" val="0"/></st>
                <st id="beg"><set obj="-2" par="al" val="1"/></st><st id="active"><set obj="-2" par="al" val="1"/></st>
                <st id="inactive"><set obj="-2" par="al" val="0"/></st><st id="show"/></obj>)");
        media.addImage(30, 10, 10);
        engine().random.seed(1);
        load(displays + game, m_level.scene);
        frame(0);
    }

    void enterScreen(int screen) {
        engine().random.seed(1);
        engine().navigation.nextScreenId = screen;
        frame(0);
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
            const GVec2f to = way < 4 ? from + kNear[way] : anywhere();
            press(from.x, from.y);
            if (dice.below(2) == 0) {
                dragTo((from.x + to.x) / 2, (from.y + to.y) / 2);
                dragTo(to.x, to.y);
                release(to.x, to.y);
            } else {
                release(from.x, from.y);
            }
            for (int time = 0; time < 400; time += 20)
                game().update(20);
        }
    }

private:
    const Level& m_level;
};

using AnotherRound = TestWithParam<Beside>;

TEST_P(AnotherRound, BeginsWithTheSameDisplaysAsTheFirst) {
    SecondRound game(GetParam());
    game.begin();
    const std::vector<std::string> first = game.opening();
    game.play(1);
    EXPECT_NE(game.display(), first.back());
    game.enterScreen(SceneRig::kScreenId);
    game.begin();
    EXPECT_EQ(game.opening(), first) << "on the same screen";
    game.play(2);
    game.enterScreen(SceneRig::kOtherScreenId);
    game.enterScreen(SceneRig::kScreenId);
    game.begin();
    EXPECT_EQ(game.opening(), first) << "after another screen";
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

TEST(GameClocks, RunOneWayFromTheFirstMomentOfPlay) {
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
                if (time == 3000 && std::string_view(beside.level) == "patchwork")
                    game.begin();
                game.game().update(100);
                ASSERT_TRUE(countsDown ? shown() <= last : shown() >= last) << last << " to " << shown();
                last = shown();
            }
            EXPECT_NE(last, whole);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Games, AnotherRound, ValuesIn(games()), PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
