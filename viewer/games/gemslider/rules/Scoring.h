#pragma once

namespace tessarine::viewer::gemslider {

/// What things are worth.
struct ScoreRules {
    int perGem = 1;
    /// For each gem of a chain beyond the shortest.
    int perExtraGem = 2;
    int perUnlock = 1;
    int perGray = 1;
    int comboFactor = 1;
    /// Milliseconds.
    int comboTime = 0;
};

/// The three scores of a game. Scores made in quick succession earn a growing combo bonus.
class Scoring {
public:
    explicit Scoring(const ScoreRules& rules) : m_rules(rules) {}

    void addChain(int gems, int extraGems);
    void addUnlock() { addScore(0, m_rules.perUnlock); }
    void addGray() { addScore(0, m_rules.perGray); }
    /// Runs the combo's window.
    void advance(float dt);

    [[nodiscard]] int gemScore() const { return m_gemScore; }
    [[nodiscard]] int chainScore() const { return m_chainScore; }
    [[nodiscard]] int comboScore() const { return m_comboScore; }
    [[nodiscard]] int total() const;

private:
    struct Combo {
        int length = 0;
        float timeLeft = 0;
        int lastBonus = 0;
        int totalBonus = 0;
    };

    void addScore(double chainPoints, double gemPoints);
    [[nodiscard]] int addCombo(double points);

    ScoreRules m_rules;
    Combo m_combo;
    int m_gemScore = 0;
    int m_chainScore = 0;
    int m_comboScore = 0;
};

} // namespace tessarine::viewer::gemslider
