/*
 * Plays levels and single widgets through repeatable moves and compares what is seen, counted or
 * saved under differing circumstances. Play loads a level with two helper buttons, and its
 * picture() turns what is drawn into sorted text, so that two runs can be compared as strings.
 * Many of the tests build two such runs, disturb one of them and compare the results. That works
 * only while both runs use the same seeds, draw equally often from the dice and reach the same
 * clock time before the look.
 */
#include "tests/support/files/TestFolders.h"
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/every/Displays.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/widgets/basic/GButton.h"

#include <gmock/gmock.h>

#include <fstream>
#include <numeric>
#include <set>
#include <span>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// The widgets, each with what a script does to it first. The player points at all of it, and it takes no more room.
const std::vector<Level>& widgets() {
    // These are the same numbers as in kPlace below, so that the presses land on the widget.
    // Whoever changes one must change the other.
    static constexpr GRectf kBox{100, 100, 200, 100};
    static const std::string kPlace = R"( x="100" y="100" w="200" h="100" )";
    // Its id is 2, so a widget that brings this counter along can't have another object with that
    // id.
    static const std::string kCounter = R"(<obj id="2" type="counter" passClk="1" x="600" fn="0" max="99999"/>)";
    // The list is made once and stays put. Test parameters are pointers into it, and isWidget()
    // tells a widget by its address.
    static const std::vector<Level> kWidgets{
        {"button", R"(<obj id="1" type="button" rept="200")" + kPlace + R"(><nst obj="2" st="inc"/></obj>)" + kCounter,
         kBox},
        {"checkbox", R"(<obj id="1" type="checkbox")" + kPlace + "/>", kBox},
        {"text", R"(<obj id="1" type="text" fn="0" txt="one#two#three")" + kPlace + "/>", kBox, {{1, "next"}}},
        {"edit", R"(<obj id="1" type="edit" fn="0" txt="Ann" tkey="nick")" + kPlace + "/>", kBox},
        {"counter",
         R"(<obj id="1" type="counter" fn="0" max="99" game="kept" level="count")" + kPlace + "/>",
         kBox,
         {{1, "inc"}}},
        {"timer",
         R"(<obj id="1" type="timer" fn="0" val="600000" reverse="1" deactsave="1" game="kept" level="time")" + kPlace +
             "/>",
         kBox,
         {{1, "start"}}},
        {"progress",
         R"(<obj id="1" type="progress" tp="1" plain="1" chVal="10" game="kept" level="bar")" + kPlace + "/>",
         kBox,
         {{1, "next"}}},
        {"slider", R"(<obj id="1" type="slider" plain="1")" + kPlace + "/>", {70, 100, 260, 100}},
        {"table",
         R"(<obj id="1" type="table" passClk="2" cols="5" cShw="2" cursor="1" vel="900")" + kPlace +
             R"(><cell txt="a"/><cell txt="b"/><cell txt="c"/><cell txt="d"/><cell txt="e"/></obj>)",
         kBox},
        {"buttontable",
         R"(<obj id="1" type="table" cols="2" rows="4" cShw="2" rShw="1.5" cntr="0" vel="900")" + kPlace +
             R"(><obj id="2" type="button" w="90" h="60"/><obj id="3" type="button" w="90" h="60"/>
                <obj id="4" type="button" w="90" h="60"/><obj id="5" type="button" w="90" h="60"/></obj>)",
         kBox},
        {"image", R"(<obj id="1" type="image" res="1" x="200" y="150" fsx="1" fsy="1"/>)", kBox},
        {"machine",
         R"(<obj id="1" type="machine" res="1" x="200" y="150"><st id="shut"/><st id="open"><move al="0.5" tm="500"/>
            </st></obj>)",
         kBox,
         {{1, "open"}}},
        {"dragged", R"(<obj id="1" type="machine")" + kPlace + R"(><st id="lies"><drag go="lies"/></st></obj>)", kBox},
        {"rectangle",
         R"(<obj id="1" type="rectangle" cut="1")" + kPlace +
             R"(><obj id="2" type="button" x="100" w="200" h="100"/></obj>)",
         kBox},
        {"eraser",
         R"(<obj id="1" type="eraser" res="20" x="200" y="150" R="90" per="0.9"><donest obj="2" st="inc"/></obj>)" +
             kCounter,
         {80, 70, 240, 160}},
        {"effect",
         R"(<obj id="1" type="effect" eftype="smoke")" + kPlace + R"(><smoke w="20" h="20"/></obj>)",
         kBox,
         {{1, "smoke_touch_run"}}},
        {"physics",
         R"(<obj id="1" type="physicsworld" x="200" y="150" state="active" scale="50">
            <obj id="2" type="physicsobject" res="1" w="40" h="40" pb_type="2" passClk="2"/>
            <obj id="3" type="physicsobject" passClk="1" w="400" h="20" x="-200" y="40"/></obj>)",
         {185, 155, 30, 30}},
        {"ribbon",
         R"(<obj id="1" type="ribbon" x="200" y="150" res="1" spl1="100,0,400,0" mode="1" splh="20"/>)",
         {300, 130, 300, 40}},
        {"flyer",
         R"(<obj id="1" type="flyer" res="1" x="200" y="150" tot="10" tmLife="100" state="end"/>)",
         {},
         {{1, "beg"}}},
        {"achievement",
         R"(<obj id="1" type="gamecenter" achievement="fly" percent="100"><ach achID="fly"/></obj>)",
         {},
         {{1, "achievement"}}},
        {"wishes",
         R"(<obj id="1" type="esocial" wishtbl="2" param="1"/><obj id="2" type="table" bystr="1")" + kPlace + "/>",
         kBox,
         {{1, "wish_table"}}},
        {"globaltimer", R"(<obj id="1" type="globaltimer" obj="2" time="600"/>)", {}, {{1, "add"}}},
    };
    return kWidgets;
}

