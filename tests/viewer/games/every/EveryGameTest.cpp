/*
 * Plays each level with random gestures, key presses, pauses and state changes, and checks that it
 * never gets stuck and tells of its end just once. A Round holds one loaded scene and plays
 * several games in it, each running from optional misuse through beginning and playing to a rest.
 * Ends are differences between tallies and the values noted when a game began, so a game must
 * begin before its ends mean anything. Whether a game still answers is judged by comparing hashes
 * of what was drawn. All choices come from one seeded generator, which lets a second Round repeat
 * the first.
 */
#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/every/Levels.h"
#include "tests/viewer/games/every/Long.h"
#include "tests/viewer/games/every/Settings.h"
#include "viewer/widgets/basic/GButton.h"

#include <gmock/gmock.h>

#include <iostream>
#include <regex>
#include <set>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

// A game costs 300 steps of the budget, so the default of 600 makes two games for each scene.
constexpr int kStepsInAGame = 300;
constexpr int kGamesInARound = 10;
constexpr int kDefaultSteps = 2 * kStepsInAGame;
/// By then every animation of the levels has ended, but no limit of their time is reached.
constexpr int kCalmMs = 12'000;
// The objects 1 to 9 are the ones that get misused, disturbed, paused and shown again.
constexpr int kLastObject = 9;

// Filled by position in scenes(), so the order of the fields matters.
struct Scene {
    const Level* level = nullptr;
    /// The same game stands beside it.
    bool hasTwin = false;
    /// Each round gives the game other settings.
    bool hasOtherSettings = false;
    /// Each round takes things away from under it: pictures, texts, sounds, settings, a film and a screen.
    bool hasGaps = false;
};

// Also gives the tests their names, so the text must differ between scenes and hold only letters,
// digits and underscores.
void PrintTo(const Scene& scene, std::ostream* out) {
    *out << scene.level->name << (scene.hasTwin ? "Twice" : "") << (scene.hasOtherSettings ? "WithOtherSettings" : "")
         << (scene.hasGaps ? "WithGaps" : "");
}

// Three scenes for each level, and a fourth with a twin unless the level takes every press, which
// would leave nothing for the other game. The scenes keep pointers into levels(), which has to
// outlive them.
std::vector<Scene> scenes() {
    std::vector<Scene> all;
    for (const Level& level : levels()) {
        all.push_back({&level});
        if (!level.takesEveryPress)
            all.push_back({&level, true});
        all.push_back({&level, false, true});
        all.push_back({&level, false, false, true});
    }
    return all;
}

/// Whether a state begins another round, or gives the player of a lost one a move again.
bool playsOn(std::string_view level, std::string_view state, bool isLost) {
    using States = std::set<std::string_view>;
    // States that take back or change something on the board, and so may give a lost game a move
    // again.
    static const States kThinking{"undo",        "remove_color", "remove_single", "shuffle_cols",
                                  "rotate_left", "rotate_right", "del_last",      "load"};
    static const States kPuzzle{"beg", "open", "start", "init", "mix"};
    // These begin another round whether the game was won or lost.
    static const std::map<std::string_view, States> kAnew{{"match10", {"load"}},
                                                          {"firstshooter", {"resume"}},
                                                          {"secondshooter", {"resume"}},
                                                          {"memo", {"beg"}},
                                                          {"memoown", {"beg"}},
                                                          {"memocopy", {"beg"}},
                                                          {"jigsaw", kPuzzle},
                                                          {"slidepuzzle", kPuzzle},
                                                          {"neighbours", kPuzzle},
                                                          {"digitz", {"init"}},
                                                          {"hiddenlist", {"init"}},
                                                          {"dragbox", {"hint", "delay_hint"}},
                                                          {"patchwork", {"init", "mix", "mix_and_fly"}},
                                                          {"inventory", {"reset", "active"}}};
    // These count only after a loss: a won game must not tell of another end because of them.
    static const std::map<std::string_view, States> kRescue{
        {"collapse", kThinking},
        {"match10", kThinking},
        {"2048", {"undo", "mix"}},
        {"digitz", {"undo", "mix"}},
        {"dragbox", {"undo"}},
        {"gemslider", {"spray", "cross_bomb", "break_gem", "unlock_gem", "mix_field", "remove_color"}}};
    // A level without an entry has no such states.
    const auto holds = [&](const std::map<std::string_view, States>& states) {
        const auto found = states.find(level);
        return found != states.end() && found->second.contains(state);
    };
    // For digitz, "undo" plays on after a loss but not after a win, while "init" and "restart" do
    // so after both.
    return state == "restart" || holds(kAnew) || (isLost && (state.starts_with("bonus") || holds(kRescue)));
}

