#pragma once

#include "tests/support/viewer/SceneRig.h"

#include <algorithm>
#include <array>

namespace tessarine::test {

/// Leaves the scene for the other screen and comes back, with no time passed. False when either does not load.
[[nodiscard]] inline bool revisit(SceneRig& rig) {
    return std::ranges::all_of(std::array{SceneRig::kOtherScreenId, SceneRig::kScreenId}, [&](int screen) {
        rig.engine().navigation.nextScreenId = screen;
        rig.frame(0);
        return rig.settle();
    });
}

} // namespace tessarine::test
