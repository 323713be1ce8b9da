#pragma once

#include "viewer/games/common/LevelLookup.h"
#include "viewer/games/gemslider/rules/Gems.h"

namespace tessarine::viewer::gemslider {

/// One level of a gem slider's level file.
struct GGemSliderLevel {
    static constexpr int kLongestSide = 128;

    /// A failure is logged, unless no file is named.
    [[nodiscard]] static std::optional<GGemSliderLevel> Load(const LevelChoice& choice);
    [[nodiscard]] static std::optional<GGemSliderLevel> read(const LevelElement& element);

    GemGrid grid;
    int dropAmount = 0;
    int grayDropAmount = 0;
    /// The futile turns between two drops.
    std::optional<int> stepsToDrop;
    /// The launchpads of a group share their colour.
    std::array<std::vector<Side>, 2> syncGroups;
    /// For each side, the turns between two changes of its colour.
    std::array<int, kSides.size()> borderTimes{};
};

} // namespace tessarine::viewer::gemslider
