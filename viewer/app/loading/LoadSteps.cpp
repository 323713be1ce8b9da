/*
 * Keeps the current load step with its timing, and turns the progress within the step into
 * progress of the whole load through the kSteps table.
 */
#include "viewer/app/loading/LoadSteps.h"

#include "viewer/base/GameClock.h"
#include "viewer/base/Log.h"

namespace tessarine::viewer {
namespace {

struct StepInfo {
    const char* name;
    /// The share of the load that is done when the step begins, and the step's own.
    float before;
    float weight;
};

// Indexed by LoadStep, so the rows must keep the order of that enum. From LOAD_TEXTS to
// LOAD_FIRST_SCREEN_RESOURCES the weights add up to 1.
constexpr StepInfo kSteps[] = {
    {"LOAD_IDLE", 0, 0},
    {"BEGIN_LOAD_FIRST_SCREEN", 0, 0},
    {"BEGIN_LOAD_NEXT_SCREEN", 0, 0},
    {"LOAD_CONFIGS", 0, 0},
    {"LOAD_PROGRESS_RESOURCES", 0, 0},
    {"LOAD_TEXTS", 0, 0.1F},
    {"LOAD_LAYOUT", 0.1F, 0.2F},
    {"LOAD_INIT_GLOBAL_SCREENS", 0.3F, 0.3F},
    {"LOAD_FIRST_SCREEN_RESOURCES", 0.6F, 0.4F},
    {"LOAD_NEXT_SCREEN_RESOURCES", 0, 1},
    {"LOAD_ERROR", 1, 0},
    {"LOAD_COMPLETE", 1, 0},
};

} // namespace

const char* LoadSteps::getLoadStepName() const {
    return kSteps[static_cast<int>(m_step)].name;
}

void LoadSteps::stepNext(LoadStep step) {
    const std::int64_t now = m_clock.milliseconds();
    logMessage("\nGViewer::stepNext step %s complete, elapsed time %d ms\n", getLoadStepName(),
               m_startTime == 0 ? 0 : static_cast<int>(now - m_startTime));
    // Changed between the two messages, so the first names the step that ends and the second the
    // one that begins.
    m_step = step;
    m_startTime = now;
    stepProgress = 0;
    begun = false;
    logMessage("\nGViewer::stepNext ----------------------------- %s --------------------------------------\n",
               getLoadStepName());
}

float LoadSteps::progress() const {
    const StepInfo& info = kSteps[static_cast<int>(m_step)];
    // Half of LOAD_LAYOUT gives 0.1 + 0.2 * 0.5 = 0.2.
    return info.before + info.weight * stepProgress;
}

} // namespace tessarine::viewer
