#pragma once

#include <array>
#include <vector>

namespace tessarine {

/// Mixes a sound for more than two speakers down to two.
class StereoMix {
public:
    /// In which order a file has its speakers.
    enum class Order { Vorbis, Wave };

    StereoMix(int channels, Order order);

    /// Left and right of the samples that sound together.
    template <typename Sample>
    [[nodiscard]] std::array<float, 2> operator()(const Sample* samples) const {
        std::array<float, 2> mixed{};
        for (const auto& [left, right] : m_shares) {
            mixed[0] += left * static_cast<float>(*samples);
            mixed[1] += right * static_cast<float>(*samples++);
        }
        return mixed;
    }

private:
    /// How much of each speaker is heard on the left and on the right.
    std::vector<std::array<float, 2>> m_shares;
};

} // namespace tessarine
