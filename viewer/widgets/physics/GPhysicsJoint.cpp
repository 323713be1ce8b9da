/*
 * Turns a data definition into a Box2D joint between two bodies and holds it while the object is
 * in its active state. Starting picks the kind and the two objects first, since entering the
 * active state builds the joint from them. Making and destroying go through the simulation's
 * `whenUnlocked`, because Box2D forbids such changes during a step, so both look at the conditions
 * again when they run. The joint pointer counts only while the handle to its world is set.
 */
#include "viewer/widgets/physics/GPhysicsJoint.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {
namespace {

// The index of a name here is cast to `Kind`, so both lists must keep the same order.
constexpr std::string_view kGroups[]{"distJnt", "revJnt", "pulleyJnt", "prismaticJnt", "gearJnt"};
// Box2D asserts that a pulley's ratio is above zero.
constexpr float kLeastPulleyRatio = 0.001F;

// Null also when the object lives in another world, since a Box2D joint cannot reach across two
// worlds.
b2Body* bodyIn(GPhysicsWorld& world, const GPhysicsObject* object) {
    return object && object->getWorld() == &world ? object->body() : nullptr;
}

// Box2D gears couple only revolute and prismatic joints, and the second body of each must be
// dynamic.
bool canBeGeared(b2Joint* joint) {
    return joint && (joint->GetType() == e_revoluteJoint || joint->GetType() == e_prismaticJoint) &&
           joint->GetBodyB()->GetType() == b2_dynamicBody;
}

} // namespace

