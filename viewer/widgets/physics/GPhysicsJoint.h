#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/physics/GPhysicsObject.h"

namespace tessarine::viewer {

/// Joins the bodies of its first two physics children, or gears two other joints together, while it is "active".
class GPhysicsJoint : public GObject {
public:
    static constexpr ClassInfo kClass{"GPhysicsJoint", "physicsjoint", TypeCode{44}};
    enum class State { Active, Inactive };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void drawDebugMarks(IGRender& render) override;
    void sayToAll(Broadcast message) override;

    /// Null while there is none.
    [[nodiscard]] b2Joint* joint() const { return m_jointWorld ? m_joint : nullptr; }

protected:
    void enterState(int code) override;
    void onDestroy() override { destroyJoint(); }

private:
    /// In the order in which their groups are looked up; the last that is found counts.
    enum class Kind { Distance, Revolute, Pulley, Prismatic, Gear };

    void chooseKind();
    [[nodiscard]] GPhysicsObject* physicsChild(int index) const;
    [[nodiscard]] GVec2f point(std::string_view keyX, std::string_view keyY) const;
    void createJoint(GPhysicsWorld& world);
    [[nodiscard]] bool createGear(GPhysicsWorld& world, b2Body& a, b2Body& b);
    void createPrismatic(GPhysicsWorld& world, b2Body& a, b2Body& b);
    void destroyJoint();

    std::optional<Kind> m_kind;
    GDataPtr m_definition;
    Handle<GPhysicsObject> m_objectA;
    Handle<GPhysicsObject> m_objectB;
    /// Of a gear: the joints that it couples.
    std::array<Handle<GPhysicsJoint>, 2> m_geared;
    b2Joint* m_joint = nullptr;
    Handle<GPhysicsWorld> m_jointWorld;
};

} // namespace tessarine::viewer
