#pragma once

#include <algorithm>
#include <cstdint>

namespace tessarine::viewer::bubbles {

/// The numbers of a game that outlast a shot, and that a saved game keeps.
struct GameRecord {
    static constexpr int kCustomSkill = 4;
    /// In this mode the score is the number of shots.
    static constexpr int kModeCountShots = 1;

    int score = 0;
    /// The misses that bring a row, and how many of them are left.
    int steps = 0;
    int stepsLeft = 0;
    int colorCount = 1;
    /// Milliseconds toward the next step of a game in which rows come by time.
    int rowTimer = 0;
    int shots = 0;
    int destroyed = 0;
    int linesAdded = 0;
    int gameTime = 0;
    int removingShots = 0;
    int mode = 0;
    int skill = 0;
    /// Of the score.
    int bubblePoints = 0;
    int comboPoints = 0;
    /// Hits in a row.
    int combo = 0;

    [[nodiscard]] bool countsShots() const { return mode == kModeCountShots; }
    /// The fewer colours are left, the more rows come at once. A level may hold more colours than it declares.
    [[nodiscard]] int rowsDue(int colorsPresent) const { return std::max(colorCount - colorsPresent, 0) + 1; }
    /// Counts a miss, or a period of a timed game, and tells whether a row is due.
    bool countStep(int gameKind, int colorsPresent, int customSteps);
};

/// The values of "knd".
inline constexpr int kRowsByMisses = 0;
inline constexpr int kRowsByTime = 1;

/// Adds without running over: scores double with every colour that vanishes.
void addTo(int& total, std::int64_t amount);

} // namespace tessarine::viewer::bubbles
