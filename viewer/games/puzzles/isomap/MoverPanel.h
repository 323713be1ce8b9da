#pragma once

#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer::isomap {

struct GActing;

/// What floats over a mover, at a fixed size on the screen: the panel of an act or a pause, or else its icon.
class MoverPanel {
public:
    enum class Phase { Closed, Waiting, Acting, Paused };

    explicit MoverPanel(GObject& mover) : m_mover(mover) {}

    void readParams();
    /// Takes the size that the mover has now on the screen, or that of the screen, as the one to keep.
    void measureBaseScale();
    /// Undoes the scales of the mover and its ancestors.
    [[nodiscard]] GVec2f fixedScale() const;

    void open();
    void timer(float dt, Phase phase);
    /// Also while it closes.
    [[nodiscard]] bool isShown(Phase phase) const { return phase != Phase::Closed || m_scale > kClosedScale; }

    void draw(IGRender& render, Phase phase, const GActing& act, int millisecondsLeft) const;
    void drawCharacterIcon(IGRender& render) const;
    /// The point is the mover's own, but not turned with it.
    [[nodiscard]] bool hitTest(GVec2f point, Phase phase, const GActing& act) const;

private:
    static constexpr float kClosedScale = 0.001F;

    void bob(float dt);
    void drawBackground(IGRender& render, Phase phase, const GActing& act, bool timeless) const;
    [[nodiscard]] GVec2f position() const { return m_shift + GVec2f{0, m_bobOffset}; }

    GObject& m_mover;
    GClip m_waitBackground = m_mover.clip;
    GClip m_timelessBackground = m_mover.clip;
    GClip m_busyBackground = m_mover.clip;
    GClip m_characterIcon = m_mover.clip;
    GTimer::Face m_face{m_mover.clip, m_mover.clip};
    GVec2f m_shift;
    /// On the screen, which grows with the window.
    GVec2f m_baseScale{1, 1};
    float m_characterIconShift = 0;
    float m_scale = kClosedScale;
    float m_bobOffset = 0;
    float m_bobDirection = 1;
};

} // namespace tessarine::viewer::isomap