/// A level in play, with all that it can show on other objects. One button lies beneath it, hidden, and one beside it.
class Play : public SceneRig {
public:
    // The helpers' ids lie above the 1 to 9 that the tests loop over, so whatever those loops set
    // on the level's objects leaves the helpers alone.
    static constexpr int kBeneath = 41;
    static constexpr int kBeside = 42;
    // The same place is written into the markup of button 42 in the constructor, and the two must
    // agree for presses here to hit it.
    static constexpr GVec2f kPlaceBeside{770, 580};

    explicit Play(const Level& level, std::string (*change)(std::string) = nullptr) : m_area(level.area) {
        log.on = false;
        // The level's files and the viewer's settings have to be in place before the project is
        // opened.
        writeFiles(level, project);
        project.write("viewer.xml", R"(<viewer><dev w="-1" h="-1" nm="Fit" auto="1"/>
            <default prj="project.ridova" scr="0" lay="0"/></viewer>)");
        openProject();
        addImages(media);
        media.addImage(30, 40, 40, {.px = 20, .py = 20});
        engine().random.seed(1);
        // A level without an entry in the list gets an empty Beside.
        const auto beside = std::ranges::find(gamesWithDisplays(), std::string_view(level.name), &Beside::level);
        const std::string objects = withDisplays(level, beside == gamesWithDisplays().end() ? Beside{} : *beside);
        // The change is applied to the level and its displays alone, so it can replace text freely
        // without touching the options or the helper buttons.
        load(R"(<obj id="40" type="options"/><obj id="41" type="button" vis="0" w="800" h="600"/>)" +
                 (change ? change(objects) : objects) + R"(<obj id="42" type="button" res="9" x="770" y="580"/>)",
             level.scene);
        // Taking off the stage's own x cancels its shift. With the stage at -100, the button at
        // 770 is set to 870 and is still met at 770 on the screen.
        for (const int button : {kBeneath, kBeside})
            object(button).setParam("x", std::to_string(object(button).x - object(kStageId).x));
        for (const Level::Command& command : level.begin)
            object(command.object).state(command.state);
        pass(1000);
    }

    /// Without drawing.
    void pass(int milliseconds) {
        // Time is rounded up to whole steps: 120 ms become three steps, or 150 ms. Zero or a
        // negative number does nothing. The clock moves on before each update, so that both agree
        // on the time.
        constexpr int kStepMs = 50;
        for (; milliseconds > 0; milliseconds -= kStepMs) {
            clock.elapsedMs += kStepMs;
            game().update(kStepMs);
        }
    }
    void press(GVec2f place) { SceneRig::press(place.x, place.y); }
    void dragTo(GVec2f place) { SceneRig::dragTo(place.x, place.y); }
    void release(GVec2f place) { SceneRig::release(place.x, place.y); }
    // A level with an empty area gets the same point each time, but the dice are drawn from twice
    // all the same.
    [[nodiscard]] GVec2f anywhere(Random& dice) const {
        return {m_area.x + dice.unit() * m_area.w, m_area.y + dice.unit() * m_area.h};
    }

    /// Clicks, drags and types until the game is over.
    void play(int moves, std::uint32_t seed) {
        // These dice choose the moves and the engine's choose what the game deals. Both start from
        // the seed, so the same call on the same state plays the same game.
        Random dice{seed};
        engine().random.seed(seed);
        for (; moves > 0 && ends() == 0; --moves) {
            const GVec2f from = anywhere(dice);
            constexpr GVec2f kNear[] = {{40, 0}, {0, 40}, {-40, 0}, {0, -40}};
            const int way = dice.below(12);
            // Of the twelve ways, 0 to 3 drag 40 pixels to one side, 4 to 7 click on the spot, and
            // 8 to 11 drag to a random place.
            const GVec2f to = way < 4 ? from + kNear[way] : way < 8 ? from : anywhere(dice);
            press(from);
            // An update of no length lets the game take in the press before the pointer moves,
            // without any time passing. The one before the release does the same for the drag.
            game().update(0);
            dragTo((from + to) * 0.5F);
            dragTo(to);
            game().update(0);
            release(to);
            // Sent after every move, whatever has the focus, so that a field for text gets a
            // letter and a return as well.
            game().onText("a\r");
            pass(400);
        }
    }
    // The tallies count in their x. The sum is 0 while the game goes on, and 2 if it was both won
    // and lost or ended twice in the same way.
    [[nodiscard]] int ends() { return static_cast<int>(object(Level::kWon).x + object(Level::kLost).x); }

