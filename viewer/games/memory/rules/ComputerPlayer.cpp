/*
 * Chooses the cards that a computer player touches, from one memory of the cards seen so far.
 * remember() fills that memory; planTurn() drops found cards from it and fixes two touches;
 * advance() hands out one card each time a random delay has run out. With the plan used up, it
 * looks for a partner of the newest card, and where that fails, chance decides.
 */
#include "viewer/games/memory/rules/ComputerPlayer.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <set>

namespace tessarine::viewer::memo {
namespace {

Card* partnerIn(const CardList& cards, const Card& card) {
    const auto found = std::ranges::find_if(cards, [&](const Card* each) { return each->pairsWith(card); });
    return found != cards.end() ? *found : nullptr;
}

} // namespace

void ComputerPlayer::remember(Card& card) {
    // A card seen again moves to the end, so it counts as the newest and stands in the list once.
    std::erase(m_memory, &card);
    m_memory.push_back(&card);
}

Card* ComputerPlayer::anyOf(const CardList& cards) {
    return cards.empty() ? nullptr : pickRandom(cards, m_random);
}

CardList ComputerPlayer::window(const PlayerSettings& player) const {
    // A memory of 3 with five cards seen gives the last three; zero or less means no limit.
    const bool remembersAll = player.memory <= 0 || player.memory >= std::ssize(m_memory);
    return {remembersAll ? m_memory.begin() : m_memory.end() - player.memory, m_memory.end()};
}

void ComputerPlayer::planTurn(const PlayerSettings& player, std::vector<Card>& cards) {
    m_delay = static_cast<float>(m_random.below(player.longestDelay));
    // This comes before window(), so that found cards take up none of the places that the player
    // can remember.
    std::erase_if(m_memory, [](const Card* card) { return card->found; });
    const CardList known = window(player);
    const std::set<const Card*> seen(known.begin(), known.end());
    CardList unknown = cardsWhere(cards, [&](const Card& card) { return card.isClosed() && !seen.contains(&card); });

    const auto paired = std::ranges::find_if(known, [&](const Card* card) { return partnerIn(known, *card); });
    Card* first = paired != known.end() ? *paired : anyOf(unknown);
    std::erase(unknown, first);
    // advance() takes from the back, so the first card stands last.
    m_plan = {first ? pickSecond(*first, known, unknown, player, cards) : nullptr, first};
}

Card* ComputerPlayer::pickSecond(const Card& first, const CardList& known, const CardList& unknown,
                                 const PlayerSettings& player, std::vector<Card>& cards) {
    const bool isAlert = m_random.below(kPercent + 1) <= truncateToInt(player.probability * kPercent);
    Card* partner = partnerIn(known, first);
    // The partner is among these cards too, so a player who is not alert can still hit it by
    // chance.
    if (partner && !isAlert)
        return anyOf(cardsWhere(cards, [&](const Card& card) { return card.isClosed() && &card != &first; }));
    if (partner)
        return partner;
    // A lapse: it takes a card that it has seen for the partner.
    return anyOf(!isAlert && !known.empty() ? known : unknown);
}

Card* ComputerPlayer::advance(float dt, const PlayerSettings& player, std::vector<Card>& cards) {
    if ((m_delay -= dt) > 0)
        return nullptr;
    m_delay = static_cast<float>(m_random.below(player.longestDelay));
    Card* planned = nullptr;
    if (!m_plan.empty()) {
        planned = m_plan.back();
        m_plan.pop_back();
    } else if (!m_memory.empty()) {
        // Reached when an attempt goes on after two touches, as with groups of three.
        CardList known = window(player);
        std::erase_if(known, [](const Card* card) { return !card->isClosed(); });
        planned = partnerIn(known, *m_memory.back());
    }
    // A planned card may have been turned since the plan was made, and then any closed one
    // replaces it. Null comes back when none is closed.
    return planned && planned->isClosed() ? planned : anyOf(cardsWhere(cards, std::mem_fn(&Card::isClosed)));
}

} // namespace tessarine::viewer::memo
