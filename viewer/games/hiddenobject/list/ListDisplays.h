#pragma once

#include "viewer/games/hiddenobject/rules/Scorer.h"

namespace tessarine::viewer {
class GObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

/// The counters and the bar on which a list shows how the game stands.
class ListDisplays {
public:
    explicit ListDisplays(const GObject& list) : m_list(list) {}

    /// Sets them to 0 without counting down.
    void reset() const;
    void showFound(int count) const;
    void showScore(const Score& score) const;
    void showFind(int points) const;
    void showCombo(const Score& score) const;
    /// From 0 to 1.
    void showMultiplier(float level) const;

private:
    const GObject& m_list;
};

} // namespace tessarine::viewer::hidden