    /// A line for all that is seen, but for the frames of what is animated.
    [[nodiscard]] std::string picture() {
        frame(0);
        // The lines are sorted, so the order of drawing doesn't show in the picture. Being a
        // multiset, it still keeps two lines for two equal images on the same spot.
        std::multiset<std::string> lines{
            formatText("won %g, lost %g\n", object(Level::kWon).x, object(Level::kLost).x)};
        for (const auto& quads : {media.drawnImages(), media.drawnRects()}) {
            for (const DrawnQuad& quad : quads) {
                // Only the top left corner is asked whether the quad is transparent. Places are
                // rounded to whole pixels, so 99.8 and 100.2 give the same line.
                if (quad.colors.topLeft.a > 0)
                    // What is drawn without an image may show by its colour alone what it is.
                    lines.insert(formatText("image %d from %.0f,%.0f to %.0f,%.0f in %x\n", quad.clip,
                                            quad.corners[0].x, quad.corners[0].y, quad.corners[2].x, quad.corners[2].y,
                                            quad.clip < 0 ? quad.colors.topLeft.argb() : 0));
            }
        }
        for (const auto& text : media.fonts.drawn())
            lines.insert(formatText("%s at %.0f,%.0f\n", text.text.c_str(), text.position.x, text.position.y));
        return std::accumulate(lines.begin(), lines.end(), std::string());
    }

private:
    const GRectf m_area;
};

// Changes only objects whose text opens with the id. The new attribute goes ahead of it, and
// keptButForTables() searches for just that order.
std::string kept(std::string objects) {
    // A puzzle has a setting of its own for that. What is only chosen need not stay so.
    objects = strReplaceAll(strReplaceAll(objects, R"(load="0")", R"(load="1")"), R"(cursor="4")", "");
    return strReplaceAll(objects, "<obj id", R"(<obj memo="1" id)");
}

// Takes the attribute away again from a table with the id 2, provided that its type follows right
// after the id.
std::string keptButForTables(std::string objects) {
    return strReplaceAll(kept(std::move(objects)), R"(memo="1" id="2" type="table")", R"(id="2" type="table")");
}

/// Something that must make no difference.
struct Disturbance {
    const char* name;
    // Runs once in seen(), after the earlier moves and before the first look. Whatever it does
    // must take less than two seconds on the play's clock.
    void (*happen)(Play&);
    /// What is kept between visits, if that matters.
    std::string (*keep)(std::string) = nullptr;
};

// Writes back the visibility that each object already has, so that a parameter is set while its
// value stays as it was.
void setWhatIsSet(Play& play, bool initialises) {
    for (int id = 1; id < 10; ++id) {
        if (GObject* object = play.engine().objects.at(id)) {
            object->giveParam("vis", object->visible ? "1" : "0");
            // Nothing reads it, but what is kept between visits reads all of its parameters again.
            object->giveParam("note", "1");
            // Without this the parameters are set but not yet worked in when the caller leaves the
            // screen.
            if (initialises)
                object->init();
        }
    }
}

// The first ten presses go from the button beside over the level and back to it, and the last ten
// are let go over the level without a drag. Together they take 10 * 100 + 10 * 50 = 1500 ms, which
// is within the two seconds that seen() allows.
void pressElsewhere(Play& play) {
    Random dice{1};
    for (int press = 0; press < 20; ++press) {
        const GVec2f place = play.anywhere(dice);
        play.press(Play::kPlaceBeside);
        if (press < 10) {
            play.dragTo(place);
            play.pass(50);
            play.dragTo(Play::kPlaceBeside);
        }
        play.release(press < 10 ? Play::kPlaceBeside : place);
        play.pass(50);
    }
}

/// "Menu" stops the game, and "Map" leads away from there.
void leaveByTheMenu(Play& play) {
    // Pauses only what can also be resumed, or a hidden list, which is let in without a state for
    // resuming. The visit then begins from the paused game.
    for (int id = 1; id < 10; ++id) {
        GObject* object = play.engine().objects.at(id);
        if (object && object->findStateName("pause") && (object->findStateName("resume") || object->as<GHiddenList>()))
            object->state("pause", &play.object(Play::kBeside));
    }
    ASSERT_TRUE(revisit(play));
}