StateNames GPhysicsJoint::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Active, "active", "Joins its two objects"},
        {State::Inactive, "inactive", "Lets go of its two objects"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

// An invisible joint chooses no kind. If it has none from before, entering the active state makes
// nothing.
void GPhysicsJoint::start() {
    GObject::start();
    if (visible)
        chooseKind();
    // One that is kept holds what it held, also when that has begun anew.
    const bool isActive = begins() ? getParamStr("state") == "active" : is(State::Active);
    state(isActive ? State::Active : State::Inactive);
}

// The loop does not stop at a match, so with both "distJnt" and "gearJnt" present the gear wins,
// and its first entry becomes the definition.
void GPhysicsJoint::chooseKind() {
    m_kind.reset();
    for (std::size_t i = 0; i < std::size(kGroups); ++i) {
        if (const GDataGroup group = params().findGroup(kGroups[i]); !group.empty()) {
            m_kind = static_cast<Kind>(i);
            m_definition = group.front();
        }
    }
    if (!m_kind) {
        log("Joint type undefined");
    } else if (m_kind == Kind::Gear) {
        m_geared = {getObject<GPhysicsJoint>(m_definition->getInt("revJnt", kNoId)),
                    getObject<GPhysicsJoint>(m_definition->getInt("prismJnt", kNoId))};
        // A gear has no bodies of its own among its children; it borrows the first physics child
        // of each joint it couples.
        m_objectA = m_geared[0] ? m_geared[0]->physicsChild(0) : nullptr;
        m_objectB = m_geared[1] ? m_geared[1]->physicsChild(0) : nullptr;
    } else {
        m_objectA = physicsChild(0);
        m_objectB = physicsChild(1);
    }
}

GPhysicsObject* GPhysicsJoint::physicsChild(int index) const {
    for (GObject* child : children()) {
        // The index drops only for physics children, because `&&` skips the decrement for others.
        // With an image, body A and body B as children, index 1 passes the image, drops to 0 at A
        // and returns B.
        if (auto* object = child->as<GPhysicsObject>(); object && index-- == 0)
            return object;
    }
    return nullptr;
}

GVec2f GPhysicsJoint::point(std::string_view keyX, std::string_view keyY) const {
    return {m_definition->getFloat(keyX), m_definition->getFloat(keyY)};
}

void GPhysicsJoint::enterState(int code) {
    recordState(code);
    if (is(State::Inactive)) {
        destroyJoint();
    } else if (is(State::Active) && m_kind) {
        if (GPhysicsWorld* world = GPhysicsWorld::around(*this))
            world->simulation().whenUnlocked([this, world] { createJoint(*world); });
        else
            log("Joint has no world");
    }
}

void GPhysicsJoint::createJoint(GPhysicsWorld& world) {
    // The call may have waited for the end of a step, and by then a joint may exist already or
    // this object may be destroyed.
    if (joint() || !m_kind || isDestroyed())
        return;
    b2Body* a = bodyIn(world, m_objectA);
    b2Body* b = bodyIn(world, m_objectB);
    if (!a || !b || a == b) {
        log("Joint needs two bodies");
        return;
    }
    const PhysicsUnits& units = world.units();
    // Setting the world handle makes `joint()` return `m_joint`, so a pointer left from an earlier
    // world must be cleared first.
    m_joint = nullptr;
    m_jointWorld = &world;
    if (m_kind == Kind::Distance) {
        b2DistanceJointDef definition;
        // Initialize takes the present distance between the two positions as the length to hold.
        // At 100 pixels to the metre, objects 300 pixels apart stay 3 metres apart.
        definition.Initialize(a, b, units.toMetres(m_objectA->position()), units.toMetres(m_objectB->position()));
        world.simulation().createJoint(definition, m_joint);
    } else if (m_kind == Kind::Revolute) {
        b2RevoluteJointDef definition;
        definition.Initialize(a, b, units.toMetres(point("anchor_x", "anchor_y")));
        world.simulation().createJoint(definition, m_joint);
    } else if (m_kind == Kind::Pulley) {
        b2PulleyJointDef definition;
        definition.Initialize(a, b, units.toMetres(point("groundA_x", "groundA_y")),
                              units.toMetres(point("groundB_x", "groundB_y")), a->GetWorldCenter(), b->GetWorldCenter(),
                              limitedQuantity(m_definition->getFloat("ratio", 1), kLeastPulleyRatio));
        world.simulation().createJoint(definition, m_joint);
    } else if (m_kind == Kind::Prismatic) {
        createPrismatic(world, *a, *b);
    } else if (!createGear(world, *a, *b)) {
        log("Gear needs two active revolute or prismatic joints whose second body is dynamic");
    }
}

void GPhysicsJoint::createPrismatic(GPhysicsWorld& world, b2Body& a, b2Body& b) {
    const auto number = [this](std::string_view key) { return limitedQuantity(m_definition->getFloat(key)); };
    b2PrismaticJointDef definition;
    definition.Initialize(&a, &b, a.GetWorldCenter(), {number("worldAxisX"), number("worldAxisY")});
    definition.enableLimit = m_definition->getBool("enableLimit", true);
    // Box2D needs the lower limit not to exceed the upper, so the two are sorted: 3 and -2 give a
    // range from -2 to 3. They go in as they stand, in metres and not in pixels.
    definition.lowerTranslation = std::min(number("lowerTranslation"), number("upperTranslation"));
    definition.upperTranslation = std::max(number("lowerTranslation"), number("upperTranslation"));
    definition.enableMotor = m_definition->getBool("enableMotor", true);
    definition.maxMotorForce = m_definition->getFloat("maxMotorForce");
    definition.motorSpeed = number("motorSpeed");
    world.simulation().createJoint(definition, m_joint);
}

bool GPhysicsJoint::createGear(GPhysicsWorld& world, b2Body& a, b2Body& b) {
    // A coupled joint that is inactive, or active in another world, counts as missing and makes
    // the gear fail.
    const auto geared = [&](GPhysicsJoint* object) {
        return object && object->m_jointWorld == &world ? object->joint() : nullptr;
    };
    b2GearJointDef definition;
    definition.bodyA = &a;
    definition.bodyB = &b;
    definition.joint1 = geared(m_geared[0]);
    definition.joint2 = geared(m_geared[1]);
    definition.ratio = limitedQuantity(m_definition->getFloat("ratio", 1));
    if (!canBeGeared(definition.joint1) || !canBeGeared(definition.joint2) ||
        definition.joint1->GetBodyB() == definition.joint2->GetBodyB())
        return false;
    world.simulation().createJoint(definition, m_joint);
    return true;
}

void GPhysicsJoint::destroyJoint() {
    // Without a joint the request still goes to the surrounding world, because a creation may be
    // waiting there that this has to undo.
    GPhysicsWorld* world = joint() ? m_jointWorld.get() : GPhysicsWorld::around(*this);
    if (!world)
        return;
    world->simulation().whenUnlocked([this, world] {
        if (joint())
            world->simulation().destroyJoint(*m_joint);
    });
}

void GPhysicsJoint::sayToAll(Broadcast message) {
    // The joint goes before the message reaches the children, whose bodies it holds. A frozen one
    // stays.
    if (message == Broadcast::Leave && !isFrozen())
        destroyJoint();
    GObject::sayToAll(message);
}

void GPhysicsJoint::drawDebugMarks(IGRender& render) {
    if (!joint() || !m_objectA || !m_objectB)
        return;
    const DrawScope scope(render, *this);
    const auto line = [&](GVec2f from, GVec2f to) { render.drawLine3D(from.x, from.y, 0, to.x, to.y, 0); };
    render.setHighlight(kWhite);
    // Only distance and pulley joints have lines to show; for the other kinds nothing is drawn.
    if (m_kind == Kind::Distance) {
        line(m_objectA->position(), m_objectB->position());
    } else if (m_kind == Kind::Pulley) {
        line(m_objectA->position(), point("groundA_x", "groundA_y"));
        line(m_objectB->position(), point("groundB_x", "groundB_y"));
    }
}

} // namespace tessarine::viewer
