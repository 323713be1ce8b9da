/*
 * Slides a stage between the player's view and a hint's view, in a straight line over a set time.
 * `readScene` picks the stage and the time, `moveIn` stores both ends of the way, `advance` moves
 * along it until it reports arrival, and `moveOut` makes the player's view the new goal. `m_rest`
 * holds that view from the first `moveIn` until `release`, and without it nothing is moved.
 */
#include "viewer/games/hiddenobject/hint/StageMover.h"

#include "viewer/games/hiddenobject/hint/GAction.h"

#include <algorithm>

namespace tessarine::viewer::hidden {

void StageMover::readScene() {
    if (m_rest)
        return;
    m_stage = m_hint.getParamObject<GStage>("anim_scene");
    m_duration = m_stage ? m_stage->recoveryTime() : 0;
}

GStage::View StageMover::present() const {
    return {m_stage->position(), {m_stage->sx(), m_stage->sy()}};
}

std::optional<GStage::View> StageMover::goalFor(const GObject* target) {
    constexpr float kUsualSpeed = 500;
    const GStage::View now = present();
    const auto kind = static_cast<Kind>(m_hint.getParamInt("animType"));
    if (kind == Kind::WholeView) {
        // A mirrored scene stays mirrored.
        const GStage::View& home = m_stage->homeView();
        return GStage::View{home.position,
                            {std::copysign(home.scale.x, now.scale.x), std::copysign(home.scale.y, now.scale.y)}};
    }
    const std::optional<GVec2f> focus = kind == Kind::Focus && target ? m_stage->focusPosition(*target) : std::nullopt;
    if (!focus)
        return std::nullopt;
    // Never below 1, so a stage that is already at its focus still leaves `advance` a duration to
    // divide by.
    m_duration =
        std::max(1.0F, std::trunc(travelTime(*focus - now.position, m_hint.getParamFloat("vel", kUsualSpeed))));
    return GStage::View{*focus, now.scale};
}

bool StageMover::moveIn(const GObject* target) {
    const std::optional<GStage::View> goal = canMove() ? goalFor(target) : std::nullopt;
    if (!goal)
        return false;
    m_stage->state(GStage::State::Run);
    m_from = present();
    m_to = *goal;
    m_elapsed = 0;
    // Only the first way in records the player's view, since a later one would start from a view
    // that a hint has set.
    if (!m_rest)
        m_rest = m_from;
    m_stage->hold(this);
    return true;
}

void StageMover::moveOut() {
    m_elapsed = 0;
    if (!m_stage || !m_rest)
        return;
    m_from = present();
    m_to = *m_rest;
    m_stage->release(this);
}

void StageMover::turnBack() {
    // Read before `moveOut` sets the elapsed time to 0. Turned back after 300 of 800, the stage
    // takes 300 to return.
    m_duration = std::max(m_elapsed, 1.0F);
    moveOut();
}

bool StageMover::advance(float dt) {
    // At 250 of 1000 the share is 0.25, so a way from 100 to 300 has come to 150. On arrival the
    // goal itself is used, as the share may be above 1.
    const bool arrived = !((m_elapsed += dt) < m_duration);
    if (m_stage && m_rest) {
        const auto between = [share = m_elapsed / m_duration](GVec2f from, GVec2f to) {
            return from + (to - from) * share;
        };
        place(arrived ? m_to
                      : GStage::View{between(m_from.position, m_to.position), between(m_from.scale, m_to.scale)});
    }
    return arrived;
}

void StageMover::place(const GStage::View& view) const {
    // The linked stage makes the same shift, worked out from the old position, so this has to come
    // before the stage itself is moved.
    if (GStage* linked = m_stage->linkedStage())
        linked->setPosition(linked->position() + view.position - m_stage->position());
    m_stage->setPosition(view.position);
    m_stage->setScale(view.scale.x, view.scale.y);
}

void StageMover::putBack() const {
    if (m_stage && m_rest)
        place(*m_rest);
}

void StageMover::release() {
    // Emptying `m_rest` makes a second call do nothing, and lets `readScene` choose a stage again.
    const bool wasAway = std::exchange(m_rest, std::nullopt).has_value();
    if (!wasAway || !m_stage)
        return;
    m_stage->release(this);
    // The window may have another size than when it set out.
    m_stage->keepWithinLimits();
}

} // namespace tessarine::viewer::hidden