/// A level in the hands of someone who points, drags and presses keys at random, as the seed has it.
class Round : public SceneRig {
public:
    Round(const Scene& scene, std::uint32_t seed)
        : m_level(*scene.level), m_hasTwin(scene.hasTwin), m_hasGaps(scene.hasGaps), m_dice(seed) {
        log.on = false;
        writeFiles(m_level, project);
        // Half of the rounds with gaps run as a build and the others as an open project. The texts
        // have to go before either is set up, so that nothing has read them yet.
        const bool isBuild = m_hasGaps && m_dice.below(2) == 0;
        settings = isBuild ? "in a build: " : "";
        if (m_hasGaps && takesAway("texts"))
            std::filesystem::remove(project / "text.xml");
        isBuild ? becomeBuild() : openProject();
        addImages(media);
        engine().random.seed(seed);
        // Starts from the level's own objects, which stay unchanged in a plain or twin scene.
        OtherSettings other{m_level.objects};
        if (scene.hasOtherSettings)
            other = withRandomSettings(m_level.objects, m_dice);
        else if (m_hasGaps)
            other = withoutSomeSettings(m_level.objects, m_dice);
        if (m_hasGaps)
            removeMedia();
        settings += other.changes;
        const std::string game =
            R"(<obj id="52" type="machine"><st id="idle"/><st id="on"><set obj="1" par="vis" val="1"/>
            </st><st id="off"><set obj="1" par="vis" val="0"/></st></obj>)" +
            tally(Level::kWon) + tally(Level::kLost) + other.objects;
        // The film's file doesn't exist, and its end is to be counted by object 53, which
        // hasOpened() reads. Button 55 stands apart from the game for hasWayOn().
        const std::string besideGaps =
            tally(kOpened) + R"(<obj id="54" type="video" file="gone.ogv" state="play"><nst obj="53" st="count"/></obj>
                <obj id="55" type="button" x="740" y="560" w="50" h="30"/>)";
        // The twin is made from the game's text alone, so the options object exists once.
        load(R"(<obj id="60" type="options"/>)" + game + (m_hasTwin ? twinOf(game) : "") +
                 (m_hasGaps ? besideGaps : ""),
             m_level.scene);
    }

    /// Also sets states from outside, initialises objects and leaves the screen, at any moment.
    void misuse(int steps) {
        for (; steps > 0; --steps) {
            // Fetched anew for each step, since a revisit in the step before may have replaced the
            // objects.
            GObject* object = anyObject();
            // Of twelve, one initialises, one toggles visibility, three set a state and six point.
            // The remaining one leaves the screen, but only one time in ten, so about once in 120
            // steps.
            switch (m_dice.below(12)) {
            case 0:
                object->init();
                break;
            case 1:
                object->visible = !object->visible;
                break;
            case 2:
                if (m_dice.below(10) == 0)
                    revisit();
                break;
            case 3:
            case 4:
            case 5:
                if (const StateNames names = object->stateNames(); !names.empty())
                    object->state(names[m_dice.below(static_cast<int>(names.size()))]);
                break;
            default:
                point();
            }
            pass();
        }
    }

    /// Shows the screen anew, or restarts a game that can do that by itself.
    void begin(bool onTheSpot) {
        // Only a level that begins with one of these states can start again without leaving the
        // screen.
        const auto restarts = [](const Level::Command& command) {
            return std::string_view(command.state) == "restart" || std::string_view(command.state) == "mix";
        };
        // Misuse may have hidden them, and a hidden game could not be played.
        for (int id = 1; id <= kLastObject; ++id) {
            if (GObject* object = engine().objects.at(id))
                object->visible = true;
        }
        if (!onTheSpot || std::ranges::none_of(m_level.begin, restarts))
            revisit();
        // The first deal may already leave no move.
        m_formerEnds = allEnds();
        // Read after the revisit, so that whatever it leaves in the tallies is the zero of this
        // game, and before the commands, so that an end they cause is counted.
        m_formerWins = static_cast<int>(object(Level::kWon).x);
        for (const Level::Command& command : m_level.begin) {
            object(command.object).state(command.state);
            if (m_hasTwin)
                object(twinId(command.object)).state(command.state);
        }
        // From here on half of the gestures inside the level's area go to the twin.
        m_playsTwin = m_hasTwin;
    }

    void play(int steps) {
        for (; steps > 0; --steps) {
            // Of 100 steps, 3 pause, 7 resume and 3 press a button of the level. The last need a
            // button and a game still going on, and otherwise turn into pointing like the rest.
            if (const int choice = m_dice.below(100); choice < 3)
                pause();
            else if (choice < 10)
                resume();
            else if (choice < 13 && !m_level.buttons.empty() && ends() == 0)
                pressButton();
            else
                point();
            pass();
        }
    }

    /// Sets states that neither begin another round nor give the player a move again, and goes on pointing.
    void disturb(int steps) {
        for (; steps > 0; --steps) {
            GObject* object = anyObject();
            const StateNames names = object->stateNames();
            // One step in three points, and so does each step with an object that has no states.
            if (m_dice.below(3) == 0 || names.empty()) {
                point();
            } else if (const StateName& next = names[m_dice.below(static_cast<int>(names.size()))];
                       !next.use.empty() && !playsOn(m_level.name, next.name, wins() == 0)) {
                // Noted before the state is set, for example as "1:hint ", so that the failure
                // message lists the states in their order. A state that would play on is passed
                // over, and the step only lets time pass.
                disturbances += formatText("%d:%s ", object->id(), std::string(next.name).c_str());
                object->state(next.name);
            }
            pass();
        }
    }

    /// Lets go of everything.
    void rest() {
        // Ends whatever is still held or paused, since a paused game would neither finish its
        // animations nor tell of its end.
        m_playsTwin = false;
        release(0, 0);
        resume();
        constexpr int kCalmFrameMs = 100;
        std::set<std::size_t> lastPictures;
        for (int time = 0; time < kCalmMs; time += kCalmFrameMs) {
            // Of 120 steps the first 60 only pass time. The other 60 are drawn, and a picture that
            // is the same in all of them has come to rest.
            if (time < kCalmMs / 2) {
                tick(kCalmFrameMs);
            } else {
                frame(kCalmFrameMs);
                lastPictures.insert(pictureHash());
            }
        }
        m_standsStill = lastPictures.size() == 1;
    }

    /// Every other one after misuse.
    void playGame(int number) {
        // Game 0 shows the screen anew, 1 and 3 follow misuse, and 2 begins on the spot where the
        // level can do that. A misused game splits its steps, 150 of misuse and 150 of play, so
        // each game costs the same.
        const bool isMisused = number % 2 == 1;
        if (isMisused)
            misuse(kStepsInAGame / 2);
        begin(number % 4 == 2);
        play(isMisused ? kStepsInAGame / 2 : kStepsInAGame);
        rest();
    }

    // The tally goes on counting from game to game: at 3 before this game and 4 now, it is one
    // win.
    [[nodiscard]] int wins() { return static_cast<int>(object(Level::kWon).x) - m_formerWins; }
    /// How often the game has been won or lost.
    [[nodiscard]] int ends() { return allEnds()[0] - m_formerEnds[0]; }
    // Without a twin both sides are 0.
    [[nodiscard]] int endsOfTwin() { return allEnds()[1] - m_formerEnds[1]; }

    /// Goes on pointing, and tells whether that surely changes the picture: at once, or one that has stood still.
    [[nodiscard]] bool answers() {
        constexpr int kMostGestures = 400;
        constexpr int kGesturesAfterTheEnd = 50;
        // The limit is asked for anew each time. A game that ends at gesture 60 stops there, as 60
        // is beyond 50, while one that had ended before gets its 50 gestures, in which it might
        // wrongly tell of its end again.
        for (int gesture = 0; gesture < (ends() == 0 ? kMostGestures : kGesturesAfterTheEnd); ++gesture) {
            // Draws without letting time pass, so the difference between the two pictures can only
            // come from the gesture.
            frame(0);
            const std::size_t before = pictureHash();
            point();
            frame(0);
            const bool changesAtOnce = pictureHash() != before;
            frame(kWatchedFrameMs);
            // A change that shows only after some time might be an animation of the game itself,
            // so it counts only if the picture stood still before. An ended game never answers,
            // whatever changes.
            if (ends() == 0 && (changesAtOnce || (m_standsStill && pictureHash() != before)))
                return true;
        }
        return false;
    }

    /// The next picture while the player goes on pointing, or does nothing.
    [[nodiscard]] std::size_t nextPicture(bool points) {
        if (points)
            point();
        // The same length whether the player points or not, so that two rounds stay comparable.
        frame(kWatchedFrameMs);
        return pictureHash();
    }

    /// Whether the film before the game, which is missing, has let it begin.
    [[nodiscard]] bool hasOpened() { return !m_hasGaps || object(kOpened).x > 0; }
    /// Whether a button beside the game can be pressed.
    [[nodiscard]] bool hasWayOn() {
        // Exists only in a scene with gaps. The click has to hit the button placed at 740, 560 in
        // the constructor.
        auto& button = object<GButton>(kWayOn);
        const int before = button.runCount();
        click(760, 570);
        return button.runCount() > before;
    }

    std::string settings;
    std::string disturbances;
    /// A game that has lost a picture may not be playable.
    bool lacksPictures = false;
    /// Points all over the screen, since some settings move what there is to press.
    bool searches = false;

