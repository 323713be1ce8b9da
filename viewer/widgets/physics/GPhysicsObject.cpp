/*
 * Gives a screen object a Box2D body and keeps the two in line: parameters and image outline shape
 * the body, and the body's position and angle flow back through `actualize`. Control comes in as
 * states, of which two make or retire the body and the rest act on it once. Changes that Box2D
 * forbids during a step wait in the simulation, so the queued work tests for the body again when
 * it runs. Contacts reported by the simulation are passed on to machines as states.
 */
#include "viewer/widgets/physics/GPhysicsObject.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/widgets/physics/GPhysicsJoint.h"
#include "viewer/widgets/physics/Polygons.h"

namespace tessarine::viewer {
namespace {

constexpr float kDefaultAngularDamping = 0.01F;
constexpr float kDefaultDensity = 5;
constexpr float kDefaultFriction = 0.3F;
/// Anything lighter has a mass whose inverse overflows.
constexpr float kLeastDensity = 1e-6F;
constexpr int kLeastPolygonPoints = 3;
constexpr int kWrittenDecimals = 2;

// Any code other than kinematic or dynamic, including a missing parameter that reads as 0, gives a
// static body.
b2BodyType bodyType(int code) {
    return code == b2_kinematicBody || code == b2_dynamicBody ? static_cast<b2BodyType>(code) : b2_staticBody;
}

} // namespace

StateNames GPhysicsObject::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Active, "active", "Puts it into the physical world"},
        {State::Inactive, "inactive", "Takes it out of the physical world"},
        {State::Velocity, "velocity", "Gives it the speed in its parameters, unless it is at rest"},
        {State::Transform, "transform", "Puts it to the target in its parameters, turned as it is"},
        {State::Target, "target", "Sends it toward the target in its parameters"},
        {State::Move, "move", "Pushes it as its parameters say"},
    };
    // `enterState` takes the size of this table as the number of valid codes, so each state needs
    // its entry, in the order of the enum.
    static_assert(inOrder(kStates));
    return kStates;
}

void GPhysicsObject::readParams() {
    m_collisions.clear();
    for (const GDataPtr& entry : params().findGroup("col_lst")) {
        m_collisions.push_back({getObject<GPhysicsObject>(entry->getInt("obj")),
                                getObject<GMachine>(entry->getInt("lst")), entry->getStr("st_beg"),
                                entry->getStr("st_end")});
    }
}

void GPhysicsObject::onScreenVisit() {
    // Its screen may have been opened from itself. A script's first command would put the object back to the old body.
    if (begins())
        destroyBody(false);
}

void GPhysicsObject::onShownAgain() {
    if (body() || (isFrozen() && is(State::Inactive)))
        return;
    // The body has to be asked for before the joint's state is entered again, because
    // `createJoint` gives up when either body is missing.
    state(getParamInt("st"));
    // It has waited for this body.
    if (auto* joint = parent()->as<GPhysicsJoint>(); joint && joint->is(GPhysicsJoint::State::Active))
        joint->state(GPhysicsJoint::State::Active);
}

void GPhysicsObject::start() {
    GObject::start();
    // Without parameters, or with "vis" set to 0, the object never enters a state here and so gets
    // no body.
    if (!hasParams() || getParamInt("vis", 1) == 0)
        return;
    // One that is kept lies where it lay, in the world or out of it, and touches nothing anew.
    if (!begins() && (body() || is(State::Inactive)))
        return;
    destroyBody(false);
    state(getParamInt("st"));
}

void GPhysicsObject::sayToAll(Broadcast message) {
    // A frozen object keeps its body when the screen is left, and `start` then finds it lying
    // where it was.
    if (message == Broadcast::Leave && !isFrozen())
        destroyBody(false);
    GObject::sayToAll(message);
}

