#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace tessarine::viewer {

/// The engine's random numbers: 15 bits each, the same for a seed on every platform.
class Random {
public:
    static constexpr int kMax = 32767;

    explicit Random(std::uint32_t seed = 1) : m_state(seed) {}
    void seed(std::uint32_t seed) { m_state = seed; }

    /// From 0 to `kMax`.
    int next() {
        m_state = m_state * 1103515245U + 12345U;
        return static_cast<int>(m_state >> 16) & kMax;
    }
    /// From 0 to `count` - 1; 0 when there is nothing to choose from.
    int below(int count) { return count > 0 ? next() % count : 0; }
    /// From 0 to 1, both included.
    float unit() { return static_cast<float>(next()) / kMax; }

    template <typename T>
    void shuffle(std::vector<T>& items) {
        for (std::size_t i = 0; i < items.size(); ++i) {
            const std::size_t other = static_cast<std::size_t>(next()) % items.size();
            if (other != i)
                std::swap(items[i], items[other]);
        }
    }

private:
    std::uint32_t m_state;
};

} // namespace tessarine::viewer
