/*
 * Wraps a Box2D world so that contact scripts may ask for changes in the middle of a step. Steps,
 * and the changes that callers hand to whenUnlocked(), go through one queue that runs them one
 * after another. User data ties the two sides together: a body's points to its owner, a joint's to
 * the pointer variable that names it, which destroyJoint() sets to null. Contact events from Box2D
 * are passed to both owners, and dragging is a mouse joint between the ground body and the dragged
 * one.
 */
#include "viewer/widgets/physics/Simulation.h"

#include "viewer/widgets/physics/GPhysicsObject.h"

namespace tessarine::viewer {
namespace {

constexpr int kVelocityIterations = 10;
constexpr int kPositionIterations = 8;
constexpr float kGrabReach = 0.001F;
constexpr float kGrabForcePerMass = 1000;
constexpr float kGrabHertz = 5;
constexpr float kGrabDampingRatio = 0.7F;

// Null for a body that createBody() did not make, such as the ground body.
GPhysicsObject* ownerOf(b2Body& body) {
    return reinterpret_cast<GPhysicsObject*>(body.GetUserData().pointer);
}

/// Finds the first dynamic body that covers a point.
class QueryCallback final : public b2QueryCallback {
public:
    explicit QueryCallback(b2Vec2 point) : m_point(point) {}

    bool ReportFixture(b2Fixture* fixture) override {
        // Box2D offers fixtures whose bounding boxes overlap the query, so the exact shape is
        // tested here.
        if (fixture->GetBody()->GetType() == b2_dynamicBody && fixture->TestPoint(m_point))
            found = fixture->GetBody();
        // Returning false ends the query.
        return !found;
    }

