#pragma once

#include <vector>

namespace tessarine::viewer {
class GObject;
class GTimer;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

struct ListSettings;

/// The clock of one game, and the timer that shows it. While anyone holds the timer, the clock stands still.
class GameTime {
public:
    GameTime(const GObject& list, const ListSettings& settings) : m_list(list), m_settings(settings) {}

    void reset();
    /// A holder is any address that tells it from the others. Without a timer nothing can be held.
    void hold(const void* holder);
    void release(const void* holder);
    void dropHolders() { m_holders.clear(); }
    void startTimer() const;
    /// Whether the game that goes on or has ended was timed, be it with or without a limit.
    [[nodiscard]] bool usesTimer() const;
    void restartTimer() const;
    /// For a game that goes on, whose timer stands as it did, or as it was initialised.
    void resumeTimer() const;
    void stopTimer() const;

    /// False when the clock stands still.
    bool advance(float dt);
    void addPenalty(float milliseconds);

    [[nodiscard]] bool isLimited() const;
    /// In milliseconds; 0 without a limit.
    [[nodiscard]] double left() const;
    [[nodiscard]] bool isUp() const { return isLimited() && left() <= 0; }
    /// Without the penalties.
    [[nodiscard]] int secondsSpent() const;

private:
    [[nodiscard]] GTimer* timer() const;
    /// Under a limit the timer shows what counts.
    void show() const;

    const GObject& m_list;
    const ListSettings& m_settings;
    std::vector<const void*> m_holders;
    double m_spent = 0;
    double m_penalties = 0;
};

} // namespace tessarine::viewer::hidden
