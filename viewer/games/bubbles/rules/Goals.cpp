/*
 * Restores the joker goals of a saved game, or trims them to what can still be reached.
 */
#include "viewer/games/bubbles/rules/Goals.h"

namespace tessarine::viewer::bubbles {

void Goals::restore(const std::optional<ColorCounts>& saved, const GBSField& field) {
    if (saved) {
        jokers = *saved;
        return;
    }
    ColorCounts available = field.jokersRemoved;
    int sleeping = 0;
    for (const GBSBubble& bubble : field.cells()) {
        available[bubble.color] += bubble.kind == BSFunc::Joker;
        sleeping += bubble.kind == BSFunc::JokerGhost;
    }
    // A sleeping joker may count for any colour: 2 removed, 1 present and 1 asleep cut a goal of 5
    // to 4.
    for (std::size_t color = 0; color < jokers.size(); ++color)
        jokers[color] = std::min(jokers[color], available[color] + sleeping);
}

} // namespace tessarine::viewer::bubbles
