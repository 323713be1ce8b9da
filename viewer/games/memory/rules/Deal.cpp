/*
 * Builds the cards of a board, either in groups of equal pictures or with a picture for each
 * player. dealGroups() lays one card on each place, marks the fakes, draws groups from the free
 * cards, turns some of the rest into bonuses and removes what remains. dealOwnPictures() makes the
 * cards first and lets shuffleOnto() place them. The random draws depend on their order, since all
 * share one generator.
 */
#include "viewer/games/memory/rules/Deal.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer::memo {
namespace {

std::vector<int> numbersBelow(int count) {
    std::vector<int> numbers(static_cast<std::size_t>(std::max(count, 0)));
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

/// The frame of each group. Without duplicates every picture comes as often as any other, give or take one.
std::vector<int> framesOfGroups(const MemoLevel& level, std::vector<int> pictures, std::size_t groups, Random& random) {
    // Leaves at most level.frames different pictures, and at least one even if that number is
    // zero.
    while (std::ssize(pictures) > std::max(level.frames, 1))
        takeRandom(pictures, random);
    if (pictures.empty())
        pictures.push_back(0);
    std::vector<int> frames;
    // Three pictures for seven groups go in twice as a whole set, and the seventh group draws one
    // of them: 3, 2 and 2 groups. Less than a set is lacking by then, so takeRandom() below cannot
    // run out.
    while (!level.duplicates && frames.size() + pictures.size() <= groups)
        frames.insert(frames.end(), pictures.begin(), pictures.end());
    while (frames.size() < groups)
        frames.push_back(level.duplicates ? pickRandom(pictures, random) : takeRandom(pictures, random));
    return frames;
}

} // namespace

std::vector<Card> dealGroups(const MemoLevel& level, const std::vector<GVec2f>& places,
                             const std::vector<BonusSettings>& bonuses, GroupShape shape,
                             const MemoLevel::FrameCounts& frameCount, Random& random) {
    std::vector<Card> cards;
    cards.reserve(places.size());
    for (const GVec2f place : places)
        cards.push_back({.position = place,
                         .image = level.pictures,
                         .isKey = shape.withKeys ? std::optional(false) : std::nullopt});

    std::vector<int> pictures = numbersBelow(frameCount(level.pictures));
    for (const auto& [pos, frame] : level.fakes) {
        // A fake off the board is passed over, and so is a second one for the same place.
        if (pos < 0 || pos >= std::ssize(cards) || std::exchange(cards[pos].fake, true))
            continue;
        cards[pos].frame = frame;
        // pairsWith() does not look at the fake flag, so a group with this frame would pair with
        // the fake.
        std::erase(pictures, frame);
    }

    CardList free = cardsWhere(cards, [](const Card& card) { return !card.fake; });
    const std::size_t bonusCount = std::min(bonuses.size(), free.size());
    // With 16 places, one fake, one bonus and groups of three, 14 / 3 gives four groups. Three
    // cards stay in the free list: one becomes the bonus and two are removed.
    for (const int frame :
         framesOfGroups(level, std::move(pictures), (free.size() - bonusCount) / shape.size, random)) {
        for (int member = 0; member < shape.size; ++member) {
            Card& card = *takeRandom(free, random);
            card.frame = frame;
            if (shape.withKeys && member % 2 == 1) {
                card.isKey = true;
                card.image = level.keys;
            }
        }
    }
    for (std::size_t i = 0; i < bonusCount; ++i) {
        free[i]->bonus = bonuses[i].type;
        free[i]->image = bonuses[i].image;
        free[i]->frame = bonuses[i].frame >= 0 ? bonuses[i].frame : random.below(frameCount(bonuses[i].image));
    }
    free.erase(free.begin(), free.begin() + static_cast<std::ptrdiff_t>(bonusCount));
    // From the last on, since the cards behind a gap move up.
    std::ranges::sort(free, std::greater());
    for (const Card* leftOver : free)
        cards.erase(cards.begin() + (leftOver - cards.data()));
    return cards;
}

OwnDeal dealOwnPictures(const std::vector<GVec2f>& places, std::size_t players, int cardsEach, OwnImages images,
                        const MemoLevel::FrameCounts& frameCount, Random& random) {
    OwnDeal deal;
    std::vector<int> unused = numbersBelow(frameCount(images.pictures));
    for (std::size_t player = 0; player < players; ++player) {
        const int frame = deal.playerFrames.emplace_back(unused.empty() ? 0 : takeRandom(unused, random));
        // Ten places for four players with three cards each give 3, 3, 3 and 1, so the last
        // players may go short.
        for (int i = 0; i < cardsEach && deal.cards.size() < places.size(); ++i)
            deal.cards.push_back({.image = images.pictures, .frame = frame, .owner = player});
    }
    // The frame is drawn once, so all neutral cards look alike.
    deal.cards.resize(places.size(), {.image = images.neutral, .frame = random.below(frameCount(images.neutral))});
    shuffleOnto(deal.cards, places, random);
    return deal;
}

void shuffleOnto(std::vector<Card>& cards, const std::vector<GVec2f>& places, Random& random) {
    // Cards change places in the vector here, so pointers taken earlier would lead to other cards.
    // There must be at least as many places as cards.
    random.shuffle(cards);
    for (std::size_t i = 0; i < cards.size(); ++i)
        cards[i].position = places[i];
}

} // namespace tessarine::viewer::memo
