#pragma once

#include "tests/support/viewer/SceneRig.h"

namespace tessarine::test {

/// With no time passed. False when the screen does not load.
[[nodiscard]] inline bool visit(SceneRig& rig, int screen) {
    rig.engine().navigation.nextScreenId = screen;
    rig.frame(0);
    return rig.settle();
}

/// Leaves the scene for the other screen and comes back, with no time passed. False when either does not load.
[[nodiscard]] inline bool revisit(SceneRig& rig) {
    return visit(rig, SceneRig::kOtherScreenId) && visit(rig, SceneRig::kScreenId);
}

} // namespace tessarine::test
