#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/physics/GPhysicsWorld.h"

namespace tessarine::viewer {

class GMachine;

/// A body of the world above it, in the outline of its image. Its states make, retire, move and launch the body.
class GPhysicsObject : public GObject {
public:
    static constexpr ClassInfo kClass{"GPhysicsObject", "physicsobject", TypeCode{30}};
    /// From `Velocity` on they act once and give way to the state before.
    enum class State { Active, Inactive, Velocity, Transform, Target, Move };
    /// `Left` is an end that only comes of a visit's beginning or end.
    enum class Contact { Begin, End, Left };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    void start() override;
    void draw(IGRender& render) override;
    void sayToAll(Broadcast message) override;

    /// Null while the object has none.
    [[nodiscard]] b2Body* body() const { return m_bodyWorld ? m_body : nullptr; }
    [[nodiscard]] std::int64_t bodyNumber() const { return m_bodyNumber; }
    [[nodiscard]] GPhysicsWorld* getWorld() const { return body() ? m_bodyWorld.get() : GPhysicsWorld::around(*this); }
    void destroyBody(bool isInPlay = true);
    /// Takes over the body's position and angle.
    void actualize();

    // For the simulation.
    void forgetBody() { m_body = nullptr; }
    void onContact(const GPhysicsObject& other, Contact phase);

protected:
    void readParams() override;
    void onShownAgain() override;
    void enterState(int code) override;
    void onDestroy() override { destroyBody(); }

private:
    /// Which states a machine enters when this object touches another and when they part.
    struct GCollisionListenerData {
        Handle<GPhysicsObject> obj;
        Handle<GMachine> lst;
        std::string beginState;
        std::string endState;
    };

    void createBody(GPhysicsWorld& world);
    void addFixtures(const PhysicsUnits& units);
    void drawFixtures(IGRender& render) const;
    void perform(State action);
    void rescaleVelocity();
    // A random range is used once and then written back as 0.
    [[nodiscard]] float getTargetVel();
    [[nodiscard]] GVec2f getTargetPos();
    [[nodiscard]] GVec2f targetCentre() const { return {getParamFloat("st_pos_x"), getParamFloat("st_pos_y")}; }
    [[nodiscard]] b2Vec2 launchDirection();
    /// In steps of a hundredth, and never `most` itself.
    [[nodiscard]] float randomBetween(float least, float most);

    b2Body* m_body = nullptr;
    Handle<GPhysicsWorld> m_bodyWorld;
    std::int64_t m_bodyNumber = 0;
    std::vector<GCollisionListenerData> m_collisions;
};

} // namespace tessarine::viewer
