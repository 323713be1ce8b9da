#pragma once

#include "viewer/games/common/Slide.h"
#include "viewer/games/twentyfourtyeight/TileSettings.h"

#include <optional>

namespace tessarine::viewer::tfe {

/// A scale that grows to a peak and shrinks back to 1 at the same speed.
class Pulse {
public:
    /// One that cannot grow is over at its first step.
    void start(float from, float peak, float timeToPeak);
    /// True on the step that ends it.
    bool advance(float dt);

    [[nodiscard]] float scale() const { return m_scale; }
    [[nodiscard]] bool isRunning() const { return m_phase != Phase::Rest; }

private:
    enum class Phase { Rest, Growing, Shrinking };

    Phase m_phase = Phase::Rest;
    float m_scale = 1;
    float m_peak = 1;
    float m_speed = 0;
};

/// A tile on the screen: its slide, its pop and the pop of its number.
struct GTFEItem {
    void startScaling(const TileSettings& settings, bool withNumber);
    void advance(const TileSettings& settings, float dt);
    /// Whether the turn still waits for this tile.
    [[nodiscard]] bool isBusy() const { return slide || (popsFromMerge && pop.isRunning()); }

    int value = 0;
    GVec2f position;
    std::optional<Slide> slide;
    /// The value that it takes when it arrives.
    std::optional<int> mergedValue;
    Pulse pop;
    Pulse numberPop;
    bool popsFromMerge = false;
    bool popsNumber = false;
    /// The time that the number still waits for its pop.
    std::optional<float> numberWait;
};

} // namespace tessarine::viewer::tfe
