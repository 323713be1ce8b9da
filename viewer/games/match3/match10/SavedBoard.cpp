/*
 * Writes a board into the current player's options and reads it back. Types, numbers and layers
 * become one comma-separated list each, with one entry a cell in grid order, and the board's id in
 * every key keeps several boards apart. Loading compares the list lengths and the fight before it
 * touches the first cell, so the grid has to be laid out in its size beforehand.
 */
#include "viewer/games/match3/match10/SavedBoard.h"

#include "viewer/base/Text.h"
#include "viewer/core/options/OptionsStore.h"

namespace tessarine::viewer::match3 {
namespace {

std::string keyOf(int id, const char* name) {
    return formatText("matchten%d.%s", id, name);
}

} // namespace

void storeBoard(OptionsStore& options, int id, const Board& board, int score, int fight) {
    const auto store = [&](const char* name, auto valueOf) {
        std::string list;
        for (const Cell& cell : board.grid)
            list += std::to_string(valueOf(cell)) + ", ";
        options.setPlayerStr(keyOf(id, name), list);
    };
    store("types", [](const Cell& cell) { return cell.token.type; });
    store("nums", [](const Cell& cell) { return cell.token.number; });
    store("nodes", [](const Cell& cell) { return cell.layer; });
    options.setPlayerStr(keyOf(id, "goal"), joinInts(board.rules.goals.tokens));
    options.setPlayerStr(keyOf(id, "wanted"), joinInts(board.tokensWanted));
    options.setPlayerInt(keyOf(id, "score"), score);
    options.setPlayerInt(keyOf(id, "fight"), fight);
}

void forgetBoard(OptionsStore& options, int id) {
    options.setPlayerStr(keyOf(id, "nums"), "");
}

std::optional<int> loadBoard(const OptionsStore& options, int id, Board& board, int fight) {
    Grid& grid = board.grid;
    const std::vector<int> types = options.getPlayerIntList(keyOf(id, "types"));
    const std::vector<int> numbers = options.getPlayerIntList(keyOf(id, "nums"));
    const std::vector<int> layers = options.getPlayerIntList(keyOf(id, "nodes"));
    // The fight asked for is also the fallback, so a save without that entry passes.
    if (std::ssize(types) != grid.size() || numbers.size() != types.size() || layers.size() != types.size() ||
        options.getPlayerInt(keyOf(id, "fight"), fight) != fight)
        return std::nullopt;
    for (int index = 0; index < grid.size(); ++index) {
        Cell& cell = grid[index];
        // Clears whatever the token was doing, but keeps its position and serial. A negative
        // number leaves the cell empty.
        cell.token.vanish();
        if (numbers[index] >= 0) {
            cell.token.type = types[index];
            cell.token.number = numbers[index];
        }
        cell.layer = layers[index];
    }
    // The saved goal goes along, because the remainder only fits a board that still has that goal.
    board.restoreWanted(options.getPlayerIntList(keyOf(id, "goal")), options.getPlayerIntList(keyOf(id, "wanted")));
    return options.getPlayerInt(keyOf(id, "score"));
}

} // namespace tessarine::viewer::match3
