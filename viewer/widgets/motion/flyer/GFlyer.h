#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/motion/flyer/GPerformer.h"

#include <memory>

namespace tessarine::viewer {

/// Emits small flying images or texts: sparks, coins, floating scores. It takes no input and draws no children.
class GFlyer : public GObject {
public:
    static constexpr ClassInfo kClass{"GFlyer", "flyer", TypeCode::Flyer};
    /// The two birth states only switch the births; the flyer stays in the state it has.
    enum class State { Begin, Run, StartBirth, StopBirth, End };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    void sayToAll(Broadcast message) override;
    bool hasFadedOut() const override { return is(State::End) || GObject::hasFadedOut(); }
    bool mouseDn(const PointerEvent&) override { return false; }
    bool mouseUp(const PointerEvent&) override { return false; }
    bool mouseMv(const PointerEvent&) override { return false; }
    bool tap(const PointerEvent&) override { return false; }

    /// Replaces what the particles of a text flyer show, until the next `init`.
    void setText(std::string_view text);
    /// Null for an unknown "fltype".
    [[nodiscard]] const GPerformer* performer() const { return m_performer.get(); }
    /// Where particles are born, in the parent's coordinates.
    [[nodiscard]] GVec2f centre() const { return position() + emitOffset; }

    /// Zeroed by `init`.
    GVec2f emitOffset;
    /// The particles move and turn with the flyer rather than stay where they were born.
    bool followEmitter = false;

protected:
    void readParams() override;
    void reset() override;
    /// A new text flies.
    bool needsReset() const override { return GObject::needsReset() || isGiven("txt"); }
    void enterState(int code) override;

private:
    enum class Kind { Image = 0, Text = 1 };

    void launch(float dt);
    void stopSound();

    std::unique_ptr<GPerformer> m_performer;
    int m_sound = kNoId;
    bool m_soundLoop = false;
    int m_channel = kNoId;
    float m_startDelay = 0;
    bool m_restartPending = false;
};

} // namespace tessarine::viewer
