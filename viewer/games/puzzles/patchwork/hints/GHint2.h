#pragma once

#include "viewer/games/puzzles/patchwork/hints/GHint.h"

namespace tessarine::viewer::patchwork {

/// Turns a portion face up, and lets the image of its group pulse at its right place for a while.
class GHint2 : public GHint {
public:
    explicit GHint2(GPatchwork& game);

    void timer(float dt) override;
    void draw(IGRender& render) const override;
    void stop() override;
    bool isActive() const override { return m_portion && m_step != Step::Done; }
    bool isReplaceable() const override { return true; }

private:
    enum class Step { TurnUp, PauseBeforePulse, Pulse, TurnBack, PauseBeforeRest, Rest, Done };

    void beginTurn(Step step);
    /// Tells whether the turn is over.
    bool advanceTurn(float dt);
    void pulse(float dt);
    void setGroupAlpha(float alpha) const;

    Step m_step = Step::Pulse;
    float m_timeLeft;
    /// Half a pulse, and the time in it, which runs from there down to as much below 0.
    float m_period;
    float m_phase;
    float m_alpha = 1;
    float m_portionAlpha = 1;
    bool m_hasTurned = false;
    TurnOver m_turnInTable;
};

} // namespace tessarine::viewer::patchwork
