#include "common/formats/StereoMix.h"

#include <algorithm>
#include <string_view>

namespace tessarine {
namespace {

constexpr int kFewest = 3;

// From three speakers on: L and R in front, C in the centre, l and r at the sides or behind, c behind, and S for the
// bass.
constexpr std::string_view kVorbisSpeakers[]{"LCR", "LRlr", "LCRlr", "LCRlrS", "LCRlrcS", "LCRlrlrS"};
constexpr std::string_view kWaveSpeakers[]{"LRC", "LRlr", "LRClr", "LRCSlr", "LRCSclr", "LRCSlrlr"};

std::array<float, 2> shareOf(char speaker) {
    constexpr float kHalfPower = 0.7071F;
    switch (speaker) {
    case 'L':
        return {1, 0};
    case 'R':
        return {0, 1};
    case 'l':
        return {kHalfPower, 0};
    case 'r':
        return {0, kHalfPower};
    case 'S':
        return {0, 0};
    default:
        return {kHalfPower, kHalfPower};
    }
}

} // namespace

StereoMix::StereoMix(int channels, Order order) {
    const auto& known = order == Order::Vorbis ? kVorbisSpeakers : kWaveSpeakers;
    const bool isKnown = channels >= kFewest && channels - kFewest < static_cast<int>(std::size(known));
    const std::string_view speakers = isKnown ? known[channels - kFewest] : std::string_view();
    float loudest = 0;
    for (int i = 0; i < channels; ++i) {
        m_shares.push_back(shareOf(isKnown ? speakers[i] : "LR"[i % 2]));
        loudest += m_shares.back()[0];
    }
    // All speakers together must not be too loud for one.
    for (auto& [left, right] : m_shares) {
        left /= std::max(loudest, 1.0F);
        right /= std::max(loudest, 1.0F);
    }
}

} // namespace tessarine
