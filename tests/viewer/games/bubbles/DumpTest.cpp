/*
 * Checks the text that the field's two debug dumps write to the engine log once a match of three
 * has been taken off the board.
 */
#include "tests/support/media/RecordingEngineLog.h"
#include "tests/viewer/games/bubbles/Fields.h"

namespace tessarine::viewer::bubbles {
namespace {

TEST(Dumps, ListWhatWasRemovedAndEveryNode) {
    BoardRig rig("2 2 2");
    rig.board.removals.removeMatch({0, 0});
    // Starts recording after the removal, so the text searched is that of the dumps.
    const test::RecordingEngineLog log;
    rig.field.printCalcBubbles();
    rig.field.printPosVel();
    for (const char* part : {"PrintCalcBubbles()\n (2, 3)", " (2, 37.0, 13.0, 37.0, 13.0, 0.0, 0.0)", "dt = "})
        EXPECT_NE(log.text.find(part), log.text.npos) << part;
}

} // namespace
} // namespace tessarine::viewer::bubbles
