#pragma once

#include <deque>
#include <functional>
#include <vector>

#include <box2d/box2d.h>

namespace tessarine::viewer {

class GPhysicsObject;

/// A Box2D world that scripts may change at any moment. Contacts run scripts in the middle of a step, when Box2D
/// allows no change; what they ask for then waits until the step is over.
class Simulation final : private b2ContactListener {
public:
    explicit Simulation(float gravity);
    Simulation(const Simulation&) = delete;
    Simulation& operator=(const Simulation&) = delete;

    void setGravity(float gravity) { m_world.SetGravity({0, gravity}); }
    void step(float seconds);
    /// Runs a change now, or as soon as Box2D allows it. Everything below that makes or destroys belongs in one.
    void whenUnlocked(std::function<void()> change);
    [[nodiscard]] bool hasWaitingChanges() const { return !m_waiting.empty(); }

    [[nodiscard]] b2Body* createBody(b2BodyDef definition, GPhysicsObject& owner);
    /// Its joints go with it, and its owner forgets it. What it has touched hears whether it has parted, or was only
    /// left at a visit's beginning or end.
    void destroyBody(b2Body& body, bool isInPlay = true);
    void queueBodyForDestruction(b2Body& body);
    [[nodiscard]] bool isQueued(const b2Body& body) const;
    /// Also lets go of a dragged body when any is queued.
    void flushDeadBodies();
    void forgetDeadBodies() { m_deadBodies.clear(); }
    /// Those of all bodies, the newest first.
    [[nodiscard]] std::vector<GPhysicsObject*> owners();

    /// `holder` names the joint until it is destroyed in any way, and must last as long.
    void createJoint(b2JointDef& definition, b2Joint*& holder);
    void destroyJoint(b2Joint& joint);

    /// The owner of a dynamic body that covers the point, or null.
    [[nodiscard]] GPhysicsObject* dynamicObjectAt(b2Vec2 point) const;
    void grab(b2Body& body, b2Vec2 point);
    [[nodiscard]] bool isDragging() const { return m_mouseJoint != nullptr; }
    void dragTo(b2Vec2 point);
    void release();

    [[nodiscard]] const b2World& world() const { return m_world; }

private:
    void BeginContact(b2Contact* contact) override;
    void EndContact(b2Contact* contact) override;

    b2World m_world;
    b2Body* m_groundBody;
    b2Joint* m_mouseJoint = nullptr;
    std::vector<b2Body*> m_deadBodies;
    std::deque<std::function<void()>> m_waiting;
    bool m_locked = false;
    bool m_isInPlay = true;
};

} // namespace tessarine::viewer