// An entry with a function for what is kept is compared with the kept twin, and one without it
// with the plain twin. EndsOnce uses just the plain ones.
constexpr Disturbance kDisturbances[] = {
    {"a parameter that is set to what it is", [](Play& play) { setWhatIsSet(play, true); }},
    {"presses that began elsewhere", pressElsewhere},
    {"a smaller window",
     [](Play& play) {
         play.game().resize(400, 300);
         play.game().resize(800, 600);
     }},
    {"a parameter that is set on what is kept",
     [](Play& play) {
         setWhatIsSet(play, true);
         // The undisturbed twin that is kept gets one frame of this length in seen(), while a
         // disturbed run gets an empty one. As no visit is made here, the frame has to be added.
         play.frame(SceneRig::kFrameMs);
     },
     kept},
    {"a parameter that is set before a visit elsewhere",
     [](Play& play) {
         setWhatIsSet(play, false);
         ASSERT_TRUE(revisit(play));
     },
     kept},
    {"a visit elsewhere", [](Play& play) { ASSERT_TRUE(revisit(play)); }, kept},
    {"a visit elsewhere from the pause menu", leaveByTheMenu, kept},
    {"a visit elsewhere, with a table that is not kept", [](Play& play) { ASSERT_TRUE(revisit(play)); },
     keptButForTables},
    {"a smaller window elsewhere",
     [](Play& play) {
         ASSERT_TRUE(visit(play, SceneRig::kOtherScreenId));
         // The window is small while the screen is entered again and grows only afterwards, so the
         // level is set up at one size and seen at another.
         play.game().resize(400, 300);
         ASSERT_TRUE(visit(play, SceneRig::kScreenId));
         play.game().resize(800, 600);
     },
     kept}};

/// What the player has done before, and whether his last press has ended on a hidden game, or else on the button
/// beside.
struct Past {
    // Play stops early if the game ends, so this is the most moves that are made.
    int moves;
    bool hides;
};

/// What is seen after that, and after a few more moves.
std::string seen(const Level& level, const Past& past, std::string (*keep)(std::string),
                 void (*happen)(Play&) = nullptr) {
    // With these moves no game is left with half a choice.
    constexpr std::uint32_t kSeed = 2;
    // Without a function to keep it, the level is loaded as it stands.
    Play play(level, keep);
    play.play(past.moves, kSeed);
    // Only plain runs end on this unfinished press. It either drags 15 pixels away and lets go on
    // the button beside, or lets go on the spot while the game is hidden.
    if (!keep) {
        Random dice{kSeed};
        const GVec2f place = play.anywhere(dice);
        GObject& game = play.object(1);
        play.press(place);
        if (!past.hides)
            play.dragTo(place + GVec2f{15, -15});
        play.pass(100);
        // Hides the game just for the release and remembers how it was, so that a game that was
        // already hidden stays so.
        const bool isVisible = std::exchange(game.visible, game.visible && !past.hides);
        play.release(past.hides ? place : Play::kPlaceBeside);
        game.visible = isVisible;
    }
    play.pass(3000);
    // The next visit begins another round.
    if (keep && play.ends() > 0)
        return {};
    // A button stays lit up until the pointer is elsewhere.
    play.engine().press.touch(nullptr);
    // The end is fixed before the disturbance. If that takes 1500 ms, 500 ms are left to pass, and
    // the undisturbed twin passes all 2000, so both are looked at at the same time.
    const std::int64_t end = play.clock.elapsedMs + 2000;
    if (happen)
        happen(play);
    // The first frame of a screen takes that long in any case.
    play.frame(keep && !happen ? SceneRig::kFrameMs : 0);
    play.pass(static_cast<int>(end - play.clock.elapsedMs));
    // The first picture shows what has changed at once. The second, after four more moves, brings
    // out a difference that was hidden inside the game.
    const std::string before = play.picture();
    play.play(4, kSeed);
    play.pass(3000);
    return before + "then\n" + play.picture();
}

bool isWidget(const Level& level) {
    // Compares addresses, so it must be given an element of the list itself. A copy of a widget
    // would count as a game.
    return std::ranges::any_of(widgets(), [&](const Level& widget) { return &widget == &level; });
}

using EveryClass = TestWithParam<const Level*>;
using AnyGame = EveryClass;

TEST_P(EveryClass, GoesOnAsIfNothingHadHappened) {
    // Widgets go through the second past only, and games through both.
    for (const Past past : {Past{4, false}, Past{16, true}}) {
        if (isWidget(*GetParam()) && !past.hides)
            continue;
        // Each twin is played once and serves for all disturbances of its kind. A table that isn't
        // kept is also measured against the twin in which everything is, as it must make no
        // difference.
        const std::string twins[] = {seen(*GetParam(), past, nullptr), seen(*GetParam(), past, kept)};
        for (const auto& [name, happen, keep] : kDisturbances)
            EXPECT_EQ(seen(*GetParam(), past, keep, happen), twins[keep != nullptr])
                << "after " << past.moves << " moves and " << name;
    }
}