void GPhysicsObject::enterState(int code) {
    const int previous = getState();
    recordState(code);
    GPhysicsWorld* world = getWorld();
    // An unknown code is recorded all the same, but nothing acts on it.
    if (!world || code < 0 || code >= std::ssize(stateNames()))
        return;
    Simulation& simulation = world->simulation();
    const auto action = getState<State>();
    if (action == State::Active) {
        simulation.whenUnlocked([this, world] { createBody(*world); });
    } else if (action == State::Inactive) {
        simulation.whenUnlocked([this, &simulation] {
            // The body is only queued and goes at the world's next flush. Until then `body()`
            // still returns it, which `createBody` has to allow for.
            if (body())
                simulation.queueBodyForDestruction(*m_body);
        });
    } else if (world->getState<GPhysicsWorld::State>() != GPhysicsWorld::State::Passive &&
               (body() || simulation.hasWaitingChanges())) {
        // The state before comes back at once, even if the action itself still has to wait. An
        // active object that is launched therefore stays "active" for whoever asks.
        recordState(previous);
        // A velocity may be set during a step, unless it has to follow a change that waits.
        if (action == State::Transform || simulation.hasWaitingChanges())
            simulation.whenUnlocked([this, action] { perform(action); });
        else
            perform(action);
    }
}

void GPhysicsObject::createBody(GPhysicsWorld& world) {
    // A body that has just been retired would leave an active object without one at the next step.
    if (body() && world.simulation().isQueued(*m_body))
        world.simulation().destroyBody(*m_body);
    // Only a direct child of the world, or a child of a joint, may have a body. Deeper nesting
    // would also break `actualize`, which writes the body's place straight into the object's own
    // position.
    if (body() || !parent() || (parent() != &world && !parent()->as<GPhysicsJoint>()))
        return;
    b2BodyDef definition;
    definition.type = bodyType(getParamInt("pb_type"));
    definition.position = world.units().toMetres(position());
    definition.angle = PhysicsUnits::toBodyAngle(angle);
    definition.linearDamping = limitedQuantity(getParamFloat("pb_lDamping"), 0);
    definition.angularDamping = limitedQuantity(getParamFloat("pb_aDamping", kDefaultAngularDamping), 0);
    definition.gravityScale = limitedQuantity(getParamFloat("pb_gScale", 1));
    definition.fixedRotation = getParamInt("pb_Rot") != 0;
    // Pointer and world handle are both set before the fixtures are added, since `addFixtures`
    // works on `m_body` and `body()` needs the handle.
    m_body = world.simulation().createBody(definition, *this);
    m_bodyWorld = &world;
    m_bodyNumber = world.nextBodyNumber();
    // This must come before the mass is looked at, because the mass follows from the fixtures'
    // density. Static and kinematic bodies also have a mass of 0, but Box2D ignores SetMassData
    // for them.
    addFixtures(world.units());
    // Without a mass a dynamic body would not even fall.
    if (const b2MassData unitMass{1, {0, 0}, 0}; m_body->GetMass() <= 0)
        m_body->SetMassData(&unitMass);
}

void GPhysicsObject::addFixtures(const PhysicsUnits& units) {
    b2FixtureDef fixture;
    const float density = getParamFloat("pb_density", kDefaultDensity);
    // A density of 0 or less is taken as no mass at all instead of being raised to the least
    // density.
    fixture.density = density > 0 ? limitedQuantity(density, kLeastDensity) : 0;
    fixture.friction = limitedQuantity(getParamFloat("pb_friction", kDefaultFriction), 0);
    fixture.restitution = limitedQuantity(getParamFloat("pb_restitution"), 0);
    const auto add = [&](const b2Shape& shape) {
        fixture.shape = &shape;
        // CreateFixture copies the definition and clones the shape, so one definition serves for
        // all shapes and the shape may be a local.
        m_body->CreateFixture(&fixture);
    };
    const auto addPolygon = [&](std::span<const GVec2f> imagePoints) {
        std::vector<b2Vec2> points;
        // Outline points are moved so that the clip's offset becomes the body's origin, and then
        // scaled with the object. With an offset of 10 and a scale of 2, an x of 25 becomes 30
        // pixels before it is turned into metres.
        for (const GVec2f point : imagePoints)
            points.push_back(units.toMetres({sx() * (point.x - clip.getDx()), sy() * (point.y - clip.getDy())}));
        add(makePolygon(points));
    };

    const std::span<const ImageShape> shapes = engine().images.getShapes(clip.res());
    // An image without an outline collides as its full rectangle.
    if (shapes.empty())
        addPolygon(GRectf{0, 0, w, h}.corners());
    for (const ImageShape& shape : shapes) {
        if (shape.type == ImageShape::Type::Circle) {
            b2CircleShape circle;
            // A mirrored object has a negative scale, hence the absolute value: a radius of 30 at
            // a scale of -2 and 60 pixels to the metre gives 1 metre. The circle keeps its default
            // centre, the body's origin.
            circle.m_radius = limitedQuantity(std::abs(sx() * shape.radius / units.scale), b2_linearSlop);
            add(circle);
        } else if (shape.type == ImageShape::Type::Polygon) {
            const int count = static_cast<int>(shape.points.size());
            if (count < kLeastPolygonPoints || count > b2_maxPolygonVertices)
                log("object name = %s, num of shape vertices = %d", getNameOrUnknown(), count);
            addPolygon(shape.points);
        }
    }
}

