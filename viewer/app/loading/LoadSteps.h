#pragma once

#include <cstdint>
#include <span>

namespace tessarine::viewer {

class GameClock;

enum class LoadStep {
    Idle,
    BeginLoadFirstScreen,
    BeginLoadNextScreen,
    LoadConfigs,
    LoadProgressResources,
    LoadTexts,
    LoadLayout,
    InitGlobalScreens,
    LoadFirstScreenResources,
    LoadNextScreenResources,
    Error,
    Complete,
};

/// Which step of loading the player is in, and how much of the whole that is.
class LoadSteps {
public:
    explicit LoadSteps(const GameClock& clock) : m_clock(clock) {}

    [[nodiscard]] LoadStep step() const { return m_step; }
    [[nodiscard]] const char* getLoadStepName() const;
    /// Logs the time that the last step took.
    void stepNext(LoadStep step);
    /// From 0 to 1, over the first load or over the loading of a next screen.
    [[nodiscard]] float progress() const;

    /// Within the step, from 0 to 1.
    float stepProgress = 0;
    /// Whether the step's handler has run before.
    bool begun = false;

private:
    const GameClock& m_clock;
    LoadStep m_step = LoadStep::Idle;
    std::int64_t m_startTime = 0;
};

} // namespace tessarine::viewer
