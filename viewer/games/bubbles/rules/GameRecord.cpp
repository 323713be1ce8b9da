/*
 * Keeps the arithmetic of scores and of the countdown to the next row.
 */
#include "viewer/games/bubbles/rules/GameRecord.h"

#include <limits>

namespace tessarine::viewer::bubbles {

void addTo(int& total, std::int64_t amount) {
    constexpr std::int64_t kMost = std::numeric_limits<int>::max();
    // The sum is taken in 64 bits and then clamped.
    total = static_cast<int>(std::clamp(total + amount, -kMost, kMost));
}

bool GameRecord::countStep(int gameKind, int colorsPresent, int customSteps) {
    constexpr int kHardSkill = 3;
    constexpr int kUsualSteps = 5;
    constexpr int kHardSteps = 3;
    rowTimer = 0;
    if (--stepsLeft >= 0)
        return false;
    // The allowance shrinks by one with every row. Once it runs out, 4 of 6 colours left give 4 -
    // 6 + 5 = 3.
    if (--steps < 0 && gameKind == kRowsByMisses) {
        if (skill == kCustomSkill)
            steps = customSteps;
        else if (skill >= 0 && skill <= kHardSkill)
            steps = colorsPresent - colorCount + (skill == kHardSkill ? kHardSteps : kUsualSteps);
    }
    stepsLeft = steps = std::max(steps, 0);
    return true;
}

} // namespace tessarine::viewer::bubbles