// The request is queued even when there is no body yet, because a creation may be waiting ahead of
// it. Callers at the beginning or end of a visit pass false for `isInPlay`.
void GPhysicsObject::destroyBody(bool isInPlay) {
    GPhysicsWorld* world = getWorld();
    if (!world)
        return;
    world->simulation().whenUnlocked([this, world, isInPlay] {
        if (body())
            world->simulation().destroyBody(*m_body, isInPlay);
    });
}

void GPhysicsObject::actualize() {
    const GPhysicsWorld* world = getWorld();
    if (!body()) {
        logMessage("\nGPhysicsObject::actualize(): trying to actualize when %s is NULL", world ? "b2Body" : "world");
        return;
    }
    setPosition(world->units().toPixels(m_body->GetPosition()));
    angle = PhysicsUnits::toObjectAngle(m_body->GetAngle());
}

void GPhysicsObject::perform(State action) {
    if (!body())
        return;
    const PhysicsUnits& units = m_bodyWorld->units();
    if (action == State::Transform) {
        // The angle is read back from the body, since SetTransform sets both and would otherwise
        // turn it.
        m_body->SetTransform(units.toMetres(getTargetPos()), m_body->GetTransform().q.GetAngle());
        // A body that has fallen asleep would hang in the air.
        m_body->SetAwake(true);
    } else {
        if (action == State::Target)
            m_body->SetLinearVelocity(units.toMetres(targetCentre()) - m_body->GetPosition());
        else if (action == State::Move)
            m_body->SetLinearVelocity(launchDirection());
        rescaleVelocity();
    }
    actualize();
}

void GPhysicsObject::rescaleVelocity() {
    b2Vec2 direction = m_body->GetLinearVelocity();
    const float speed = limitedQuantity(getTargetVel());
    // Normalize returns the old length, which is 0 for a body at rest. Such a body has no
    // direction to scale and stays still.
    if (direction.Normalize() > 0)
        m_body->SetLinearVelocity(speed * direction);
}

float GPhysicsObject::randomBetween(float least, float most) {
    constexpr float kStepsPerUnit = 100;
    // With 2 and 2.5 there are 50 steps, so the result lies between 2.00 and 2.49.
    const int steps = truncateToInt((most - least) * kStepsPerUnit);
    return least + static_cast<float>(engine().random.below(steps)) / kStepsPerUnit;
}

float GPhysicsObject::getTargetVel() {
    const float least = getParamFloat("st_vel");
    const float most = getParamFloat("st_vel_max");
    if (least < 0 || most <= least)
        return least;
    const float speed = randomBetween(least, most);
    logMessage("\nGPhysicsObject::getTargetVel(): vel[%.2f], velMax[%.2f], target_vel[%.2f]", least, most, speed);
    // With the upper end at 0, later calls return `least`, so the speed is drawn once until the
    // parameter is set again.
    params().setValueFloat("st_vel_max", 0, kWrittenDecimals);
    return speed;
}

