#pragma once

#include "viewer/games/memory/MemoSettings.h"

#include <optional>

namespace tessarine::viewer::memo {

/// One card of a board.
struct Card {
    enum class Motion { Rest, Opening, Closing };

    /// Face down and still to be turned.
    [[nodiscard]] bool isUnturned() const { return openness == 0 && motion != Motion::Opening && !found; }
    /// The same for one that is to be found.
    [[nodiscard]] bool isClosed() const { return isUnturned() && !bonus; }
    /// Part of the pairs that the game is about.
    [[nodiscard]] bool hasPartner() const { return !bonus && !fake; }
    /// Where cards have two sides, a picture goes only with its key.
    [[nodiscard]] bool pairsWith(const Card& other) const {
        return this != &other && !bonus && !other.bonus && frame == other.frame && (!isKey || isKey != other.isKey);
    }

    /// The centre, in the game's coordinates.
    GVec2f position;
    /// What its face shows.
    int image = kNoId;
    int frame = 0;
    /// From 0, face down, to 1, face up; a little more while it swings.
    float openness = 0;
    Motion motion = Motion::Rest;
    bool found = false;
    bool fake = false;
    /// Only in the variant with keys and pictures.
    std::optional<bool> isKey;
    std::optional<BonusType> bonus;
    /// The player whose picture it shows, where players have their own.
    std::optional<std::size_t> owner;
};

/// A board's cards never move in memory once they are dealt.
using CardList = std::vector<Card*>;

template <typename Test>
[[nodiscard]] CardList cardsWhere(std::vector<Card>& cards, Test test) {
    CardList found;
    for (Card& card : cards) {
        if (test(card))
            found.push_back(&card);
    }
    return found;
}

} // namespace tessarine::viewer::memo
