#pragma once

#include <vector>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::match3 {

/// What the events of a jewel game are worth.
struct JewelPoints {
    /// All are 0 without "override_score".
    [[nodiscard]] static JewelPoints read(const GData& params);

    /// For a token, by the tokens that its group has above the least.
    std::vector<int> token;
    /// By the layer that is worn away.
    std::vector<int> layer;
    int lock = 0;
    int obstacle = 0;
    int combo = 0;
    int comboTime = 0;
    int longMatch = 0;
    int turn = 0;
    int second = 0;
};

/// The running totals of a jewel game.
class JewelScores {
public:
    void reset() { m_basic = m_combo = m_long = m_comboCount = 0; }
    /// `count` tokens of a group that has `extra` more than the least.
    void addGroup(int count, int extra);
    void addLayer(int layer);
    void addLock();
    void addObstacle();
    /// A move has removed something. It earns the more, the more such moves have come in quick succession.
    void addMove();
    void advance(float dt);

    [[nodiscard]] int basic() const { return m_basic; }
    [[nodiscard]] int combo() const { return m_combo; }
    [[nodiscard]] int longMatches() const { return m_long; }
    [[nodiscard]] int total() const;

    JewelPoints points;

private:
    int m_basic = 0;
    int m_combo = 0;
    int m_long = 0;
    int m_comboCount = 0;
    float m_comboClock = 0;
};

} // namespace tessarine::viewer::match3