private:
    static constexpr int kWatchedFrameMs = 60;
    // Has to equal the x of object 99 in twinOf().
    static constexpr float kTwinOffset = 800;
    static constexpr int kOpened = 53;
    static constexpr int kWayOn = 55;
    static constexpr int kGoneScreenId = 999;

    // Says yes one time in three and notes it for the trace. Each call draws from the dice, so
    // adding or moving one changes what all later choices of a seed are.
    [[nodiscard]] bool takesAway(const std::string& what) {
        if (m_dice.below(3) != 0)
            return false;
        settings += "no " + what + ' ';
        return true;
    }
    void removeMedia() {
        if (takesAway("sounds"))
            engine().sound = nullptr;
        // The dice are drawn only for pictures that exist.
        for (int image = 0; image < 30; ++image) {
            const ImageFrame* frame = media.images.findImage(image, 0);
            if (!frame || !takesAway("picture " + std::to_string(image)))
                continue;
            // Set for both kinds of loss, since either may leave the game unplayable. The second
            // kind marks the texture as broken and, in the same statement, as not in video memory.
            lacksPictures = true;
            // Either only its file is missing, or all that is known of it.
            if (m_dice.below(2) == 0)
                media.images.destroyClip(image);
            else
                frame->texture->inVram = !(frame->texture->broken = true);
        }
    }

    // The ends of the game come first, those of its twin second.
    [[nodiscard]] std::array<int, 2> allEnds() {
        const auto count = [this](int id) { return static_cast<int>(object(id).x); };
        return {count(Level::kWon) + count(Level::kLost),
                m_hasTwin ? count(twinId(Level::kWon)) + count(twinId(Level::kLost)) : 0};
    }

    // Puts a 1 in front, as twinOf() does in the text: 1 becomes 11 and 52 becomes 152. Both have
    // to follow the same rule.
    static int twinId(int id) { return toInt("1" + std::to_string(id)); }
    /// The same objects with ids of their own. They lie on top, and some would keep every press on the screen.
    static std::string twinOf(const std::string& game) {
        // The value must begin with 1 to 9, so obj="-2" and id="0" stay as they are. An attribute
        // that refers to an object but is missing here would make the twin act on the first game.
        static const std::regex ids(
            R"re( (id|obj|objHnt|listener|match|table|inv|drop|hint|button|btnmine|bs)="([1-9]))re");
        // The outer image moves the whole twin 800 to the right. The second replacement gives each
        // object passClk="1".
        return R"(<obj id="99" type="image" x="800">)" +
               std::regex_replace(std::regex_replace(game, ids, R"( $1="1$2)"), std::regex("<obj id"),
                                  R"(<obj passClk="1" id)") +
               "</obj>";
    }

    [[nodiscard]] GObject* anyObject() {
        // Ends only if at least one of the objects 1 to 9 exists.
        while (true) {
            if (GObject* object = engine().objects.at(1 + m_dice.below(kLastObject)))
                return object;
        }
    }
    // Both are shares of the level's area: 0.5 and 0.5 give its middle.
    [[nodiscard]] GVec2f placeAt(float across, float down) const {
        return {m_level.area.x + across * m_level.area.w, m_level.area.y + down * m_level.area.h};
    }
    /// Sometimes elsewhere on the screen, or just outside.
    [[nodiscard]] GVec2f anywhere() {
        // A single column of many cells reaches far below the screen.
        if (searches && m_dice.below(4) == 0)
            return GVec2f{m_dice.unit(), m_dice.unit()} * 2000;
        // One time in twenty, or every other time while searching.
        if (m_dice.below(searches ? 2 : 20) == 0)
            return {m_dice.unit() * 900 - 50, m_dice.unit() * 700 - 50};
        // Drawn in a statement of its own because C++ leaves the order of function arguments open,
        // and the seed must give the same place with each compiler.
        const float across = m_dice.unit();
        const GVec2f place = placeAt(across, m_dice.unit());
        return m_playsTwin && m_dice.below(2) == 0 ? place + GVec2f{kTwinOffset, 0} : place;
    }

    // Of sixteen, five make a whole drag and five a click. A press, a release or a movement may
    // also come alone, so the game meets them without their counterparts.
    void point() {
        const GVec2f at = anywhere();
        switch (m_dice.below(16)) {
        case 0:
            return press(at.x, at.y);
        case 1:
            return release(at.x, at.y);
        case 2:
            return dragTo(at.x, at.y);
        case 3:
            return game().onWheel(m_dice.below(2) == 0 ? Wheel::TowardUser : Wheel::AwayFromUser, at);
        case 4:
            // Down and up are drawn separately, so the key let go is often not the one pressed.
            game().onKeyDown(Key::Left + m_dice.below(4));
            return game().onKeyUp(Key::Left + m_dice.below(4));
        case 5:
            return game().onMouseHover({at, false});
        case 6:
        case 7:
        case 8:
        case 9:
        case 10: {
            press(at.x, at.y);
            // Half of the drags go anywhere, the others at most 100 away in each direction, which
            // suits moves between neighbours.
            const GVec2f to =
                m_dice.below(2) == 0 ? anywhere() : at + GVec2f{m_dice.unit() - 0.5F, m_dice.unit() - 0.5F} * 200;
            // By way of the middle, so that the game sees a movement and not just a jump: from 100
            // to 300 it passes 200.
            dragTo((at.x + to.x) / 2, (at.y + to.y) / 2);
            dragTo(to.x, to.y);
            return release(to.x, to.y);
        }
        default:
            return click(at.x, at.y);
        }
    }
    // Needs a level with buttons, which play() checks.
    void pressButton() {
        const Level::Command& button = m_level.buttons[m_dice.below(static_cast<int>(m_level.buttons.size()))];
        object(button.object).state(button.state);
    }

    /// In a menu of the game, or by leaving its window.
    void pause() {
        if (m_dice.below(2) == 0) {
            game().onPause();
            m_isMinimised = true;
            return;
        }
        for (int id = 1; id <= kLastObject; ++id) {
            GObject* object = engine().objects.at(id);
            // Pauses only what can also be resumed. The insertion comes last, so that just the
            // objects really paused are remembered, and none is paused twice.
            if (object && object->findStateName("pause") && resuming(*object) && m_paused.insert(id).second)
                object->state("pause");
        }
    }
    void resume() {
        // Both records are emptied as they are read, so resuming without a pause does nothing.
        if (std::exchange(m_isMinimised, false))
            game().onResume(true);
        // The state surely exists, since pause() remembers no object without one.
        for (const int id : std::exchange(m_paused, {}))
            object(id).state(*resuming(object(id)));
    }
    /// The state that ends a pause.
    [[nodiscard]] static std::optional<std::string_view> resuming(const GObject& object) {
        // "resume" goes before "run" if an object has both.
        const auto resume = object.findStateName("resume");
        return resume ? resume : object.findStateName("run");
    }

    void revisit() {
        // Forgotten, so that a later resume() doesn't act on objects of the new visit.
        m_paused.clear();
        // Leaves for another screen first, so that coming back is a real change. With gaps, the
        // detour goes to an id of its own instead of the usual other screen.
        for (const int screen : {m_hasGaps ? kGoneScreenId : kOtherScreenId, kScreenId}) {
            // The frame of no length lets the navigation begin, and each screen must settle before
            // the next is asked for.
            engine().navigation.nextScreenId = screen;
            tick(0);
            ASSERT_TRUE(settle());
        }
    }

    /// A frame of any length, seldom drawn.
    void pass() {
        // A length listed twice comes twice as often. One frame in a thousand lasts 3'000'000 ms,
        // or 50 minutes, as if the computer had slept.
        constexpr int kLengths[] = {0, 1, 10, 16, 17, 40, 100, 100, 250, 250, 700};
        constexpr int kVeryLong = 3'000'000;
        const int length = m_dice.below(1000) == 0 ? kVeryLong : kLengths[m_dice.below(std::size(kLengths))];
        if (m_dice.below(20) == 0)
            frame(length);
        else
            tick(length);
    }
    // Clock and game advance by the same amount, so that code reading either sees the same time.
    // The console is emptied, or it would grow over thousands of steps.
    void tick(int length) {
        clock.elapsedMs += length;
        game().update(length);
        consoleLines().clear();
    }

    // Covers the vertices and the texts of what was drawn last, so a frame has to come before it.
    // Multiplying by 31 makes the order of the batches count. The value is good for comparing
    // within one run only.
    [[nodiscard]] std::size_t pictureHash() {
        std::size_t hash = 0;
        const auto add = [&hash](std::string_view bytes) { hash = hash * 31 + std::hash<std::string_view>()(bytes); };
        media.render.flush();
        for (const auto& batch : media.device.batches)
            add({reinterpret_cast<const char*>(batch.vertices.data()), batch.vertices.size() * sizeof(Vertex)});
        add(drawnTexts());
        return hash;
    }

    // A reference, so the level has to outlive the round.
    const Level& m_level;
    const bool m_hasTwin;
    const bool m_hasGaps;
    // Two rounds with the same scene and seed make the same choices as long as they get the same
    // calls, which takesInput() relies on.
    Random m_dice;
    std::set<int> m_paused;
    bool m_playsTwin = false;
    bool m_isMinimised = false;
    // Set by rest() and read by answers(), which therefore has to follow it.
    bool m_standsStill = false;
    std::array<int, 2> m_formerEnds{};
    int m_formerWins = 0;
};

