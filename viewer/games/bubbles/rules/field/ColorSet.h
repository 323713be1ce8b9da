#pragma once

#include "viewer/base/Random.h"

#include <bit>

namespace tessarine::viewer::bubbles {

/// Some of the ordinary colours, which count from 1, in ascending order.
class ColorSet {
public:
    static constexpr int kHighest = 8;

    /// Any other number is left out.
    void add(int color) { m_bits |= bitOf(color); }
    void add(ColorSet others) { m_bits |= others.m_bits; }
    void keepBelow(int color) { m_bits &= color > kHighest ? ~0U : (1U << color) - 1; }
    [[nodiscard]] bool contains(int color) const { return (m_bits & bitOf(color)) != 0; }
    [[nodiscard]] int size() const { return std::popcount(m_bits); }
    [[nodiscard]] bool empty() const { return m_bits == 0; }
    [[nodiscard]] int operator[](int place) const {
        unsigned rest = m_bits;
        for (; place > 0; --place)
            rest &= rest - 1;
        return std::countr_zero(rest);
    }
    /// 0 when there is none.
    [[nodiscard]] int pick(Random& random) const { return empty() ? 0 : (*this)[random.below(size())]; }

private:
    [[nodiscard]] static unsigned bitOf(int color) { return color >= 1 && color <= kHighest ? 1U << color : 0; }

    unsigned m_bits = 0;
};

} // namespace tessarine::viewer::bubbles
