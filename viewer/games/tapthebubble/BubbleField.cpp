/*
 * Chooses bubbles by weight, sets them inside the field or just outside an edge, moves them and
 * finds the one under a point. Bubbles point into the lists of the settings, so they must be gone
 * before those lists are replaced. reset() picks the favoured type and comes before the first
 * spawn of a round. A bubble that drifts out goes through placeBubble() again with a new course,
 * so drifting never changes the count.
 */
#include "viewer/games/tapthebubble/BubbleField.h"

#include <algorithm>

namespace tessarine::viewer::tapbubble {
namespace {

/// The part of the field along each edge in which no bubble appears.
constexpr double kMargin = 0.15;
/// A bubble flies within this many degrees of straight away from its side.
constexpr int kSpread = 75;
enum Heading { Right = 0, Down = 90, Left = 180, Up = 270 };

/// The draw has one value more than the weights add up to, which goes to the first entry. The extra weight of the
/// favoured entry is taken from the last ones.
template <typename Entry>
const Entry& pickWeighted(const std::vector<Entry>& entries, Random& random, const Entry* favoured = nullptr,
                          int extra = 0) {
    std::int64_t sum = 0;
    for (const Entry& entry : entries)
        sum += entry.weight;
    // Weights 2 and 3 give draws from 0 to 5: 0 to 2 pick the first entry, 3 to 5 the second. An
    // extra of 1 on the first gives it 3 as well. The list must not be empty.
    std::int64_t rest = random.next() % (sum + 1);
    for (const Entry& entry : entries) {
        rest -= std::int64_t{entry.weight} + (&entry == favoured ? extra : 0);
        if (rest <= 0)
            return entry;
    }
    return entries.back();
}

float fraction(Random& random) {
    return static_cast<float>(random.next()) / (Random::kMax + 1);
}

bool covers(float centre, float half, float point) {
    // With centre 100 and half 12.5 the length is 25 and the start 88, so points between 88 and
    // 113 hit, both ends excluded.
    const float length = std::trunc(2 * half);
    const float start = std::trunc(centre - std::trunc(length / 2));
    return start < point && point < start + length;
}

} // namespace

void BubbleField::reset() {
    bubbles.clear();
    m_favoured = &m_settings.types[m_random.below(static_cast<int>(m_settings.types.size()))];
}

Bubble BubbleField::pickBubble() {
    return {.type = &pickWeighted(m_settings.types, m_random, m_favoured, m_settings.priorityWeight),
            .size = &pickWeighted(m_settings.sizes, m_random)};
}

void BubbleField::spawnBubble(Place place) {
    placeBubble(bubbles.emplace_back(pickBubble()), place);
}

bool BubbleField::spawnBonus() {
    if (m_settings.bonuses.empty())
        return true;
    Bubble& bubble = bubbles.emplace_back(pickBubble());
    bubble.bonus = &pickWeighted(m_settings.bonuses, m_random);
    const auto tagged = std::ranges::find(m_settings.sizes, m_settings.bonusSizeTag, &BubbleSize::tag);
    if (tagged != m_settings.sizes.end())
        bubble.size = &*tagged;
    placeBubble(bubble, Place::Inside);
    return tagged != m_settings.sizes.end();
}

float BubbleField::pickInside(float length, float half) {
    // A length of 800 and a half of 50 give 170 to 630 for the centre. With 200 and 100 the limits
    // cross, 130 against 70, and the centre goes to 0.
    const double low = std::trunc(kMargin * length + half);
    const double high = std::trunc(length - half - kMargin * length);
    return low <= high ? static_cast<float>(low + m_random.below(truncateToInt(high - low + 1))) : 0;
}

void BubbleField::placeBubble(Bubble& bubble, Place place) {
    const GVec2f half = bubble.halfSize();
    bubble.position = {pickInside(size.x, half.x), pickInside(size.y, half.y)};
    // One that stands still would never come in from an edge.
    if (m_settings.speed == 0)
        place = Place::Inside;
    const bool sideways = fraction(m_random) > 0.5F;
    const bool farSide = fraction(m_random) > 0.5F;
    if (place == Place::AtEdge && sideways)
        bubble.position.x = farSide ? size.x + half.x : -half.x;
    else if (place == Place::AtEdge)
        bubble.position.y = farSide ? size.y + half.y : -half.y;

    const Heading heading = sideways ? (farSide ? Left : Right) : (farSide ? Up : Down);
    // From the right edge the heading is 180 and the angle 105 to 255. Staying well under 90
    // degrees from straight keeps a quarter of the speed or more pointing inward.
    const auto degrees = static_cast<float>(heading - kSpread + m_random.below(2 * kSpread + 1));
    // With a speedFactor of 3, a draw up to a third gives 1, so about a third of the bubbles fly
    // at the plain speed and the others at up to three times that.
    const float factor = std::max(m_settings.speedFactor * fraction(m_random), 1.0F);
    bubble.velocity = GVec2f{static_cast<float>(m_settings.speed) * factor, 0}.rotated(degrees * kRadiansPerDegree);
}

// The direction counts too: a bubble just placed at an edge lies outside but heads inward, and
// must not be placed anew.
bool BubbleField::hasLeft(const Bubble& bubble) const {
    const GVec2f low = bubble.position - bubble.halfSize();
    const GVec2f high = bubble.position + bubble.halfSize();
    return (bubble.velocity.x > 0 && low.x > size.x) || (bubble.velocity.x < 0 && high.x < 0) ||
           (bubble.velocity.y > 0 && low.y > size.y) || (bubble.velocity.y < 0 && high.y < 0);
}

void BubbleField::advance(float dt) {
    for (Bubble& bubble : bubbles) {
        bubble.age += dt;
        bubble.position = bubble.position + bubble.velocity * (dt / kMillisecondsPerSecond);
        if (hasLeft(bubble))
            placeBubble(bubble, Place::AtEdge);
    }
}

std::optional<std::size_t> BubbleField::bubbleAt(GVec2f point) const {
    for (std::size_t i = bubbles.size(); i-- > 0;) {
        const GVec2f half = bubbles[i].halfSize();
        if (covers(bubbles[i].position.x, half.x, point.x) && covers(bubbles[i].position.y, half.y, point.y))
            return i;
    }
    return std::nullopt;
}

} // namespace tessarine::viewer::tapbubble
