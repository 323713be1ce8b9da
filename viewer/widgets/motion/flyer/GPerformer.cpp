/*
 * Runs a pool of particles for a flyer. Each update first works out how many births are due, then
 * walks the pool once: living particles age and move, and dead slots take the births until none
 * are left. Drawing walks the same pool and leaves the look to the hooks of the subclass. The pool
 * has no slots until the first reset, so nothing is born before it. Times are in milliseconds and
 * directions in degrees.
 */
#include "viewer/widgets/motion/flyer/GPerformer.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer {
namespace {

constexpr float kLongestFrame = 40;
constexpr float kLeastAngle = 0.001F;

// Clamps each axis on its own, so a diagonal vector may still be about 1.41 times as long as the
// limit.
GVec2f limited(GVec2f value, float limit) {
    return {std::max(std::min(value.x, limit), -limit), std::max(std::min(value.y, limit), -limit)};
}

} // namespace

GPerformer::GPerformer(GFlyer& owner)
    : m_owner(owner), m_random(owner.engine().random), m_useScale(owner.getParamBool("use_mod")),
      m_onBorder(owner.getParamBool("frame")) {}

// The birth count is kept, less the living particles that clear gives back, so a limited total
// goes on across resets. The settings have to be read before the pool is sized from them. Without
// looks the pool stays empty, and dress is never called.
void GPerformer::reset() {
    clear();
    m_birthClock = 0;
    m_allowance = 0;
    m_settings = FlyerSettings(m_owner.params());
    m_startAlpha = m_owner.alpha();
    m_pool.assign(readLooks() ? m_settings.poolSize : 0, Flyer{GClip(m_owner.engine().images)});
}

void GPerformer::update(float dt) {
    // With an average of 17, a frame of 33 counts in full and moves the average to 25. A following
    // frame of 200 then counts as 25 and leaves the average alone, so the particles do not leap
    // after a stall.
    if (dt <= kLongestFrame)
        m_smoothDt = (dt + m_smoothDt) / 2;
    else
        dt = std::trunc(m_smoothDt);

    // Counted before the loop, so a slot that is freed in this pass is filled in a later update at
    // the earliest.
    int due = birthsDue(dt);
    const GVec2f centre = origin();
    for (Flyer& particle : m_pool) {
        if (particle.alive) {
            particle.alive = fade(particle, dt);
            if (particle.alive)
                move(particle, centre, dt);
            else
                --m_alive;
        } else if (due > 0 && (m_settings.total < 0 || m_born < m_settings.total)) {
            birth(particle);
            --due;
        }
    }
}

int GPerformer::birthsDue(float dt) {
    if (!m_birthsOn)
        return 0;
    m_birthClock += dt;
    // With a rate of 0.02 and frames of 20, each frame adds 0.4. The third one reaches 1.2, allows
    // one birth and leaves 0.2.
    const float allowed = m_settings.maxRate > 0 ? dt * m_settings.maxRate : std::numeric_limits<float>::infinity();
    // A rate below one a frame allows a birth every few frames.
    m_allowance = allowed < 1 ? std::min(m_allowance, 1.0F) + allowed : allowed;
    if (m_birthClock < m_settings.interval || m_allowance < 1)
        return 0;
    const int due = std::min(
        {truncateToInt(m_birthClock / m_settings.interval), m_settings.poolSize - m_alive, truncateToInt(m_allowance)});
    m_allowance -= static_cast<float>(due);
    // Only the part of an interval is carried over. With an interval of 100 and a clock of 250,
    // two births fall due and 50 stays, even if the pool had room for fewer.
    m_birthClock = std::fmod(m_birthClock, m_settings.interval);
    return due;
}

// Particles that follow the flyer are kept relative to it, and draw adds its place and turn. The
// others are kept in the parent's coordinates.
GVec2f GPerformer::origin() const {
    return m_owner.followEmitter ? GVec2f() : m_owner.centre();
}

float GPerformer::signedRandom() {
    return 2 * m_random.unit() - 1;
}

GVec2f GPerformer::birthOffset() {
    const auto eitherSide = [this] { return m_random.next() % 2 == 0 ? -1.0F : 1.0F; };
    // A radius takes precedence over the box. On the border the angle is a whole number of
    // degrees.
    if (m_settings.radius > 0 && m_onBorder)
        return GVec2f{m_settings.radius, 0}.rotated(static_cast<float>(m_random.below(kFullTurn)) * kRadiansPerDegree);
    GVec2f unit;
    if (m_settings.radius > 0) {
        // Points outside the unit circle are drawn again, which spreads the births evenly over the
        // disc instead of crowding them in the middle.
        do
            unit = {signedRandom(), signedRandom()};
        while (unit.lengthSquared() > 1);
        return unit * m_settings.radius;
    }
    // On the border one axis is pinned to a side and the other is free. Both pairs of sides are
    // equally likely, whatever their lengths.
    if (!m_onBorder)
        unit = {signedRandom(), signedRandom()};
    else if (m_random.next() % 2 == 0)
        unit = {signedRandom(), eitherSide()};
    else
        unit = {eitherSide(), signedRandom()};
    return {unit.x * m_settings.halfSize.x, unit.y * m_settings.halfSize.y};
}