struct KeptPlay : Play {
    // The name must be that of a level. One move is made, so that there is a game in progress to
    // be kept.
    explicit KeptPlay(std::string_view name)
        : Play(*std::ranges::find(levels(), name, &Level::name), [](std::string objects) {
              return strReplaceAll(kept(std::move(objects)), " id=\"1\"", R"( override="1" override_goal="1" id="1")");
          }) {
        play(1, 1);
    }
};

TEST(KeptGames, BeginAnewOnlyWhenOtherRulesOrGoalsWereSetElsewhere) {
    // The last value tells whether setting the parameter must begin another game. The time of a
    // selection, for one, may change within the same game.
    for (const auto& [name, key, value, isAnother] : {std::tuple{"match10", "rules", "3", true},
                                                      {"match10", "goalScore", "90", true},
                                                      {"match10", "sel1Time", "500", false},
                                                      {"collapse", "numStatic", "9", true},
                                                      {"digitz", "num_needed_2048", "8", true},
                                                      {"digitz", "score_to_win", "20", true},
                                                      {"2048", "value_to_reach", "8", true},
                                                      {"memo", "targetNum", "3", true},
                                                      {"patchwork", "place", "1", true},
                                                      {"patchwork", "mvType", "1", true}}) {
        const auto beginsAnew = [&](bool isSet) {
            // The parameter is set while another screen is shown. The run without it proves that
            // the visit alone doesn't begin a new game, so that a new one can be put down to the
            // parameter.
            KeptPlay play(name);
            EXPECT_TRUE(visit(play, SceneRig::kOtherScreenId));
            if (isSet)
                play.object(1).giveParam(key, value);
            EXPECT_TRUE(visit(play, SceneRig::kScreenId));
            return play.object(1).begins();
        };
        EXPECT_FALSE(beginsAnew(false)) << name;
        EXPECT_EQ(beginsAnew(true), isAnother) << name << ' ' << key;
    }
}

TEST(KeptGames, GoOnWhenAButtonOfTheirOwnScreenSetsAnotherGoalAndLeadsThereAgain) {
    for (const auto& [name, key, value] : {std::tuple{"match10", "goalScore", "90"},
                                           {"digitz", "score_to_win", "20"},
                                           {"2048", "value_to_reach", "8"},
                                           {"memo", "modmv", "9"}}) {
        KeptPlay play(name);
        // The game has already come back once, and now the parameter is set on its own screen,
        // which then leads to itself. The first three settings also appear in the test above,
        // where they begin another game because they were set elsewhere.
        ASSERT_TRUE(revisit(play));
        play.object(1).giveParam(key, value);
        ASSERT_TRUE(visit(play, SceneRig::kScreenId));
        EXPECT_FALSE(play.object(1).begins()) << name;
    }
}

TEST_P(EveryClass, LetsGoOfWhatItHoldsWhenThePressIsTakenBack) {
    // The same as if the player had let go beside everything.
    const auto seen = [](std::uint32_t seed, bool isReleased) {
        Play play(*GetParam());
        Random dice{seed};
        const GVec2f place = play.anywhere(dice);
        play.press(place);
        play.dragTo(place + GVec2f{15, -15});
        play.pass(300);
        // In one run the press ends far outside before the pause. In the other the pause has to
        // end it, and the drag and release that come afterwards must have no effect.
        if (isReleased)
            play.release({-1000, -1000});
        play.game().onPause();
        play.game().onResume(false);
        if (!isReleased) {
            // His hand goes on.
            play.dragTo(place);
            play.release(place);
        }
        play.pass(3000);
        return play.picture();
    };
    // The seed chooses where the press begins, so four places are tried for each level.
    for (std::uint32_t seed = 1; seed < 5; ++seed)
        EXPECT_EQ(seen(seed, false), seen(seed, true)) << "with seed " << seed;
}

TEST_P(EveryClass, StaysAsItIsWhenAScriptSetsAParameter) {
    Play play(*GetParam());
    // After some moves there is something in play that beginning anew would lose.
    play.play(4, 1);
    GObject& object = play.object(1);
    for (const char* key : {"note", "z"}) {
        // The mark by which a new beginning is noticed: an object that starts again from its
        // parameters loses it. One half has an exact value as a float, so it can be compared for
        // equality.
        object.setAlpha(0.5F);
        object.giveParam(key, "1");
        object.init();
        EXPECT_EQ(object.alpha(), 0.5F) << "Any parameter has it begin anew. Have `needsReset` of "
                                        << object.getClassName()
                                        << " name those from which what is in play is made, or give false.";
    }
}

