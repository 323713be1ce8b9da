/*
 * Reads the rules of a level from its parameters and works out the points for a deletion. The
 * constructor starts from the defaults of the members and replaces a value where the given one is
 * acceptable. The layout is chosen after the size, run length and goal are known, because it
 * depends on them.
 */
#include "viewer/games/puzzles/dragbox/rules/GDragBoxParams.h"

namespace tessarine::viewer::dragbox {
namespace {

/// The lowest rows hold each colour once, and so many of them that it makes a run.
std::string evenLayout(int cols, int rows, int runLength) {
    constexpr int kMostColours = 9;
    std::string text;
    for (int row = 0; row < rows; ++row) {
        // With 5 columns, 4 rows and runs of 3, row 0 is empty and the others read 2,3,4,5,1 then
        // 3,4,5,1,2 then 4,5,1,2,3. Each colour comes three times. Beyond nine columns the colours
        // repeat within a row.
        for (int col = 0; col < cols; ++col)
            text += std::to_string(row < rows - runLength ? 0 : (col + row) % std::min(cols, kMostColours) + 1) + ',';
        text += '|';
    }
    return text;
}

} // namespace

GDragBoxParams::GDragBoxParams(const GData& params) {
    const auto readAtLeast = [&](std::string_view key, int least, int& value) {
        if (const int given = params.getInt(key, value); given >= least)
            value = given;
    };
    const auto readTime = [&](std::string_view key, float& time) {
        time = static_cast<float>(params.getInt(key, truncateToInt(time)));
    };
    readAtLeast("cols", 1, cols);
    readAtLeast("rows", 1, rows);
    readAtLeast("base_score", 0, baseScore);
    steps = params.getInt("steps", steps);
    runLength = params.getInt("delete", runLength);
    doublesScore = params.getBool("type_score");
    if (const float factor = params.getFloat("koef_score", scoreFactor); factor >= 0)
        scoreFactor = factor;
    // Without this switch both goal values are ignored and the board has to be cleared.
    if (params.getBool("override_goal")) {
        goalIsClear = params.getInt("goalClear", 1) != 0;
        goalScore = params.getInt("goalScore");
    }
    const GDragBoxParams usual;
    if (const std::string* text = params.findAttr("cell_layout"))
        layout = *text;
    else if (goalIsClear && (cols < usual.cols || rows < usual.rows || runLength != usual.runLength))
        layout = evenLayout(cols, rows, runLength);
    // A box that did not move would hold the game up for ever.
    if (const float given = params.getFloat("veloc"); given > 0)
        speed = given;
    if (const float given = params.getFloat("accel"); given > 0)
        acceleration = given;
    appearance = static_cast<Appearance>(params.getInt("appear_t"));
    readTime("tmPreIn", preAppearTime);
    readTime("tmIn", appearTime);
    readTime("tmPreOut", preDisappearTime);
    readTime("tmOut", disappearTime);
    readTime("del_delay", deleteDelay);
}

double GDragBoxParams::gain(int count) const {
    // Fewer boxes than a run still earn the base score, so the caller must leave out a count of
    // zero. With runs of 3, base 100 and factor 1, six boxes have a surplus of 3: 800 points if
    // doubling, otherwise 100 + 100 + 200 + 300 = 700.
    const int surplus = std::max(count - std::max(runLength, 0), 0);
    if (doublesScore)
        return truncateToInt(baseScore * std::pow(2.0 * scoreFactor, surplus));
    double points = baseScore;
    for (int box = 1; box <= surplus; ++box)
        points += truncateToInt(static_cast<float>(box) * static_cast<float>(baseScore) * scoreFactor);
    return points;
}

} // namespace tessarine::viewer::dragbox
