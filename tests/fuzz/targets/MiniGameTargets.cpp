/*
 * Runs the small games on fuzzed files, parameters and saves. Most targets only name their files
 * and their object and leave the rest to play(), which clicks around and walks through the states.
 * The dragbox takes the input as a parameter and is played with drags, and the jigsaw save is
 * decoded and solved without a scene.
 */
#include "tests/fuzz/targets/InputFiles.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/games/jigsaw/PuzzleSave.h"

#include <gtest/gtest.h>

namespace tessarine::fuzz {
namespace {

/// Plays the object 1 on the input's files: every state in turn, with presses and time between them.
void play(std::string_view input, std::initializer_list<InputFile> files, const std::string& objects) {
    test::SceneRig rig;
    // The length decides whether logging is on, so both ways are run, and the same input repeats
    // the same one.
    rig.log.on = input.size() % 2 == 0;
    rig.media.addImage(1, 40, 40, {.px = 20, .py = 20, .frames = 4});
    // The files have to be in place before the load below, since the objects refer to them by
    // name.
    writeFiles(rig.project, input, files);
    rig.load(objects);
    viewer::GObject& game = rig.object(1);
    for (const std::string_view state : game.stateNames()) {
        for (int i = 0; i < 4; ++i) {
            // The shift by 120 spreads the clicks to both sides of zero.
            rig.click(static_cast<float>(rig.engine().random.below(240) - 120),
                      static_cast<float>(rig.engine().random.below(240) - 120));
            // With four rounds, two seconds of game time pass before the next state is set.
            game.timer(500);
        }
        game.state(state);
    }
    rig.step();
    viewer::consoleLines().clear();
}

} // namespace

void digitz(std::string_view input) {
    play(input, {{"levels.xml"}},
         R"(<obj id="1" type="digitz" x="-120" y="-120" cell_res="1" levelFile="levels.xml" dPer="50,30,20"/>)");
}

void pipes(std::string_view input) {
    play(input, {{"levels.xml"}},
         R"(<obj id="1" type="pipes" res="1" cols="3" rows="3" free="1" levels_file="levels.xml"/>)");
}

void dragbox(std::string_view input) {
    test::SceneRig rig(
        R"(<obj id="1" type="dragbox" cols="4" rows="4" field_w="40" field_h="40" tmPreIn="0" tmIn="0" accel="9"/>)");
    viewer::GObject& game = rig.object(1);
    // Set before init() is called, so that the layout is already there when the game sets itself
    // up.
    game.setParam("cell_layout", input);
    game.init();
    const auto anywhere = [&] { return static_cast<float>(rig.engine().random.below(40)); };
    for (int move = 1; move <= 40; ++move) {
        // Gives the board 1200 milliseconds between two moves.
        for (int frame = 0; frame < 12; ++frame)
            game.timer(100);
        rig.step();
        rig.press(anywhere(), anywhere());
        rig.dragTo(anywhere(), anywhere());
        rig.release(0, 0);
        // Each fifth move is followed by a state: "undo" after 5, 15, 25 and 35, and "delay_hint"
        // after 10, 20, 30 and 40.
        if (move % 5 == 0)
            game.state(move % 2 == 0 ? "delay_hint" : "undo");
    }
}

void gemslider(std::string_view input) {
    play(input, {{"level.xml"}}, R"(<obj id="1" type="gemslider" res="1" color_1_res="1" level_file="level.xml"/>)");
}

void memo(std::string_view input) {
    play(input, {{"level.xml"}}, R"(<obj id="1" type="memory" lvlfile="level.xml" rules_preset="1" mod="2" tmOpen="0">
        <memoClassicPars/><player/><player pltype="1" pltime="0"/><bonus bonusType="1"/></obj>)");
}

void jigsaw(std::string_view input) {
    play(input, {{"level.xml"}},
         R"(<obj id="1" type="puzzle" res="1" lvlfile="level.xml" rules_preset="1" load="0"/>)");
}

void jigsawsave(std::string_view input) {
    using viewer::jigsaw::PuzzleBoard;
    using viewer::jigsaw::PuzzleSave;
    // The same bytes are tried against two different boards, as decoding depends on the shape.
    for (const PuzzleBoard& shape : {PuzzleBoard(2, 2, 4), PuzzleBoard(2, 2, 0, true)}) {
        std::optional<PuzzleSave> save = PuzzleSave::decode(input, shape);
        if (!save)
            continue;
        // A save that was accepted once must be accepted again after encoding.
        EXPECT_TRUE(PuzzleSave::decode(save->encode(), shape));
        viewer::Random random;
        for (int swaps = 0; const auto slot = save->board.pickMisplaced(random); ++swaps) {
            // Each swap brings one piece home, so the number of swaps stays below the number of
            // pieces. Four pieces in one ring need three swaps, as the last one brings two home.
            // Without this limit a wrong board could loop forever.
            ASSERT_LT(swaps, shape.pieces.count());
            save->board.swapCells(*slot, save->board.pieces[*slot].home);
        }
    }
}

// The second piece has a fallback, so a short input still plays with a library of words. The level
// and the scores are missing when the input leaves them out.
void words(std::string_view input) {
    play(
        input, {{"level.xml"}, {"library.xml", "<a>no cat word</a>"}, {"scores.xml"}},
        R"(<obj id="2" type="machine"/><obj id="1" type="words" w="200" h="200" mletter="2" state="restart" rules_preset="1"
            levels_file="level.xml" scores_file="scores.xml"><lib path="library.xml"/></obj>)");
}

} // namespace tessarine::fuzz
