/*
 * Plays two bubble games, a bs and a bs2 object, on levels taken from the input. Both share the
 * same attributes and save their state. After a few shots they are started again, so that reading
 * the saved state is tried as well.
 */
#include "tests/fuzz/targets/InputFiles.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::fuzz {

void bubbles(std::string_view input) {
    constexpr int kLongestStepMs = 102;
    constexpr int kFramesForAShot = 12;
    test::SceneRig rig;
    rig.log.on = false;
    rig.media.addImage(1, 22, 22);
    writeFiles(rig.host.folder, writeFiles(rig.project, input, {{"levels.xml"}}), {{viewer::GOptions::kFile}});
    const std::string common = R"(w="800" h="600" fbx="70" fby="250" levelFile="levels.xml" passClk="2" save="1"
        bomb1prob="20" bomb2prob="20" bomb3prob="20" rules_preset="1" cmap="1" res1="1" resf1="1")";
    rig.load(R"(<obj id="9" type="options"/><obj id="1" type="bs" opt="first" )" + common + R"(/>
        <obj id="2" type="bs2" opt="second" )" +
             common + R"(><fpargear vel="900"/><fparfire num="1"/><fparfog num="1"/></obj>)");
    for (const float x : {70, 70, 20, 110, 70}) {
        // Twelve steps of 102 ms let 1224 ms of game time pass before each click.
        for (int frame = 0; frame < kFramesForAShot; ++frame)
            rig.game().update(kLongestStepMs);
        rig.click(x, 180);
    }
    // From what they have saved.
    rig.object(1).start();
    rig.object(2).start();
    rig.frame(kLongestStepMs);
    // The console lines outlive the rig and would pile up from input to input.
    viewer::consoleLines().clear();
}

} // namespace tessarine::fuzz
