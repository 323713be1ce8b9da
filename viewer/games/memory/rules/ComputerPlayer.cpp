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
    std::erase(m_memory, &card);
    m_memory.push_back(&card);
}

Card* ComputerPlayer::anyOf(const CardList& cards) {
    return cards.empty() ? nullptr : pickRandom(cards, m_random);
}

void ComputerPlayer::planTurn(const PlayerSettings& player, std::vector<Card>& cards) {
    m_delay = static_cast<float>(m_random.below(player.longestDelay));
    std::erase_if(m_memory, [](const Card* card) { return card->found; });
    const bool remembersAll = player.memory <= 0 || player.memory >= std::ssize(m_memory);
    const CardList window(remembersAll ? m_memory.begin() : m_memory.end() - player.memory, m_memory.end());
    const std::set<const Card*> known(window.begin(), window.end());
    CardList unknown = cardsWhere(cards, [&](const Card& card) { return card.isClosed() && !known.contains(&card); });

    const auto paired = std::ranges::find_if(window, [&](const Card* card) { return partnerIn(window, *card); });
    Card* first = paired != window.end() ? *paired : anyOf(unknown);
    std::erase(unknown, first);
    m_plan = {first ? pickSecond(*first, window, unknown, player, cards) : nullptr, first};
}

Card* ComputerPlayer::pickSecond(const Card& first, const CardList& window, const CardList& unknown,
                                 const PlayerSettings& player, std::vector<Card>& cards) {
    const bool isAlert = m_random.below(kPercent + 1) <= truncateToInt(player.probability * kPercent);
    Card* partner = partnerIn(window, first);
    if (partner && !isAlert)
        return anyOf(cardsWhere(cards, [&](const Card& card) { return card.isClosed() && &card != &first; }));
    if (partner)
        return partner;
    // A lapse: it takes a card that it has seen for the partner.
    return anyOf(!isAlert && !window.empty() ? window : unknown);
}

Card* ComputerPlayer::advance(float dt, const PlayerSettings& player, std::vector<Card>& cards) {
    if ((m_delay -= dt) > 0)
        return nullptr;
    m_delay = static_cast<float>(m_random.below(player.longestDelay));
    Card* planned = m_plan.empty() ? nullptr : m_plan.back();
    if (!m_plan.empty())
        m_plan.pop_back();
    return planned && planned->isClosed() ? planned : anyOf(cardsWhere(cards, std::mem_fn(&Card::isClosed)));
}

} // namespace tessarine::viewer::memo
