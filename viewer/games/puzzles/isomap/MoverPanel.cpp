/*
 * Animates, draws and hit-tests what floats over a mover. The caller passes the phase and the act
 * to each call, while the panel itself keeps just its scale and its bobbing. open() starts it
 * small, and timer() then grows it, bobs it while it waits at full size, and shrinks it once the
 * phase is Closed. draw() and hitTest() share the same shift and scales, so a change to one has to
 * be made in the other.
 */
#include "viewer/games/puzzles/isomap/MoverPanel.h"

#include "viewer/core/Engine.h"
#include "viewer/games/puzzles/isomap/GActing.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/widgets/basic/Look.h"

#include <algorithm>

namespace tessarine::viewer::isomap {
namespace {

constexpr float kOpeningScale = 0.1F;
constexpr float kGrowTimeMs = 500;
constexpr float kActIconScale = 0.33F;
/// The panel bobs by a twentieth of its height, five such ways in a second.
constexpr float kBobShare = 0.05F;
constexpr float kBobsPerSecond = 5;

GVec2f divided(GVec2f point, GVec2f scale) {
    return {point.x / scale.x, point.y / scale.y};
}

} // namespace

void MoverPanel::readParams() {
    readLook(m_waitBackground, m_mover, "digBg");
    readLook(m_timelessBackground, m_mover, "digBg2");
    // The wait background is the fallback here, so it has to be read first.
    readLook(m_busyBackground, m_mover, "digBg3", m_waitBackground.res());
    readLook(m_characterIcon, m_mover, "char_ico");
    readLook(m_face.digits, m_mover, "digNorm");
    readLook(m_face.colon, m_mover, "colNorm");
    m_face.digitGap = m_mover.getParamFloat("digShift");
    m_face.colonGap = m_mover.getParamFloat("colShift");
    m_shift = {m_mover.getParamFloat("dx"), m_mover.getParamFloat("dy")};
    m_characterIconShift = m_mover.getParamFloat("char_ico_shift");
}

void MoverPanel::measureBaseScale() {
    const GObject& screen = m_mover.getRoot();
    const GObject& measured = m_mover.getParamBool("fixed_table", true) ? screen : m_mover;
    m_baseScale = {measured.getAbsScaleX() / screen.sx(), measured.getAbsScaleY() / screen.sy()};
}

// Inside the mover's own scale the result comes to the base scale times that of the screen. With a
// base of 1, a screen at 2 and a mover at 0.5 it is 4, and 4 times 0.5 is 2 on the screen.
GVec2f MoverPanel::fixedScale() const {
    const GObject& screen = m_mover.getRoot();
    return {m_baseScale.x * screen.sx() / m_mover.getAbsScaleX(), m_baseScale.y * screen.sy() / m_mover.getAbsScaleY()};
}

void MoverPanel::open() {
    m_scale = kOpeningScale;
    m_waitBackground.restart();
    m_timelessBackground.restart();
    m_mover.engine().playSound(m_mover.getParamInt("snd_panel", kNoId));
}

void MoverPanel::timer(float dt, Phase phase) {
    const float before = m_scale;
    // Opening from 0.1 to 1 takes 450 ms. The clamp ends at exactly 1, which the comparisons with
    // 1 below rely on.
    m_scale = std::clamp(m_scale + (phase == Phase::Closed ? -dt : dt) / kGrowTimeMs, kClosedScale, 1.0F);
    // True just in the step that leaves full size, so the sound is played once for a closing. A
    // panel closed before it was fully open makes none.
    if (before == 1 && m_scale < 1)
        m_mover.engine().playSound(m_mover.getParamInt("snd_panel_hide", kNoId));
    if (phase == Phase::Waiting && m_scale == 1)
        bob(dt);
    else
        m_bobOffset = 0;
    if (phase == Phase::Acting) {
        m_waitBackground.timer(dt);
        m_timelessBackground.timer(dt);
    }
}

void MoverPanel::bob(float dt) {
    const float amplitude = m_waitBackground.h() * kBobShare;
    m_bobOffset += m_bobDirection * amplitude * kBobsPerSecond * dt / kMillisecondsPerSecond;
    // An overshoot is cut back to the amplitude, or after a long frame the next step might still
    // be outside and turn the panel round again. A background 200 high moves 10 either way, at 50
    // a second.
    if (std::abs(m_bobOffset) >= amplitude) {
        m_bobOffset = m_bobDirection * amplitude;
        m_bobDirection = -m_bobDirection;
    }
}

void MoverPanel::draw(IGRender& render, Phase phase, const GActing& act, int millisecondsLeft) const {
    if (millisecondsLeft < 0 && m_scale <= kClosedScale)
        return;
    const DrawScope scope(render);
    render.setAlpha(1);
    // The shift comes before the scale, so it is measured in the mover's units and the panel grows
    // about that point.
    render.translate(position().x, position().y);
    render.scale(fixedScale().x * m_scale, fixedScale().y * m_scale);
    // Exactly zero milliseconds means that there is no clock to draw, and the timeless background
    // takes its place if it has an image.
    drawBackground(render, phase, act, millisecondsLeft == 0 && m_timelessBackground.hasImage());
    if (millisecondsLeft >= 1)
        GTimer::drawClock(render, millisecondsLeft, m_face);
}

void MoverPanel::drawBackground(IGRender& render, Phase phase, const GActing& act, bool timeless) const {
    if (phase != Phase::Waiting && phase != Phase::Acting)
        return m_busyBackground.draw(render);
    if (timeless)
        m_timelessBackground.draw(render);
    else if (act.icon >= 0)
        (phase == Phase::Waiting ? m_waitBackground : m_busyBackground).draw(render);
    if (phase == Phase::Waiting && act.icon >= 0) {
        const DrawScope scope(render);
        render.translate(0, act.iconShift);
        render.scale(kActIconScale, kActIconScale);
        m_mover.engine().images.draw(act.icon, 0, render);
    }
}

void MoverPanel::drawCharacterIcon(IGRender& render) const {
    const DrawScope scope(render);
    render.translate(0, m_characterIconShift);
    render.scale(fixedScale().x, fixedScale().y);
    m_characterIcon.draw(render);
}

bool MoverPanel::hitTest(GVec2f point, Phase phase, const GActing& act) const {
    if (phase == Phase::Waiting || phase == Phase::Acting) {
        const IGResImg& images = m_mover.engine().images;
        const GVec2f onPanel = divided(point - position(), fixedScale() * m_scale);
        // Undoes the shift and the scale with which drawBackground() places the icon. With a shift
        // of -30, the panel point (3.3, -30) becomes (10, 0) on the icon.
        const GVec2f onIcon = (onPanel - GVec2f{0, act.iconShift}) * (1 / kActIconScale);
        if (images.hitTest(m_waitBackground.res(), 0, onPanel.x, onPanel.y) ||
            (phase == Phase::Waiting && images.hitTest(act.icon, 0, onIcon.x, onIcon.y)))
            return true;
    }
    return m_characterIcon.hitTest(divided(point - GVec2f{0, m_characterIconShift}, fixedScale()));
}

} // namespace tessarine::viewer::isomap
