#pragma once

#include "viewer/games/tapthebubble/BubbleField.h"

namespace tessarine::viewer::tapbubble {

/// What a tap or a tick has brought about, for the scene to show and to tell once the rules are done.
struct Outcome {
    enum class Event { TargetReached, FeverStarted, FeverEnded, TimeOver, SizeTagMissing };
    struct Pop {
        GVec2f position;
        int points;
        int multiplier;
    };

    std::vector<Event> events;
    std::vector<Pop> pops;
    std::optional<GVec2f> blast;
};

/// One round after another: the time, the score, the chain and the fever.
class BubbleRules {
public:
    BubbleRules(const BubbleSettings& settings, Random& random) : field(settings, random), m_settings(settings) {}

    void restartGame();
    void clearGame();
    [[nodiscard]] bool hasFever() const { return m_round.feverLeft.has_value(); }
    [[nodiscard]] Outcome advance(float dt);
    [[nodiscard]] Outcome tap(GVec2f point);

    [[nodiscard]] int secondsLeft() const { return truncateToInt(m_round.timeLeft / kMillisecondsPerSecond); }
    [[nodiscard]] int score() const { return m_round.score; }
    [[nodiscard]] int meter() const { return truncateToInt(m_round.meter); }

    BubbleField field;

private:
    struct Round {
        double timeLeft = 0;
        float meterWait = 0;
        int score = 0;
        /// With its fraction, or a slow drain would be lost at a high frame rate.
        double meter = 0;
        const BubbleType* lastTapped = nullptr;
        int multiplier = 0;
        int popsSinceBonus = 0;
        bool targetReached = false;
        /// Each of these is there while it runs.
        std::optional<float> feverLeft;
        std::optional<float> refillWait;
    };

    [[nodiscard]] std::size_t wantedBubbles() const;
    void fill(BubbleField::Place place);
    void miss();
    void extendChain(const BubbleType* type);
    void popBubble(std::size_t index, float factor);
    void blast(const Bubble& bomb);
    void addScore(const Bubble& bubble, float factor);
    void advanceFever(float dt);
    void startFever();
    void endFever();

    const BubbleSettings& m_settings;
    Round m_round;
    Outcome m_outcome;
    /// Popped bubbles stay in the field until the tap is over, so that a blast removes them in one pass.
    std::size_t m_popped = 0;
};

} // namespace tessarine::viewer::tapbubble