    b2Body* found = nullptr;

private:
    b2Vec2 m_point;
};

void reportContact(b2Contact& contact, GPhysicsObject::Contact phase) {
    GPhysicsObject* first = ownerOf(*contact.GetFixtureA()->GetBody());
    GPhysicsObject* second = ownerOf(*contact.GetFixtureB()->GetBody());
    if (!first || !second)
        return;
    // With body numbers 3 and 7, the owner of 7 hears first.
    if (first->bodyNumber() < second->bodyNumber())
        std::swap(first, second);
    first->onContact(*second, phase);
    second->onContact(*first, phase);
}

bool isGearOf(b2Joint& gear, const b2Joint& joint) {
    if (gear.GetType() != e_gearJoint)
        return false;
    auto& geared = static_cast<b2GearJoint&>(gear);
    return geared.GetJoint1() == &joint || geared.GetJoint2() == &joint;
}

} // namespace

Simulation::Simulation(float gravity) : m_world({0, gravity}) {
    const b2BodyDef ground;
    // A body without fixtures touches nothing; it serves as the fixed end of the mouse joint.
    m_groundBody = m_world.CreateBody(&ground);
    m_world.SetContactListener(this);
}

void Simulation::step(float seconds) {
    whenUnlocked([this, seconds] { m_world.Step(seconds, kVelocityIterations, kPositionIterations); });
}

// The outermost call empties the queue in order; calls made while it runs only append. A contact
// script that asks for a change during a step thus has it run after Step() has returned.
void Simulation::whenUnlocked(std::function<void()> change) {
    m_waiting.push_back(std::move(change));
    if (std::exchange(m_locked, true))
        return;
    // This ends: only destroying a body runs scripts here, and a new body touches nothing before the next step.
    while (!m_waiting.empty()) {
        // Taken off before it runs, so hasWaitingChanges() tells only of those behind it.
        const std::function<void()> next = std::move(m_waiting.front());
        m_waiting.pop_front();
        next();
    }
    m_locked = false;
}

b2Body* Simulation::createBody(b2BodyDef definition, GPhysicsObject& owner) {
    definition.userData.pointer = reinterpret_cast<std::uintptr_t>(&owner);
    return m_world.CreateBody(&definition);
}

void Simulation::destroyBody(b2Body& body, bool isInPlay) {
    // Box2D would delete the joints along with the body, but would leave their holders pointing at
    // freed memory.
    while (const b2JointEdge* edge = body.GetJointList())
        destroyJoint(*edge->joint);
    ownerOf(body)->forgetBody();
    std::erase(m_deadBodies, &body);
    // DestroyBody() ends the contacts of the body at once, and EndContact() reads this flag to
    // choose between End and Left.
    m_isInPlay = isInPlay;
    m_world.DestroyBody(&body);
    m_isInPlay = true;
}

void Simulation::queueBodyForDestruction(b2Body& body) {
    if (!isQueued(body))
        m_deadBodies.push_back(&body);
}

bool Simulation::isQueued(const b2Body& body) const {
    return std::ranges::find(m_deadBodies, &body) != m_deadBodies.end();
}

void Simulation::flushDeadBodies() {
    whenUnlocked([this] {
        if (!m_deadBodies.empty())
            release();
        // The list is swapped out first because destroyBody() erases from m_deadBodies, which
        // would upset a loop over it.
        for (b2Body* body : std::exchange(m_deadBodies, {}))
            destroyBody(*body);
    });
}

std::vector<GPhysicsObject*> Simulation::owners() {
    std::vector<GPhysicsObject*> found;
    for (b2Body* body = m_world.GetBodyList(); body; body = body->GetNext()) {
        if (GPhysicsObject* owner = ownerOf(*body))
            found.push_back(owner);
    }
    return found;
}

void Simulation::createJoint(b2JointDef& definition, b2Joint*& holder) {
    // The address of the holder is stored, so the holder must not move while the joint exists.
    definition.userData.pointer = reinterpret_cast<std::uintptr_t>(&holder);
    holder = m_world.CreateJoint(&definition);
}

void Simulation::destroyJoint(b2Joint& joint) {
    // A gear cannot outlive the joints that it couples. It hangs on the second body of each.
    for (b2JointEdge* edge = joint.GetBodyB()->GetJointList(); edge;) {
        // Steps on before the joint is destroyed, because the edge is part of that joint.
        b2Joint& other = *std::exchange(edge, edge->next)->joint;
        if (isGearOf(other, joint))
            destroyJoint(other);
    }
    *reinterpret_cast<b2Joint**>(joint.GetUserData().pointer) = nullptr;
    m_world.DestroyJoint(&joint);
}

GPhysicsObject* Simulation::dynamicObjectAt(b2Vec2 point) const {
    const b2Vec2 reach{kGrabReach, kGrabReach};
    QueryCallback query(point);
    m_world.QueryAABB(&query, {point - reach, point + reach});
    return query.found ? ownerOf(*query.found) : nullptr;
}

void Simulation::grab(b2Body& body, b2Vec2 point) {
    b2MouseJointDef definition;
    definition.bodyA = m_groundBody;
    definition.bodyB = &body;
    definition.target = point;
    // The pull grows with the mass, so heavy and light bodies follow alike: 2 kg allows a force of
    // 2000.
    definition.maxForce = kGrabForcePerMass * body.GetMass();
    b2LinearStiffness(definition.stiffness, definition.damping, kGrabHertz, kGrabDampingRatio, m_groundBody, &body);
    createJoint(definition, m_mouseJoint);
    body.SetAwake(true);
}

void Simulation::dragTo(b2Vec2 point) {
    // The joint may have gone with its body; destroyJoint() has then cleared m_mouseJoint.
    if (!m_mouseJoint)
        return;
    // A sleeping body would not follow the new target.
    m_mouseJoint->GetBodyB()->SetAwake(true);
    static_cast<b2MouseJoint*>(m_mouseJoint)->SetTarget(point);
}

void Simulation::release() {
    if (m_mouseJoint)
        destroyJoint(*m_mouseJoint);
}

void Simulation::BeginContact(b2Contact* contact) {
    reportContact(*contact, GPhysicsObject::Contact::Begin);
}

void Simulation::EndContact(b2Contact* contact) {
    reportContact(*contact, m_isInPlay ? GPhysicsObject::Contact::End : GPhysicsObject::Contact::Left);
}

} // namespace tessarine::viewer
