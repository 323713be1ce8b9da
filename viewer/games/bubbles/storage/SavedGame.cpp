/*
 * Writes a game in progress into the player's options under a prefix and reads it back. save(),
 * saveHelp() and saveLimit() write separate keys, and load() gathers them all. The key ".was"
 * tells whether there is a game: save() sets it, and forget() clears it but leaves the other keys
 * as they are. The field is stored as two strings, with one character per cell for the colour and
 * three for its traits. load() gives nothing when these cannot be decoded or the limit is used up.
 */
#include "viewer/games/bubbles/storage/SavedGame.h"

#include "viewer/base/Text.h"
#include "viewer/core/options/OptionsStore.h"

namespace tessarine::viewer::bubbles {
namespace {

// Both save() and load() walk this table, so a number added here is stored and restored without
// further code. If a key is renamed, load() no longer finds the value under the old one and takes
// the default.
constexpr std::pair<const char*, int GameRecord::*> kNumbers[] = {
    {".sc", &GameRecord::score},          {".stm", &GameRecord::steps},
    {".st", &GameRecord::stepsLeft},      {".cols", &GameRecord::colorCount},
    {".atmr", &GameRecord::rowTimer},     {".shcnt", &GameRecord::shots},
    {".bdstr", &GameRecord::destroyed},   {".lnad", &GameRecord::linesAdded},
    {".gmtm", &GameRecord::gameTime},     {".shres", &GameRecord::removingShots},
    {".gmmd", &GameRecord::mode},         {".skl", &GameRecord::skill},
    {".bubp", &GameRecord::bubblePoints}, {".cmbp", &GameRecord::comboPoints},
    {".cmb", &GameRecord::combo},
};

/// The pin, the kind and the direction of each cell.
constexpr std::size_t kTraitsPerCell = 3;

// Counts up from the character 0, so 9 stays a digit, 35 becomes S and -1 becomes the slash that
// stands just before 0.
char encoded(int value) {
    return static_cast<char>('0' + value);
}

/// Whether each character stands for a value from `least` to 35.
bool isWithin(const std::string& text, int least) {
    return std::ranges::all_of(text,
                               [&](char each) { return each >= encoded(least) && each <= encoded(kHighestColor); });
}

std::optional<std::vector<GBSBubbleInfo>> decodeCells(const std::string& colors, std::string traits) {
    // A field without traits still loads, with 0 for the pin, the kind and the direction of each
    // cell.
    if (traits.empty())
        traits.assign(colors.size() * kTraitsPerCell, '0');
    // A level's cell has -1 for a character that is no digit.
    if (traits.size() != colors.size() * kTraitsPerCell || !isWithin(colors, 0) || !isWithin(traits, -1))
        return std::nullopt;
    std::vector<GBSBubbleInfo> cells;
    // The colours "30" with the traits "120000" give a cell of colour 3, pin 1, kind 2 and
    // direction 0, and then an empty cell.
    for (const char* trait = traits.data(); const char color : colors) {
        // Nothing is special about an empty cell.
        cells.push_back(color == '0' ? GBSBubbleInfo{}
                                     : GBSBubbleInfo{color - '0', trait[0] - '0', static_cast<BSFunc>(trait[1] - '0'),
                                                     trait[2] - '0'});
        // Moves on for an empty cell too, or the traits of the cells after it would slip against
        // their colours.
        trait += kTraitsPerCell;
    }
    return cells;
}

} // namespace

void SavedGame::save(const Board& board, const std::string& level, OptionsStore& options, const std::string& prefix) {
    std::string colors;
    std::string traits;
    for (const GBSBubble& bubble : board.field.cells()) {
        // What still pops or falls would come back for good.
        const GBSBubble& kept = bubble.isPopping() || bubble.isFalling() ? GBSBubble{} : bubble;
        colors += encoded(kept.color);
        // Only the position tells the three apart, so decodeCells() has to read them in this same
        // order.
        traits += {encoded(kept.pin), encoded(static_cast<int>(kept.kind)), encoded(kept.direction)};
    }
    options.setPlayerInt(prefix + ".was", 1);
    options.setPlayerStr(prefix + ".level", level);
    for (const auto& [key, member] : kNumbers)
        options.setPlayerInt(prefix + key, board.record.*member);
    options.setPlayerInt(prefix + ".ccol", board.gun.current.color);
    options.setPlayerInt(prefix + ".ncol", board.gun.next.color);
    options.setPlayerStr(prefix + ".field", colors);
    options.setPlayerStr(prefix + ".cells", traits);
    if (board.field.isSecond()) {
        options.setPlayerStr(prefix + ".goals", joinInts(board.field.jokersRemoved, ","));
        options.setPlayerStr(prefix + ".wanted", joinInts(board.goals.jokers, ","));
        options.setPlayerInt(prefix + ".third", board.gun.hasThird);
    }
}

void SavedGame::saveHelp(const Gun& gun, int rowsToRemove, OptionsStore& options, const std::string& prefix) {
    // load() fills its bombs by position, so the order of current, next and third has to stay.
    const std::array bombs{static_cast<int>(gun.current.bomb), static_cast<int>(gun.next.bomb),
                           static_cast<int>(gun.third.bomb)};
    options.setPlayerStr(prefix + ".bombs", joinInts(bombs, ","));
    options.setPlayerInt(prefix + ".rows", rowsToRemove);
}

void SavedGame::saveLimit(const SavedLimit& limit, OptionsStore& options, const std::string& prefix) {
    // A stored 0 makes load() refuse the whole game, while a missing key is read as no limit.
    options.setPlayerInt(prefix + ".limit", limit.left);
    options.setPlayerInt(prefix + ".limitof", static_cast<int>(limit.mode));
    options.setPlayerInt(prefix + ".limitsc", limit.score);
    options.setPlayerInt(prefix + ".limittr", limit.turns);
}

void SavedGame::forget(OptionsStore& options, const std::string& prefix) {
    options.setPlayerInt(prefix + ".was", 0);
}

bool SavedGame::exists(const OptionsStore& options, const std::string& prefix) {
    return options.getPlayerInt(prefix + ".was") != 0;
}

std::optional<SavedGame> SavedGame::load(const OptionsStore& options, const std::string& prefix,
                                         const GameRecord& defaults) {
    // Read ahead of the rest, since a limit with nothing left rules the game out whatever else is
    // stored.
    const SavedLimit limit{options.getPlayerInt(prefix + ".limit", IBattle::kNoLimit),
                           static_cast<IBattle::Mode>(options.getPlayerInt(prefix + ".limitof")),
                           options.getPlayerInt(prefix + ".limitsc"), options.getPlayerInt(prefix + ".limittr")};
    if (!exists(options, prefix) || limit.left == 0)
        return std::nullopt;
    // One wrong length or one character out of range rejects the field as a whole, and the game
    // with it.
    auto cells = decodeCells(options.getPlayerStr(prefix + ".field"), options.getPlayerStr(prefix + ".cells"));
    if (!cells)
        return std::nullopt;

    SavedGame game{.level = options.getPlayerStr(prefix + ".level"), .cells = std::move(*cells), .limit = limit};
    // A missing key takes the caller's default. Negative numbers become 0, and that goes for the
    // defaults too.
    for (const auto& [key, member] : kNumbers)
        game.record.*member = std::max(options.getPlayerInt(prefix + key, defaults.*member), 0);
    // The loop above lets 0 and large numbers through, but the number of colours has to lie
    // between 1 and the highest colour.
    game.record.colorCount = std::clamp(game.record.colorCount, 1, kHighestColor);
    const auto colorAt = [&](const char* key) {
        const int color = options.getPlayerInt(prefix + key);
        // A colour out of range becomes 0 and not the nearest one: a stored 40 gives 0, not 35.
        return color >= 1 && color <= kHighestColor ? color : 0;
    };
    game.currentColor = colorAt(".ccol");
    game.nextColor = colorAt(".ncol");
    const auto jokersAt = [&](const char* key) {
        constexpr int kMostJokers = 1'000'000;
        const std::vector<int> stored = options.getPlayerIntList(prefix + key);
        ColorCounts jokers{};
        // A longer list is cut off and a shorter one leaves zeros for the other colours, so the
        // stored length need not match.
        for (std::size_t color = 0; color < std::min(stored.size(), jokers.size()); ++color)
            jokers[color] = std::clamp(stored[color], 0, kMostJokers);
        return jokers;
    };
    game.jokersRemoved = jokersAt(".goals");
    // Without a stored list jokersWanted keeps its initial value and is not overwritten with
    // zeros.
    if (!options.getPlayerStr(prefix + ".wanted").empty())
        game.jokersWanted = jokersAt(".wanted");
    const std::vector<int> bombs = options.getPlayerIntList(prefix + ".bombs");
    // Places that the list does not reach keep their initial bomb. A number outside the range from
    // 0 to Rainbow is moved to the nearer end before the cast.
    for (std::size_t place = 0; place < std::min(bombs.size(), game.bombs.size()); ++place)
        game.bombs[place] = static_cast<EBomb>(std::clamp(bombs[place], 0, static_cast<int>(EBomb::Rainbow)));
    game.hasThirdBubble = options.getPlayerInt(prefix + ".third") != 0;
    game.rowsToRemove = std::clamp(options.getPlayerInt(prefix + ".rows"), 0, Geometry::kLongestSide);
    return game;
}

} // namespace tessarine::viewer::bubbles