/// Plays the round again up to the end of this game, and then pointing beside doing nothing. Tells whether that makes a
/// difference. Seldom it takes many gestures to hit upon a move.
bool takesInput(const Scene& scene, std::uint32_t seed, int game) {
    constexpr int kMostGestures = 80'000;
    Round pointing(scene, seed);
    Round waiting(scene, seed);
    for (Round* round : {&pointing, &waiting}) {
        // The earlier games need their answers() too, because its gestures draw from the dice and
        // change the scene. For the last game it is left out, so that both rounds part right after
        // the rest.
        for (int earlier = 0; earlier < game; ++earlier) {
            round->playGame(earlier);
            (void)round->answers();
        }
        round->playGame(game);
        // Only now, since searching draws more dice and would have made the repeated games differ
        // from the original ones.
        round->searches = true;
    }
    for (int gesture = 0; gesture < kMostGestures; ++gesture) {
        // Both rounds advance in each pass. As they were equal before, a difference in the picture
        // comes from pointing, and an animation that runs by itself shows in both.
        if (pointing.nextPicture(true) != waiting.nextPicture(false) || pointing.ends() > 0)
            return true;
    }
    return false;
}

using EveryGame = TestWithParam<Scene>;

TEST_P(EveryGame, TakesInputAgainOrHasToldOfItsEndOnce) {
    int steps = longForm("TESSARINE_GAMES_STEPS", kDefaultSteps);
    int won = 0;
    int lost = 0;
    // A seed serves up to ten games; the last one stops early once the steps are used up.
    for (auto seed = firstSeed(); steps > 0; ++seed) {
        // Not a trace, which a crash would take with it.
        std::cerr << "seed " << seed << std::endl;
        Round round(GetParam(), seed);
        SCOPED_TRACE(round.settings);
        for (int game = 0; game < kGamesInARound && steps > 0; ++game, steps -= kStepsInAGame) {
            round.playGame(game);
            // A film that can't be played must not keep the game from beginning.
            ASSERT_TRUE(round.hasOpened());
            // Before the ends are counted, so that its gestures after the end are covered by the
            // check.
            const bool answers = round.answers();
            ASSERT_LE(std::max(round.ends(), round.endsOfTwin()), 1) << "seed " << seed << ", game " << game;
            // Ordered by cost: replaying the round comes last and only if nothing else explains
            // the silence. Without some of its pictures a game may be stuck, but the screen must
            // still offer a way on.
            ASSERT_TRUE(answers || round.ends() == 1 ||
                        (round.lacksPictures ? round.hasWayOn() : takesInput(GetParam(), seed, game)))
                << "stuck with seed " << seed << ", game " << game;
            won += round.wins();
            lost += round.ends() - round.wins();
        }
    }
    std::cout << won << " won, " << lost << " lost\n";
}