// Covers the screen with a grid of 20 by 14 presses, the last at 770,530, which is above the
// button beside.
TEST_P(EveryClass, LeavesOtherPressesWhole) {
    Play play(*GetParam());
    auto& beneath = play.object<GButton>(Play::kBeneath);
    beneath.visible = true;
    for (float y = 10; y < 560; y += 40) {
        for (float x = 10; x < 800; x += 40) {
            const int runs = beneath.runCount();
            // Forgets what the last press touched, so that touched() below speaks of this press
            // alone.
            play.engine().press.touch(nullptr);
            play.press({x, y});
            // A game may take a press anywhere as a miss.
            const bool isFree = isWidget(*GetParam()) && !GetParam()->area.contains({x, y});
            const bool isPressed = play.engine().press.touched() == &beneath;
            // No hand is quite still.
            if (!isWidget(*GetParam()) && GetParam()->area.contains({x, y}))
                play.dragTo({x, y});
            play.release({x, y});
            // The truth value counts as 0 or 1. The button must run exactly once where the press
            // was free or reached it and not at all elsewhere, so a press that works twice fails
            // too.
            ASSERT_EQ(beneath.runCount() - runs, isFree || isPressed) << "at " << x << ',' << y;
        }
    }
}

TEST_P(EveryClass, WorksNothingElseWithAPressThatItFollows) {
    Play play(*GetParam());
    const auto& beside = play.object<GButton>(Play::kBeside);
    Random dice{1};
    for (int presses = 0; presses < 12; ++presses) {
        const int runs = beside.runCount();
        const GVec2f place = play.anywhere(dice);
        play.press(place);
        // Has to be asked before the drag and the release, while the press is still held.
        const GObject* follower = play.engine().press.follower;
        // A button that repeats only keeps the scene below it from being dragged.
        const bool isKept = follower && follower->keepsInput() && follower->getType() != TypeCode::Button;
        // The drag sets out slowly and ends with a small step. From x 100 to 770 it passes 167,
        // 435 and about 763.
        for (const float share : {0.1F, 0.5F, 0.99F, 1.0F})
            play.dragTo(place + (Play::kPlaceBeside - place) * share);
        play.release(Play::kPlaceBeside);
        // A press that nobody keeps does work the button it ends on, although it began elsewhere.
        ASSERT_EQ(beside.runCount() - runs, isKept ? 0 : 1) << "from " << place.x << ',' << place.y;
        play.pass(500);
    }
}

TEST_P(EveryClass, PassesOnTheClicksThatItDoesNotKeep) {
    // Two buttons never share a click.
    if (GetParam()->objects.find(R"(type="button")") != std::string::npos)
        return;
    // Counts how many clicks of the grid get through to the button beneath when object 1 has the
    // given mode.
    const auto heardBeneath = [](PassClick mode) {
        Play play(*GetParam());
        play.object(1).passClk = mode;
        auto& beneath = play.object<GButton>(Play::kBeneath);
        beneath.visible = true;
        for (float y = 10; y < 560; y += 40) {
            for (float x = 10; x < 800; x += 40) {
                play.press({x, y});
                play.release({x, y});
                // Leaves the game time to finish what a click has set off before the next one.
                play.pass(500);
            }
        }
        return beneath.runCount();
    };
    // If the game took a click without keeping it from others, the button would have run less
    // often in one mode than in the other.
    EXPECT_EQ(heardBeneath(PassClick::PassOn), heardBeneath(PassClick::Ignore));
}

TEST_P(AnyGame, LeavesThePressToWhatItsMarkersPointAt) {
    const auto played = [](std::string (*change)(std::string)) {
        Play play(*GetParam(), change);
        std::string all;
        // Each part starts both dice from its own number, so the two runs get the same moves. A
        // picture after every tenth move at the latest shows a difference even if it is gone by
        // the end.
        for (std::uint32_t part = 0; part < 10; ++part) {
            play.play(10, part);
            all += play.picture();
        }
        return all;
    };
    EXPECT_EQ(played(nullptr), played([](std::string objects) {
                  return strReplaceAll(objects, R"(type="machine")", R"(type="machine" passClk="1")");
              }));
}

/// With the tags above them. What is missing counts as 0, and the time that a global timer has seen is nothing won.
std::set<std::string> valuesIn(const GData& data, const std::string& tags = {}) {
    // Flattens the tree into lines: an attribute c with the value 5 in a child b becomes "b.c=5".
    // The root's own tag is left out, so data in memory and data from a file can be compared.
    std::set<std::string> values;
    for (const GData::Attribute& attribute : data.attrs()) {
        // Drops values made of zeros, commas and spaces alone, such as "0, 0" or an empty one. A
        // value such as "10" stays.
        if (attribute.value.find_first_not_of("0, ") != std::string::npos &&
            !attribute.name.starts_with("time_gltimer"))
            values.insert(tags + attribute.name + '=' + attribute.value);
    }
    for (const GDataPtr& child : data.children())
        values.merge(valuesIn(*child, tags + child->tag() + '.'));
    return values;
}

