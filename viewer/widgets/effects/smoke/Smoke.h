#pragma once

#include "viewer/core/GClip.h"
#include "viewer/widgets/effects/Effect.h"
#include "viewer/widgets/effects/smoke/SmokeSolver.h"
#include "viewer/widgets/motion/GEmitter.h"

namespace tessarine::viewer {

/// White smoke over its owner's rectangle, fed by emitters and stirred or blown away by the player.
class Smoke final : public Effect {
public:
    Smoke(GEffect& owner, GDataPtr definition);

    Kind getKind() const override { return Kind::Smoke; }
    void state(EffectState next) override;
    void timer(float dt) override;
    [[nodiscard]] bool isIdle() const override { return m_state == EffectState::SmokeEnd || m_tool == Tool::None; }
    void touch(Touch phase, GVec2f point) override;
    void postDraw(IGRender& render) override;

    [[nodiscard]] const SmokeSolver& solver() const { return m_solver; }

private:
    enum class Tool { None, Stir, Clear };

    void reloadEmitters();
    [[nodiscard]] SmokeSolver::Cell cellAt(GVec2f point) const;
    /// White, and fading out toward the border of the grid.
    [[nodiscard]] IGColor colourAt(int x, int y) const;

    SmokeSolver m_solver;
    GClip m_particle;
    std::vector<GEmitterPoint> m_emissionPoints;
    std::vector<GEmitterPoint> m_clearingPoints;
    Tool m_tool = Tool::None;
    SmokeSolver::Cell m_brush;
    bool m_pressed = false;
    /// The player's brush and the emitters take turns.
    bool m_playersTurn = false;
};

} // namespace tessarine::viewer
