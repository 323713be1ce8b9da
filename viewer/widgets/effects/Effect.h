#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"
#include "viewer/core/ClassInfo.h"

#include <span>

namespace tessarine::viewer {

class GEffect;
class IGRender;

/// The states of a `GEffect`, which it hands on to one of its effects.
enum class EffectState {
    Idle,
    Begin,
    End,
    SmokeBegin,
    SmokeRun,
    SmokeStop,
    SmokeClearRun,
    SmokeClearStop,
    SmokeTouchRun,
    SmokeTouchStop,
    SmokeTouchClear,
    SmokePause,
    SmokeClear,
    SmokeEnd,
    LightBegin,
    LightRun,
    LightUpdate,
    LightEnd,
};

/// One effect of a `GEffect`, made from a child element of its parameters.
class Effect {
public:
    enum class Kind { Smoke, Blur, Rgb, AmbientWithLight };
    enum class Touch { Press, Move, Release };

    Effect(GEffect& owner, GDataPtr definition)
        : m_owner(owner), m_definition(std::move(definition)), m_tag(m_definition->getInt("tag")) {}
    virtual ~Effect() = default;
    Effect(const Effect&) = delete;
    Effect& operator=(const Effect&) = delete;

    [[nodiscard]] virtual Kind getKind() const = 0;
    /// Tells effects of one kind apart.
    [[nodiscard]] int getTag() const { return m_tag; }
    [[nodiscard]] EffectState getState() const { return m_state; }

    virtual void state(EffectState next) { m_state = next; }
    /// The pointer does nothing to it: what lies below gets the press.
    [[nodiscard]] virtual bool isIdle() const { return true; }
    /// What is dragged from a point of the owner's moves this, and not the scene.
    [[nodiscard]] virtual bool isDraggedFrom(GVec2f /*point*/) const { return false; }
    virtual void timer(float /*dt*/) {}
    /// The point is in the owner's coordinates.
    virtual void touch(Touch /*phase*/, GVec2f /*point*/) {}
    /// Before and after the owner's children, in the owner's coordinates.
    virtual void preDraw(IGRender& /*render*/) {}
    virtual void postDraw(IGRender& /*render*/) {}
    virtual void say(Message /*message*/, std::span<const float> /*data*/) {}

protected:
    GEffect& m_owner;
    const GDataPtr m_definition;
    EffectState m_state = EffectState::Idle;

private:
    int m_tag;
};

} // namespace tessarine::viewer
