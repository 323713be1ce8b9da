/*
 * Loads the input as the level file of a small match-three board and plays it by taking the moves
 * that the board's own search finds. Play ends after 40 ticks, or earlier when the level makes the
 * grid too large.
 */
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/games/match3/board/GBoard.h"

namespace tessarine::fuzz {

void jewels(std::string_view input) {
    // A larger board only takes longer to play.
    constexpr int kMostCellsPlayed = 400;
    test::SceneRig rig;
    // Has to be there before the load, since the object names it as its level file.
    rig.project.write("levels.xml", input);
    rig.load(
        R"(<obj id="1" type="bejewelled" cols="5" rows="5" levelFile="levels.xml" levelNum="1" rules_preset="0" g="0"
        tmRot="0" tmMov="0" tmDel="0" nt_chocotime="1" override="1" numTokenTypes="5" numBomb="7" numCross="8"
        override_score="1" scoreTokens="1,2" scoreUnlock="1,2"><tokens/><tokens/></obj>)");
    auto& board = rig.object<viewer::match3::GBoard>(1);
    for (int tick = 0; tick < 40 && board.board().grid.size() <= kMostCellsPlayed; ++tick) {
        rig.step();
        // Clicks are made only while the board is in "sel1" and a move exists. In other ticks the
        // board just gets its step.
        if (!board.isState("sel1") || !board.search().hasMoves())
            continue;
        // The move is asked for once, before the first click, while the position of each cell is
        // asked for again at each click.
        for (const int cell : viewer::match3::Chain(board.search().move()))
            rig.click(board.cellOnScreen(cell).x, board.cellOnScreen(cell).y);
    }
}

} // namespace tessarine::fuzz
