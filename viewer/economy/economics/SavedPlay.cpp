/*
 * Keeps the game in progress as one list of integers in the options, under a key that contains the
 * economy's id. `save` and `load` must agree on the order: player, index, monster flag, cost,
 * origin, screen, list and anomaly flag. The player's number comes first because it decides
 * whether the game may be changed later.
 */
#include "viewer/economy/economics/SavedPlay.h"

#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {

SavedPlay::SavedPlay(GOptions* options, int economyId)
    : m_options(options), m_key(numbered("ecomics", economyId, "play")) {}

std::optional<Play> SavedPlay::load() const {
    const std::vector<int> numbers = parseIntList(m_options ? m_options->getStr(m_key) : "");
    if (numbers.empty())
        return std::nullopt;
    const auto at = [&](int position) { return valueAt(numbers, position, kNoId); };
    // A shorter list gives `kNoId` for what it lacks. The cost is raised to 0 at least, so that
    // ending the game can't give energy back.
    return Play{.game = {at(1), at(2) > 0},
                .cost = std::max(at(3), 0),
                .origin = at(4),
                .screen = at(5),
                .listId = at(6),
                .isAnomalyGame = at(7) > 0,
                .isAnothers = at(0) != m_options->currentPlayer()};
}

void SavedPlay::move(const MovedPlaces& moved) const {
    std::optional<Play> play = load();
    if (!play)
        return;
    play->game.index = moved.placeOf(play->game.index, play->game.isMonster);
    save(play);
}

// Another player's game is never written over from here, but passing no game clears the entry
// whoever began it. `isLeft` is not stored, so a loaded game has it unset.
void SavedPlay::save(const std::optional<Play>& play) const {
    if (!m_options || (play && play->isAnothers))
        return;
    if (play)
        m_options->setStr(m_key, joinInts(std::array{m_options->currentPlayer(), play->game.index,
                                                     int{play->game.isMonster}, play->cost, play->origin, play->screen,
                                                     play->listId, int{play->isAnomalyGame}}));
    else
        forget();
}

void SavedPlay::forget() const {
    if (m_options && !m_options->getStr(m_key).empty())
        m_options->setStr(m_key, "");
}

} // namespace tessarine::viewer::economy