using EndedGame = TestWithParam<Scene>;

TEST_P(EndedGame, TellsThatOnceWhateverIsAskedOfItAfterwards) {
    // 5 * 600 steps at 300 for each seed make ten rounds by default.
    int steps = longForm("TESSARINE_GAMES_STEPS", 5 * kDefaultSteps);
    int ended = 0;
    for (auto seed = firstSeed(); steps > 0; ++seed, steps -= kStepsInAGame) {
        std::cerr << "seed " << seed << std::endl;
        Round round(GetParam(), seed);
        SCOPED_TRACE(round.settings);
        round.begin(false);
        // Five parts of 60 steps, so that play stops soon after the end and doesn't use up the
        // round.
        for (int part = 0; part < 5 && round.ends() == 0; ++part)
            round.play(kStepsInAGame / 5);
        // An end may be told only after the last animation, so the game rests before it is judged.
        round.rest();
        if (round.ends() == 0)
            continue;
        // Printed at the end, since undecided rounds are skipped and prove nothing.
        ++ended;
        round.disturb(kStepsInAGame / 3);
        // Gives a second end, set off by the disturbance, time to be told before the count.
        round.rest();
        ASSERT_EQ(round.ends(), 1) << "seed " << seed << ": " << round.disturbances;
    }
    std::cout << ended << " ended\n";
}

// Only the plain scenes: one for each level, without twin, other settings or gaps.
INSTANTIATE_TEST_SUITE_P(Games, EndedGame, ValuesIn([] {
                             std::vector<Scene> plain;
                             for (const Level& level : levels())
                                 plain.push_back({&level});
                             return plain;
                         }()),
                         PrintToStringParamName());

INSTANTIATE_TEST_SUITE_P(Games, EveryGame, ValuesIn(scenes()), PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
