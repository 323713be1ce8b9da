#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/memory/rules/GMemoAction.h"

namespace tessarine::viewer::memo {

/// The board shows a pattern for a moment, and the player taps the cards that were part of it.
class GMemoCopyAction : public GMemoAction {
public:
    struct Face {
        int image = kNoId;
        int frame = 0;
    };
    /// Times are milliseconds.
    struct Terms {
        Face picture;
        Face correct;
        Face wrong;
        Face background;
        /// For each iteration; the last entry holds for those beyond.
        std::vector<int> targets;
        int iterations = 1;
        float pause = 0;
        bool showsPattern = true;
        float patternTime = 0;
    };

    GMemoCopyAction(std::vector<GVec2f> places, Terms terms, Random& random, MemoListener& listener)
        : GMemoAction(listener), m_places(std::move(places)), m_terms(std::move(terms)), m_random(random) {}

    void start() override;
    void timer(float dt) override;
    void onTouchCell(Card& card) override;

private:
    enum class Phase { Waiting, Pattern, Play, Pause };

    void beginIteration();
    void advancePattern();
    void enter(Phase phase);
    void showAll(Face targets, Face others);

    std::vector<GVec2f> m_places;
    Terms m_terms;
    Random& m_random;
    Phase m_phase = Phase::Waiting;
    float m_phaseTime = 0;
    int m_iteration = 0;
};

} // namespace tessarine::viewer::memo
