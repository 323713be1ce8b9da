#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/physics/PhysicsUnits.h"
#include "viewer/widgets/physics/Simulation.h"

namespace tessarine::viewer {

/// Simulates the bodies and joints below it, moves their objects along and lets the player drag dynamic bodies.
class GPhysicsWorld : public GObject {
public:
    static constexpr ClassInfo kClass{"GPhysicsWorld", "physicsworld", TypeCode{29}};
    enum class State { Passive, Active, Update };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent&) override { return takesInput() && drop(); }
    bool capturedMove(GVec2f screenPoint) override { return mouseMv({screenToParent(screenPoint), true}); }
    bool capturedRelease(GVec2f) override { return drop(); }
    bool keepsInput() const override { return m_draggedObject ? draggedTakesInput() : GObject::keepsInput(); }
    void sayToAll(Broadcast message) override;

    /// The nearest ancestor of an object that is a world, once it has been initialised; or null.
    [[nodiscard]] static GPhysicsWorld* around(const GObject& object);
    [[nodiscard]] Simulation& simulation() { return *m_simulation; }
    [[nodiscard]] const PhysicsUnits& units() const { return m_units; }
    [[nodiscard]] bool isInBounds(const GObject& object) const { return m_bounds.contains(object.position()); }
    /// Counts up, so that contacts reach the newer of two bodies first.
    [[nodiscard]] std::int64_t nextBodyNumber() { return ++m_bodiesMade; }

protected:
    void readParams() override;
    void reset() override;
    /// Else all that moves would stop.
    bool needsReset() const override { return isGiven("state"); }
    void enterState(int code) override;

private:
    void followBodies();
    void drawAxes(IGRender& render) const;
    [[nodiscard]] b2Vec2 mousePoint(const PointerEvent& event) const;
    [[nodiscard]] bool draggedTakesInput() const;
    bool drop();

    std::optional<Simulation> m_simulation;
    PhysicsUnits m_units;
    float m_gravity = 0;
    /// Bodies that leave it are destroyed.
    GRectf m_bounds;
    Handle<GObject> m_draggedObject;
    std::int64_t m_bodiesMade = 0;
};

} // namespace tessarine::viewer
