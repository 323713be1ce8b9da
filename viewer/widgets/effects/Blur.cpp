/*
 * Moves a point around the target object and draws the target there once more before the owner's
 * children. Begin starts the first of a chain of straight segments; timer() follows each one and
 * picks the next. Once the duration is over, a last segment leads back to the target, and the
 * owner is set to Idle.
 */
#include "viewer/widgets/effects/Blur.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/effects/GEffect.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultDuration = 3000;
constexpr int kDefaultDeviation = 10;
constexpr float kDefaultSpeed = 1000;
constexpr float kDefaultAlpha = 0.5F;

} // namespace

Blur::Blur(GEffect& owner, GDataPtr definition)
    : Effect(owner, std::move(definition)), m_target(owner.getObject(m_definition->getInt("obj", kNoId))),
      m_duration(static_cast<float>(m_definition->getInt("tm", kDefaultDuration))),
      m_deviation(std::clamp(m_definition->getInt("dev", kDefaultDeviation), 0, Random::kMax / 2)),
      m_speed(m_definition->getFloat("vel", kDefaultSpeed)),
      m_alphaFactor(m_definition->getFloat("al", kDefaultAlpha)) {}

void Blur::state(EffectState next) {
    m_state = next;
    m_stateTime = 0;
    if (next == EffectState::Begin && m_target) {
        m_current = m_target->position();
        wander(m_current);
    }
}

void Blur::wander(GVec2f from) {
    const auto offset = [this] {
        return static_cast<float>(m_owner.engine().random.below(2 * m_deviation + 1) - m_deviation);
    };
    // Each goal is set around the target's present place and not the last goal, so the copy cannot
    // drift away and follows a target that moves.
    startSegment(Mode::Wandering, from, m_target->position() + GVec2f{offset(), offset()});
}

void Blur::startSegment(Mode mode, GVec2f from, GVec2f to) {
    m_mode = mode;
    m_from = from;
    m_to = to;
    m_elapsed = 0;
    // At a speed of 400, a distance of 10 takes 25 milliseconds. A speed of 0 or less gives no
    // travel time, so the next timer() jumps to the goal.
    m_travelTime = m_speed > 0 ? std::trunc((to - from).length() * kMillisecondsPerSecond / m_speed) : 0;
}

void Blur::timer(float dt) {
    m_stateTime += dt;
    if (m_state != EffectState::Begin || !m_target || m_mode == Mode::Still)
        return;
    if (m_duration > 0 && m_mode == Mode::Wandering && m_duration <= m_stateTime)
        startSegment(Mode::Returning, m_current, m_target->position());
    // With a travel time of 0 this is false, which also keeps the division below from dividing by
    // 0.
    if ((m_elapsed += dt) < m_travelTime) {
        const GVec2f exact = m_from + (m_to - m_from) * (m_elapsed / m_travelTime);
        m_current = {std::trunc(exact.x), std::trunc(exact.y)};
        return;
    }
    m_current = m_to;
    if (m_mode == Mode::Wandering) {
        wander(m_to);
    } else {
        m_mode = Mode::Still;
        m_owner.state(EffectState::Idle);
    }
}

void Blur::preDraw(IGRender& render) {
    GObject* target = m_target;
    if (m_state != EffectState::Begin || !target)
        return;
    const DrawScope scope(render);
    render.setAlpha(render.alpha() * m_alphaFactor);
    const GVec2f home = target->position();
    // The target itself is moved, drawn and put back. Its place goes by way of the screen because
    // it is drawn here in the owner's coordinates, not its parent's.
    target->setPosition(m_owner.screenToLocal(target->parentToScreen(m_current)));
    target->draw(render);
    target->setPosition(home);
}

} // namespace tessarine::viewer