TEST_P(EveryClass, HasSavedSoonWhatThePlayerHas) {
    Play play(*GetParam());
    const auto expectSaved = [&](const char* deed) {
        // A clock goes on meanwhile.
        std::set<std::string> recent;
        // Gathers what was true at the end of each of eleven seconds. If a clock now shows 57 and
        // the file says 52, that is accepted, since 52 was seen on the way.
        for (int seconds = 0; seconds < 11; ++seconds) {
            play.pass(1000);
            recent.merge(valuesIn(play.engine().options()->getData()));
        }
        GData file;
        ASSERT_TRUE(file.load(play.engine().host.userFolder() / GOptions::kFile, true));
        const std::set<std::string> saved = valuesIn(file);
        std::set<std::string> lost;
        for (const std::string& value : valuesIn(play.engine().options()->getData())) {
            // The path keeps its equals sign, so that "time=" isn't mistaken for the beginning of
            // "times=".
            const std::string path = value.substr(0, value.find('=') + 1);
            if (std::ranges::none_of(saved,
                                     [&](const auto& each) { return each.starts_with(path) && recent.contains(each); }))
                lost.insert(value);
        }
        EXPECT_THAT(lost, IsEmpty()) << "after " << deed;
    };
    play.play(10, 1);
    expectSaved("some moves");
    // The buttons' states are set one after another in the same game, and each has to be saved
    // before the next.
    for (const auto& [object, state] : GetParam()->buttons) {
        play.object(object).state(state);
        expectSaved(state);
    }
    play.play(100, 1);
    expectSaved("many moves");
}

TEST_P(EveryClass, IsSavedWithWhatAScriptHasSetWhenTheGameIsClosed) {
    Play play(*GetParam(),
              [](std::string objects) { return strReplaceAll(objects, "<obj id", R"(<obj persist="1" id)"); });
    for (int id = 1; id < 10; ++id) {
        if (GObject* object = play.engine().objects.at(id))
            object->giveParam("note", "1");
    }
    // No time passes between the setting and the pause, so the files must be written by the pause
    // itself.
    play.game().onPause();
    for (int id = 1; id < 10; ++id) {
        // Works both ways: an object must have its file, and an id without an object must have
        // none.
        EXPECT_EQ(std::filesystem::exists(play.engine().host.userFolder() / formatText("obj_%d.xml", id)),
                  play.engine().objects.at(id) != nullptr)
            << id;
    }
}

