#pragma once

#include "viewer/games/puzzles/dragbox/rules/Layout.h"

#include <algorithm>

namespace tessarine::viewer::dragbox {

/// Leads the player through a level's stored solution, as far as hints have unlocked it.
struct GDragBoxHint {
    /// What a move changes and undo brings back.
    struct Progress {
        /// -1 once the player has left the solution.
        int stepIndex = 0;
        bool onTrack = true;
        /// The next move is an unlocked step, and no other is accepted.
        bool withinUnlocked = false;
        bool marksVisible = false;
    };

    /// All its cells are nowhere when there is none.
    [[nodiscard]] HintStep currentStep() const {
        return progress.stepIndex >= 0 && progress.stepIndex < std::ssize(steps) ? steps[progress.stepIndex]
                                                                                 : HintStep{};
    }
    /// How many steps the player has made of the solution. One who has left it begins again.
    [[nodiscard]] int stepsDone() const { return progress.onTrack ? progress.stepIndex : 0; }
    [[nodiscard]] bool hasNextStep() const { return stepsDone() < std::ssize(steps); }
    /// Not when the solution has come to its end, or the board would admit no move at all.
    [[nodiscard]] bool binds() const { return progress.withinUnlocked && currentStep().first != kNowhere; }
    [[nodiscard]] bool isShown() const { return progress.withinUnlocked && progress.marksVisible; }

    [[nodiscard]] bool admitsPress(GridPos at) const {
        const HintStep step = currentStep();
        return !binds() || at == step.first || at == step.second || at == step.third;
    }
    [[nodiscard]] bool admitsMove(GridPos from, GridPos to) const {
        const HintStep step = currentStep();
        return !binds() || (step.third != kNowhere ? from == step.second && to == step.third
                                                   : to == step.first || to == step.second);
    }
    /// Whether a move is between two cells of the step.
    [[nodiscard]] bool matchesMove(GridPos from, GridPos to) const {
        const HintStep step = stepOrLast(progress.stepIndex);
        const auto isNamed = [&](GridPos at) { return at == step.first || at == step.second || at == step.third; };
        return isNamed(from) && isNamed(to);
    }
    [[nodiscard]] bool isPreviousFrom(GridPos at) const { return stepOrLast(progress.stepIndex - 1).first == at; }

    void follow(GridPos from, GridPos to, int movesMade) {
        progress.onTrack = matchesMove(from, to);
        progress.stepIndex = progress.onTrack ? progress.stepIndex + 1 : -1;
        progress.withinUnlocked = movesMade < unlockedSteps;
        showMarks(false);
    }
    void leaveTrack() {
        progress.onTrack = false;
        progress.stepIndex = -1;
    }
    void showMarks(bool shown) {
        if (progress.withinUnlocked)
            progress.marksVisible = shown;
    }
    void setUnlockedSteps(int count, int most) { unlockedSteps = std::max(std::min(count, most), 0); }

    std::vector<HintStep> steps;
    Progress progress;
    int unlockedSteps = 0;
    /// The level has ended.
    bool closed = false;
    /// The only cell at which a box may leave the teleport; nowhere when any will do.
    GridPos teleportCell = kNowhere;

private:
    [[nodiscard]] HintStep stepOrLast(int index) const {
        return index < 0 || steps.empty() ? HintStep{} : steps[std::min<std::size_t>(index, steps.size() - 1)];
    }
};

} // namespace tessarine::viewer::dragbox
