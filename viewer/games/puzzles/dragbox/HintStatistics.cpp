/*
 * Keeps running counts of visits, levels and hints in the options and sends them out as events.
 * The counts under the option keys last beyond a level, while levelHintsUsed belongs to the
 * current one and is cleared by the board. Without options the stored counts are skipped, but
 * level starts and finishes are still reported.
 */
#include "viewer/games/puzzles/dragbox/HintStatistics.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::dragbox {
namespace {

constexpr int kWindowSize = 10;
constexpr const char* kHintsInWindow = "dragbox_hints_used";
constexpr const char* kLevelsInWindow = "dragbox_hints_used_cur";
constexpr const char* kHintsInAll = "dragbox_hints_total";
constexpr const char* kLevelsSinceHint = "dragbox_hints_total_ls";

int countUp(GOptions& options, const char* key) {
    // Added in double, so a count at the largest int doesn't overflow before it is truncated.
    const int count = truncateToInt(options.getInt(key) + 1.0);
    options.setInt(key, count);
    return count;
}

} // namespace

void HintStatistics::updateHintWindow() const {
    GOptions* options = m_board.engine().options();
    if (!options)
        return;
    int hints = options->getInt(kHintsInWindow);
    // The eleventh visit closes the window: the hints of the ten before it are reported and set to
    // 0, and the visit itself becomes number 1 of the next window.
    if (countUp(*options, kLevelsInWindow) > kWindowSize) {
        m_board.engine().logEvent("hints_used", {{"count", std::to_string(std::exchange(hints, 0))},
                                                 {"time_span", std::to_string(kWindowSize)}});
        options->setInt(kLevelsInWindow, 1);
    }
    options->setInt(kHintsInWindow, hints);
}

void HintStatistics::countLevelStart() const {
    m_board.engine().logEvent("level_progress", {{"level start", levelName()}});
    if (GOptions* options = m_board.engine().options())
        countUp(*options, kLevelsSinceHint);
}

void HintStatistics::countHintUse() {
    ++levelHintsUsed;
    GOptions* options = m_board.engine().options();
    if (!options)
        return;
    countUp(*options, kHintsInWindow);
    m_board.engine().logEvent("hint_was_used",
                              {{"hints total", std::to_string(countUp(*options, kHintsInAll))},
                               {"levels passed", std::to_string(std::int64_t{options->getInt(kLevelsSinceHint)} - 1)},
                               {"level name", levelName()}});
    // The current level counts as the first, which is why 1 is taken off in the report: after
    // three more level starts the count is 4, and the next hint reports 3.
    options->setInt(kLevelsSinceHint, 1);
}

void HintStatistics::countLevelFinish() const {
    const Engine& engine = m_board.engine();
    const std::string name = levelName();
    const std::string hints = std::to_string(levelHintsUsed);
    engine.logEvent("hint_level_group", {{"level name", name}, {"count", hints}});
    engine.logEvent("hint_level_common", {{"name " + name, hints}});
    engine.logEvent("level_progress", {{"level finish", name}});
    // The flag is kept per level name, so "level_done" is sent for the first finish and not for
    // repeats.
    if (GOptions* options = engine.options(); options && options->getInt("Fl301_" + name) == 0) {
        options->setInt("Fl301_" + name, 1);
        engine.logEvent("level_done", {{"level name", name}});
    }
}

} // namespace tessarine::viewer::dragbox