void GPerformer::birth(Flyer& particle) {
    particle.pos = origin() + birthOffset();
    const float speed = std::lerp(m_settings.speedMin, m_settings.speedMax, m_random.unit());
    const float direction = std::lerp(m_settings.angleMin, m_settings.angleMax, m_random.unit());
    particle.velocity = GVec2f{speed, 0}.rotated(direction * kRadiansPerDegree);
    particle.age = 0;
    particle.angle = 0;
    particle.alpha = m_settings.fadeInTime > 0 ? 0 : m_owner.alpha();
    particle.alive = true;
    dress(particle);
    ++m_born;
    ++m_alive;
}

bool GPerformer::fade(Flyer& particle, float dt) const {
    // Tested before the age advances, so the frame that passes the end still brings the alpha to
    // its full value. With a fade of 100, an age of 90 and a dt of 20, the share is capped at 1
    // rather than left at 0.9.
    const bool fadingIn = particle.age < m_settings.fadeInTime;
    particle.age += dt;
    if (fadingIn)
        particle.alpha = std::min(particle.age / m_settings.fadeInTime, 1.0F) * m_owner.alpha();
    if (m_settings.lifeTime < 0 || (fadingIn && particle.age <= m_settings.fadeInTime))
        return true;
    const float dying = particle.age - m_settings.fadeInTime - m_settings.lifeTime;
    if (dying < 0)
        return true;
    // A fade-out time of zero ends here, so the division below never sees it.
    if (dying >= m_settings.fadeOutTime)
        return false;
    // With a fade-in of 100, a life of 500 and a fade-out of 200, an age of 700 gives 100 / 200,
    // halfway from the alpha at the last reset to the end alpha.
    particle.alpha = m_startAlpha + dying / m_settings.fadeOutTime * (m_settings.endAlpha - m_startAlpha);
    return true;
}

void GPerformer::move(Flyer& particle, GVec2f centre, float dt) {
    const FlyerSettings& settings = m_settings;
    const GVec2f away = particle.pos - centre;
    GVec2f acceleration = settings.constantForce - away * settings.spring;
    if (settings.shake != 0)
        acceleration = acceleration + GVec2f{signedRandom(), signedRandom()} * settings.shake;
    // Unlike the spring, this pull hardly grows with distance. The added 1 keeps the divisor above
    // zero at the centre and lets the pull fade out there.
    if (settings.pull != 0)
        acceleration = acceleration - away * (settings.pull / std::sqrt(away.lengthSquared() + 1));
    acceleration.x -= dt * away.x * settings.horizontalSpring;

    particle.velocity = limited(particle.velocity + acceleration * dt, settings.speedLimit);
    // Friction is the share of speed lost in a second: 0.5 with a dt of 20 keeps 0.99 of the
    // velocity.
    if (settings.friction > 0)
        particle.velocity = particle.velocity * (1 - dt * settings.friction / kMillisecondsPerSecond);
    particle.pos = particle.pos + limited(particle.velocity * dt, settings.stepLimit);
    particle.angle += dt * settings.spin;
    if (particle.clip.getFrameCount() > 1)
        particle.clip.timer(dt);
}

void GPerformer::draw(IGRender& render) {
    const DrawScope scope(render);
    if (!beginDrawing(render))
        return;
    if (m_owner.followEmitter) {
        render.translate(m_owner.centre().x, m_owner.centre().y);
        render.rotate(m_owner.angle);
    }
    drawParticles(render);
    if (m_owner.engine().showFrames)
        drawDiagnostics(render);
}

void GPerformer::drawParticles(IGRender& render) {
    const GVec2f scale = m_useScale ? GVec2f{m_owner.sx(), m_owner.sy()} : GVec2f{1, 1};
    const bool scaled = scale != GVec2f{1, 1};
    // The matrix and alpha found here are the base for each particle, so one particle's turn or
    // fade does not carry over to the next.
    const IGMatrix matrix = render.matrix();
    const float alpha = render.alpha();
    for (const Flyer& particle : m_pool) {
        if (!particle.alive)
            continue;
        render.setAlpha(alpha * std::min(particle.alpha, 1.0F));
        const bool turned = std::abs(particle.angle) > kLeastAngle;
        if (!turned && !scaled) {
            drawAt(render, particle);
            continue;
        }
        // The scale stretches the distances between the particles as well as their pictures.
        render.translate(particle.pos.x * scale.x, particle.pos.y * scale.y);
        if (scaled)
            render.scale(scale.x, scale.y);
        if (turned)
            render.rotate(particle.angle);
        drawAtOrigin(render, particle);
        render.setMatrix(matrix);
    }
    render.setAlpha(alpha);
}

void GPerformer::drawDiagnostics(IGRender& render) const {
    constexpr GVec2f kLineStep{10, 20};
    const GVec2f centre = origin();
    // A radius is shown by the square around its circle.
    const GVec2f half = m_settings.radius > 0 ? GVec2f{m_settings.radius, m_settings.radius} : m_settings.halfSize;
    if (half.x > 0 && half.y > 0)
        render.drawRectFrame(centre.x - half.x, centre.y - half.y, 2 * half.x, 2 * half.y);
    const GVec2f first = centre + kLineStep;
    render.drawText(formatText("num=%4d : %4d", m_alive, m_settings.poolSize), first.x, first.y);
    render.drawText(formatText("tot=%4d : %4d", truncateToInt(static_cast<double>(m_born)), m_settings.total), first.x,
                    first.y + kLineStep.y);
}

} // namespace tessarine::viewer
