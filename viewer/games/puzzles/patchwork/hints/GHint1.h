#pragma once

#include "viewer/games/puzzles/patchwork/hints/GHint.h"

namespace tessarine::viewer::patchwork {

/// A hand that takes a portion, turns it over and rotates it as needed, and carries it to its place.
class GHint1 : public GHint {
public:
    explicit GHint1(GPatchwork& game);

    void timer(float dt) override;
    void draw(IGRender& render) const override;
    void stop() override;
    bool isActive() const override { return m_portion && m_step != Step::Done; }
    /// The portion would be left on its way.
    bool isReplaceable() const override { return !isActive(); }

private:
    enum class Step { Approach, Grab, Carry, Aim, TapDown, TapUp, TapAgain, Gesture, Watch, LetGo, Done };

    void perform(Step step);
    void pauseBefore(Step next, bool handDown);
    /// Tells whether the hand had arrived before this step.
    bool moveHand(float dt);
    void carry(float dt);
    /// In the coordinates of the portion's parent.
    [[nodiscard]] GVec2f pointer() const;
    [[nodiscard]] GVec2f portionPlace() const;
    /// Where the hand will be once it has brought the portion home.
    [[nodiscard]] GVec2f handAtHome() const;
    GVec2f pressPortion();

    GClip m_handDown;
    GClip m_handUp;
    float m_speed;
    GVec2f m_hand;
    GVec2f m_target;
    Step m_step = Step::Approach;
    std::optional<Step> m_afterPause;
    bool m_isHandDown = false;
    /// With these it gives up on a portion that cannot be righted, or cannot be brought home.
    int m_gesturesLeft;
    float m_carryTime = 0;
};

} // namespace tessarine::viewer::patchwork
