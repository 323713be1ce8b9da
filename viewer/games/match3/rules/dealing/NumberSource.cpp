/*
 * Deals numbers for new tokens in three ways: independently, from a weighted bag, or from a bag
 * made to the size of the board. A bag is filled when a draw finds it empty and is then used up
 * from its end, so its shares hold over a whole bag and not for a few draws.
 */
#include "viewer/games/match3/rules/dealing/NumberSource.h"

#include "viewer/base/GData.h"
#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer::match3 {
namespace {

constexpr int kUsualWeight = 100;
constexpr int kGreatestWeight = 10'000;

int takeLast(std::vector<int>& bag) {
    const int number = bag.back();
    bag.pop_back();
    return number;
}

} // namespace

int RandomNumbers::draw() {
    constexpr int kTries = 16;
    // Usually a try or two is enough and no list is built. The list ends the search when nearly
    // all numbers are special.
    for (int i = 0; i < kTries; ++i) {
        if (const int number = m_random.below(m_rules.numbers); m_rules.isOrdinary(number))
            return number;
    }
    return pickRandom(m_rules.ordinaryNumbers(), m_random);
}

WeightedBag::WeightedBag(const Rules& rules, const GData& params, Random& random, Order order)
    : m_rules(rules), m_params(params), m_random(random), m_filling(static_cast<std::uint32_t>(random.next())),
      m_order(order) {}

int WeightedBag::draw() {
    if (!m_bag.empty())
        return takeLast(m_bag);
    const std::vector<int> numbers = m_rules.ordinaryNumbers();
    fill(numbers);
    // In filling order this draw is an extra one and leaves the new bag full. The bag can also
    // stay empty, when every weight is 0.
    if (m_order == Order::AsFilled || m_bag.empty())
        return pickRandom(numbers, m_filling);
    m_random.shuffle(m_bag);
    return takeLast(m_bag);
}

std::vector<int> WeightedBag::weigh(const std::vector<int>& numbers) {
    std::vector<int> weights(numbers.size(), kUsualWeight);
    const int unusual = std::clamp(m_params.getInt("cnum"), 0, static_cast<int>(numbers.size()));
    const int weight = truncateToInt(kUsualWeight * m_params.getFloat("ccoef", 1));
    std::fill_n(weights.begin(), unusual, std::clamp(weight, 0, kGreatestWeight));
    // Decides anew at each filling which numbers are the unusual ones. With 5 numbers, "cnum" 2
    // and "ccoef" 3 the weights are 300, 300, 100, 100 and 100 in some order.
    m_random.shuffle(weights);
    return weights;
}

void WeightedBag::fill(std::vector<int> numbers) {
    std::vector<int> weights = weigh(numbers);
    while (!numbers.empty()) {
        // Numbers are chosen evenly, whatever their weight, so the light ones run out first and
        // the end of the bag, which is dealt first, holds mostly heavy ones.
        const int chosen = m_filling.below(static_cast<int>(numbers.size()));
        if (weights[chosen]-- > 0) {
            m_bag.push_back(numbers[chosen]);
        } else {
            numbers.erase(numbers.begin() + chosen);
            weights.erase(weights.begin() + chosen);
        }
    }
}

int EvenBag::draw() {
    if (m_bag.empty())
        fill();
    return takeLast(m_bag);
}

void EvenBag::fill() {
    constexpr int kUsualLargest = 9;
    constexpr int kShuffles = 3;
    const Rules& rules = m_board.rules;
    const int cells = m_board.grid.size();
    // With 64 cells and a largest number of 5 there are 12 of each and 4 zeros. The limit by cells
    // keeps the share at 1 or more; a largest number of 0 skips the loop and its division.
    const int largest = std::min({m_params.getInt("maxNum", kUsualLargest), rules.numbers - 1, cells});
    for (int number = 1; number <= largest; ++number)
        m_bag.insert(m_bag.end(), cells / largest, number);
    m_bag.resize(cells, 0);
    // Special numbers are taken out without a replacement, so such a bag runs out before every
    // cell has had one.
    std::erase_if(m_bag, [&](int number) { return !rules.isOrdinary(number); });
    if (m_bag.empty())
        m_bag.assign(cells, rules.ordinaryNumbers().front());
    for (int i = 0; i < kShuffles; ++i)
        m_random.shuffle(m_bag);
}

} // namespace tessarine::viewer::match3