TEST_P(AnyGame, EndsOnce) {
    Play play(*GetParam());
    play.play(300, 1);
    for (const auto& [name, happen, keep] : kDisturbances) {
        play.pass(3000);
        // The level is loaded without being kept, so the disturbances that rely on that are left
        // out.
        if (!keep)
            happen(play);
    }
    // Longer than any clock runs.
    play.pass(70'000);
    // A game that hasn't ended after 300 moves is accepted. What fails is a second end, whether
    // won or lost.
    EXPECT_LE(play.ends(), 1);
}

// Changes only levels that contain this very attribute. The others are returned as they are.
std::string againstTime(std::string objects) {
    return strReplaceAll(objects, R"(addrow="0")", R"(knd="1" atm="10000")");
}

// Puts the whole level inside a window with an id that neither the level's loops nor the helpers
// use. The given attributes are what makes the window closed.
std::string inWindow(const char* closed, std::string objects) {
    return formatText(R"(<obj id="53" type="mwindow" iswindow="1" %s>)", closed) + againstTime(std::move(objects)) +
           "</obj>";
}

std::string inFadedWindow(std::string objects) {
    return inWindow(R"(al="0")", std::move(objects));
}

std::string inShrunkWindow(std::string objects) {
    return inWindow(R"(sx="0" sy="0")", std::move(objects));
}

TEST_P(AnyGame, WaitsInAClosedWindow) {
    for (const auto& closed : {inFadedWindow, inShrunkWindow}) {
        const auto seen = [&](int wait) {
            Play play(*GetParam(), closed);
            play.pass(wait);
            // Both ways of closing are undone, whichever was used, so one piece of code opens
            // either window.
            play.object(53).setAlpha(1);
            play.object(53).setScale(1, 1);
            play.pass(100);
            return play.picture();
        };
        // Seventy seconds more in a closed window must leave no trace in the picture.
        EXPECT_EQ(seen(73'000), seen(3000));
    }
}

TEST_P(AnyGame, StandsStillWhileItIsHidden) {
    Play play(*GetParam(), againstTime);
    // A list has nothing to show, so its search goes on.
    if (play.object(1).as<GHiddenList>())
        return;
    play.play(4, 1);
    // Lets movements from the last move come to rest, since they would otherwise differ between
    // the two pictures.
    play.pass(3000);
    const std::string before = play.picture();
    play.object(1).visible = false;
    play.pass(70'000);
    play.object(1).visible = true;
    // No time passes after the game is shown again, so whatever differs must have happened while
    // it was hidden.
    EXPECT_EQ(play.picture(), before);
}

/// What all players share is nobody's own.
std::string own(std::string objects) {
    return strReplaceAll(objects, R"(game="kept")", R"(game="kept" prof="1")");
}

std::string ownKept(std::string objects) {
    return own(kept(std::move(objects)));
}

struct Setting {
    const char* key;
    const char* value;
};
// Set by playAndSet() and read back by name in foundByTheNext(). A setting that clings to the
// level thus appears as a line such as "1: x=333".
constexpr Setting kSettings[] = {{"x", "333"}, {"vis", "0"}, {"cols", "3"}, {"val", "7"}, {"note", "1"}};

/// Whatever a player and his scripts can do to it.
void playAndSet(Play& play) {
    play.play(16, 2);
    for (int id = 1; id < 10; ++id) {
        if (GObject* object = play.engine().objects.at(id)) {
            for (const auto& [key, value] : kSettings)
                object->giveParam(key, value);
            // Comes after all the settings, so that they are worked in together.
            object->init();
        }
    }
    play.pass(100);
}

/// How the next player comes to it.
struct Way {
    bool isKept;
    /// He has a script elsewhere do something to it first.
    bool isFromAfar;
};

/// How a second player finds it as he comes from elsewhere, and how he does in a new game. Nobody may have come before.
std::string foundByTheNext(const Level& level, const Way& way, bool isPlayed) {
    Play play(level, way.isKept ? ownKept : own);
    GOptions& options = *play.engine().options();
    options.addPlayer("Ann");
    std::string found;
    // The first round brings in another player, and the second deletes the current one to begin a
    // new game. The second goes on from the state that the first has left.
    for (const bool isNewGame : {false, true}) {
        if (isPlayed)
            playAndSet(play);
        isNewGame ? options.deletePlayer(options.currentPlayer(), true) : void(options.addPlayer("Bob"));
        play.pass(100);
        EXPECT_TRUE(visit(play, SceneRig::kOtherScreenId));
        // Brings the clock to 30 seconds in the first round and 60 in the second. A run that was
        // played and one that wasn't thus enter the screen at the same time.
        play.pass((isNewGame ? 60'000 : 30'000) - static_cast<int>(play.clock.elapsedMs));
        // The angle is a mark that must survive the visit. The object is initialised first, so
        // that the mark is set on one that is already made from its parameters.
        for (int id = 1; id < 10 && way.isFromAfar; ++id) {
            if (GObject* object = play.engine().objects.at(id))
                object->ensureInit().angle = 5;
        }
        // A run that was played has drawn from these dice more often, so they are set back right
        // before the visit.
        play.engine().random.seed(1);
        EXPECT_TRUE(visit(play, SceneRig::kScreenId));
        EXPECT_TRUE(!way.isFromAfar || play.object(1).angle == 5) << "what he has done is forgotten";
        play.pass(1500);
        // A game may deal by dice of its own.
        found += isWidget(level) ? play.picture() + "then\n" : std::string();
        for (int id = 1; id < 10; ++id) {
            const GObject* object = play.engine().objects.at(id);
            // An id without an object gets an empty span and adds no lines.
            for (const Setting& setting : object ? std::span(kSettings) : std::span<const Setting>())
                found += formatText("%d: %s=%s\n", id, setting.key, object->params().getStr(setting.key).c_str());
        }
    }
    return found;
}

TEST_P(EveryClass, IsAsDesignedForTheNextPlayerAndInANewGame) {
    // The script from afar is tried only where the objects are kept.
    for (const Way way : {Way{false, false}, Way{true, false}, Way{true, true}})
        EXPECT_EQ(foundByTheNext(*GetParam(), way, true), foundByTheNext(*GetParam(), way, false)) << way.isFromAfar;
}

TEST(Levels, HoldEveryClassOfTheGames) {
    std::string played;
    for (const Level& level : levels())
        played += level.objects;
    for (const auto& file : std::filesystem::recursive_directory_iterator(sourceFolder() / "viewer/games")) {
        if (!file.path().filename().string().ends_with(".entry.xml"))
            continue;
        std::string element;
        // Reads up to the first space, which gives the opening bracket and the tag. The bracket is
        // cut off below, and the closing quote in the search keeps a tag from matching a longer
        // one.
        std::ifstream(file.path()) >> element;
        EXPECT_NE(played.find("type=\"" + element.substr(1) + '"'), std::string::npos) << element << "> has no level";
    }
}

// Hands out pointers into the lists, which therefore must outlive the tests and not grow
// afterwards.
std::vector<const Level*> each(std::initializer_list<const std::vector<Level>*> lists) {
    std::vector<const Level*> all;
    for (const std::vector<Level>* list : lists)
        std::ranges::transform(*list, std::back_inserter(all), [](const Level& level) { return &level; });
    return all;
}
// GoogleTest wants names of letters, digits and underscores that are unique within a suite, so a
// widget mustn't be called like a level.
std::string nameOf(const TestParamInfo<const Level*>& level) {
    return level.param->name;
}

INSTANTIATE_TEST_SUITE_P(Rules, EveryClass, ValuesIn(each({&levels(), &widgets()})), nameOf);
// Both names stand for the same type, but GoogleTest tells suites apart by the name given to the
// macro, so these tests run for levels without the widgets.
INSTANTIATE_TEST_SUITE_P(Rules, AnyGame, ValuesIn(each({&levels()})), nameOf);

} // namespace
} // namespace tessarine::viewer
