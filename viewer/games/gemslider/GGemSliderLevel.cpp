/*
 * Builds a level out of its element, or logs why it cannot. Load finds the element and passes it
 * to read, which checks that there is a field of a sensible size before it makes a grid. The
 * field's text then fills the grid token by token. Characters that are no digits count as zero
 * there instead of failing the level.
 */
#include "viewer/games/gemslider/GGemSliderLevel.h"

#include "viewer/base/Log.h"
#include "viewer/games/common/Digits.h"

#include <algorithm>

namespace tessarine::viewer::gemslider {
namespace {

// Sides stand at the even places, with commas between them. A character that names no side is
// skipped, but a missing comma ends the list, and the sides read so far are kept.
std::vector<Side> readSyncList(std::string_view text) {
    std::vector<Side> sides;
    for (std::size_t i = 0; i < text.size(); i += 2) {
        if (const int side = charToDigit(text[i]); side >= Top && side <= Left)
            sides.push_back(static_cast<Side>(side));
        if (i + 1 < text.size() && text[i + 1] != ',') {
            logMessage("GemSlider sync is wrong. It should be comma-separated list");
            break;
        }
    }
    return sides;
}

bool startsToken(char before, char character) {
    return std::string_view(" \t\r\n,").find(before) != std::string_view::npos &&
           (charToDigit(character) >= 0 || (character >= 'a' && character <= 'z') || character == '*');
}

/// A token is the cell, the gem and the lock. "*", like any character that is no digit, stands for none.
void readField(std::string_view text, GemGrid& grid) {
    constexpr std::size_t kTokenLength = 3;
    const auto valueAt = [&](std::size_t i) { return i < text.size() ? std::max(charToDigit(text[i]), 0) : 0; };
    std::size_t at = 0;
    for (auto node = grid.begin(); node != grid.end() && at < text.size(); ++node) {
        *node = {valueAt(at) > 0, static_cast<Kind>(valueAt(at + 1)), valueAt(at + 2)};
        // Here `at` is 3 or more, so `text[at - 1]` exists. In "110 120" the first token ends at
        // 3, the blank there is skipped and the next token starts at 4. Without the blank,
        // "110120" would fill a single node.
        for (at += kTokenLength; at < text.size() && !startsToken(text[at - 1], text[at]);)
            ++at;
    }
}

std::nullopt_t refuse(const char* why) {
    logMessage("\nGBSLevel::Load() error: field is %s", why);
    return std::nullopt;
}

} // namespace

std::optional<GGemSliderLevel> GGemSliderLevel::Load(const LevelChoice& choice) {
    if (choice.file.empty())
        return std::nullopt;
    const auto found = lookUpLevel(choice, {"GBSLevel::Load() document.LoadFile error", "GBSLevel::Load"});
    return found ? read(found->level) : std::nullopt;
}

std::optional<GGemSliderLevel> GGemSliderLevel::read(const LevelElement& element) {
    const LevelElement field = element.child("field");
    const int cols = element.getInt("scols");
    const int rows = element.getInt("srows");
    if (!field)
        return refuse("not specified");
    if (field.text().empty() || cols < 1 || rows < 1)
        return refuse("empty");
    // Caps the grid at 128 by 128, that is 16384 nodes, before it is made.
    if (cols > kLongestSide || rows > kLongestSide)
        return refuse("too large");

    // A missing steps_to_drop stays empty instead of becoming 0, so that the model can fall back
    // on the futile turns of its rules.
    GGemSliderLevel level{
        .grid = {cols, rows},
        .dropAmount = element.getInt("drop_amount"),
        .grayDropAmount = element.getInt("gray_drop_amount"),
        .stepsToDrop = element.findInt("steps_to_drop"),
        .syncGroups = {readSyncList(element.getStr("border_sync1")), readSyncList(element.getStr("border_sync2"))},
        .borderTimes = {element.getInt("border_time_top"), element.getInt("border_time_right"),
                        element.getInt("border_time_bottom"), element.getInt("border_time_left")}};
    readField(field.text(), level.grid);
    logLayers(level.grid, false);
    return level;
}

} // namespace tessarine::viewer::gemslider