GVec2f GPhysicsObject::getTargetPos() {
    const GVec2f centre = targetCentre();
    const float inner = getParamFloat("st_pos_r1");
    const float outer = getParamFloat("st_pos_r2");
    if (inner < 0 || inner >= outer)
        return centre;
    // The radius moves in whole units and the 1 lets it reach the outer edge: with 10 and 20 the
    // draw is from 0 to 10, giving 10 to 20.
    const float radius = inner + static_cast<float>(engine().random.below(truncateToInt(outer - inner + 1)));
    const int degrees = engine().random.below(kFullTurn);
    const float radians = static_cast<float>(degrees) * kRadiansPerDegree;
    const GVec2f target = centre + GVec2f{radius, 0}.rotated(radians);
    logMessage("\nGPhysicsObject::getTargetPos(): x0[%.2f], y0[%.2f], r1[%.2f], r2[%.2f]", centre.x, centre.y, inner,
               outer);
    logMessage("\nGPhysicsObject::getTargetPos(): r[%.2f], a[%d], fa[%.2f], target_x[%.2f], target_y[%.2f]", radius,
               degrees, radians, target.x, target.y);
    // Two zeros fail the test for a ring above, so the next call returns the centre itself.
    params().setValueFloat("st_pos_r1", 0, kWrittenDecimals);
    params().setValueFloat("st_pos_r2", 0, kWrittenDecimals);
    return target;
}

// The range stays in the parameters here, so each launch draws a new angle. An upper end of 0
// means that there is no range.
b2Vec2 GPhysicsObject::launchDirection() {
    float degrees = getParamFloat("st_move_phi");
    if (const float most = getParamFloat("st_move_phi_max"); most != 0 && degrees < most)
        degrees = randomBetween(degrees, most);
    // 0 points up the screen and 90 to the right.
    return {std::sin(degrees * kRadiansPerDegree), std::cos(degrees * kRadiansPerDegree)};
}

void GPhysicsObject::onContact(const GPhysicsObject& other, Contact phase) {
    // A script may initialise this object anew, which replaces the list.
    for (const GCollisionListenerData& entry : std::vector(m_collisions)) {
        // Whoever counts both hears of the next touch anew. For others nothing has parted.
        if (phase == Contact::Left && entry.beginState.empty())
            continue;
        const std::string& next = phase == Contact::Begin ? entry.beginState : entry.endState;
        // The tests are made anew for each entry, because the machine entered before may have
        // destroyed this object or others.
        if (entry.obj == &other && entry.lst && !next.empty() && !isDestroyed())
            entry.lst->state(next, this);
    }
}

void GPhysicsObject::draw(IGRender& render) {
    if (visible) {
        const DrawScope scope(render, *this);
        clip.draw(render);
        GObject::draw(render);
    }
    // The outline is drawn even for an invisible object, since its body still takes part in
    // collisions.
    if (engine().showFrames && body())
        drawFixtures(render);
}

void GPhysicsObject::drawFixtures(IGRender& render) const {
    const DrawScope scope(render);
    render.translate(x, y);
    render.rotate(angle);
    render.setHighlight(kWhite);
    for (const b2Fixture* fixture = m_body->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
        // Circles are left out; only polygons get an outline.
        if (fixture->GetType() != b2Shape::e_polygon)
            continue;
        const auto& polygon = static_cast<const b2PolygonShape&>(*fixture->GetShape());
        for (int i = 0; i < polygon.m_count; ++i) {
            const GVec2f from = m_bodyWorld->units().toPixels(polygon.m_vertices[i]);
            // The remainder closes the outline: with 4 vertices, the last line runs from vertex 3
            // back to vertex 0.
            const GVec2f to = m_bodyWorld->units().toPixels(polygon.m_vertices[(i + 1) % polygon.m_count]);
            render.drawLine3D(from.x, from.y, 0, to.x, to.y, 0);
        }
    }
}

} // namespace tessarine::viewer
