#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/match3/rules/Board.h"

namespace tessarine::viewer::match3 {

/// Where the numbers of new tokens come from. It never deals that of a bomb, a cross, a trap or a static token.
class NumberSource {
public:
    virtual ~NumberSource() = default;
    [[nodiscard]] virtual int draw() = 0;
};

/// Every number is as likely as any other, each time.
class RandomNumbers final : public NumberSource {
public:
    RandomNumbers(const Rules& rules, Random& random) : m_rules(rules), m_random(random) {}
    int draw() override;

private:
    const Rules& m_rules;
    Random& m_random;
};

/// A bag with a hundred of each number, but for "cnum" of them, which are there "ccoef" times as often.
class WeightedBag final : public NumberSource {
public:
    enum class Order {
        Shuffled,
        /// As a generator of the bag's own has put them in.
        AsFilled,
    };

    /// The parameters are read each time the bag is filled.
    WeightedBag(const Rules& rules, const GData& params, Random& random, Order order);
    int draw() override;

private:
    [[nodiscard]] std::vector<int> weigh(const std::vector<int>& numbers);
    void fill(std::vector<int> numbers);

    const Rules& m_rules;
    const GData& m_params;
    Random& m_random;
    Random m_filling;
    Order m_order;
    std::vector<int> m_bag;
};

/// A bag with one number for each cell: as many of each from 1 to "maxNum", and zeros for the rest. On a board with
/// fewer cells than that, the highest numbers are left out.
class EvenBag final : public NumberSource {
public:
    EvenBag(const Board& board, const GData& params, Random& random)
        : m_board(board), m_params(params), m_random(random) {}
    int draw() override;

private:
    void fill();

    const Board& m_board;
    const GData& m_params;
    Random& m_random;
    std::vector<int> m_bag;
};

} // namespace tessarine::viewer::match3
