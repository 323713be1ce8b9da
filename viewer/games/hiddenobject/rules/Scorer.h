#pragma once

namespace tessarine::viewer::hidden {

/// What finds and misses are worth. Times are milliseconds.
struct ScoreRules {
    int perFind = 0;
    /// Multiplies the points of the finds when the game ends in time.
    int finalFactor = 1;
    int perSecondLeft = 0;
    int speedBonus = 0;
    int speedGap = 0;
    bool speedBonusGrows = false;
    int comboGap = 0;
    int comboFactor = 0;
    int findsForComboStar = 0;
    int multiplierSteps = 1;
    int multiplierStepTime = 0;
    int missesForPenalty = 0;
    int missSeriesTime = 0;
    int penalty = 0;
    float accuracyForStar = 0;
    int mostMissesForStar = 0;
};

/// The points and stars of one game.
struct Score {
    int total = 0;
    int normal = 0;
    int speedBonus = 0;
    int timeBonus = 0;
    int combo = 0;
    int longestComboRow = 0;
    bool timeStar = false;
    bool comboStar = false;
    bool accuracyStar = false;
    bool fewMissesStar = false;
};

/// Scores the finds and misses of one game.
class Scorer {
public:
    ScoreRules rules;

    /// Forgets the rows of finds and the series of misses, as after a pause.
    void breakOff();
    /// `now` counts from any moment before. Gives by how much the total has changed.
    int scoreFind(float now);
    /// A click that found nothing. It counts against the accuracy at once, but costs nothing before `scoreMiss`.
    void countMiss() { ++m_misses; }
    /// True when the miss completes a series that is penalised.
    bool scoreMiss();
    void forgiveMiss();
    void forgiveSeries() { m_seriesMisses = 0; }
    void advanceSeries(float dt) { m_seriesTime += dt; }
    /// Tells whether the level has changed.
    bool decayMultiplier(float dt);
    /// Gives the stars and the bonuses of the end. No time is left in a game without a limit.
    void finish(double millisecondsLeft);

    [[nodiscard]] const Score& score() const { return m_score; }
    /// From 0 to 1.
    [[nodiscard]] float multiplierLevel() const { return m_level; }
    [[nodiscard]] int seriesMisses() const { return m_seriesMisses; }
    [[nodiscard]] float seriesTime() const { return m_seriesTime; }

private:
    void scoreCombo(int gap);
    void scoreSpeed(int gap);
    [[nodiscard]] double takeMultiplier();
    [[nodiscard]] bool extendSeries();
    void endRows();

    Score m_score;
    float m_level = 0;
    float m_seriesTime = 0;
    int m_lastFindTime = 0;
    int m_hits = 0;
    int m_misses = 0;
    int m_comboRow = 0;
    int m_speedRow = 0;
    int m_starRow = 0;
    int m_seriesMisses = 0;
    int m_penalty = 0;
    bool m_firstFind = true;
    bool m_seriesRuns = false;
    bool m_previousWasFind = false;
};

} // namespace tessarine::viewer::hidden
