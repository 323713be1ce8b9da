/*
 * Runs a Box2D simulation for the physics objects below it and lets the pointer drag their bodies.
 * While the world is active, each timer tick first removes retired bodies, then steps the
 * simulation, then copies the results to the objects and drops those out of bounds. The simulation
 * is made when parameters are first read, and without it the world acts as a plain object. A press
 * grabs a dynamic body, moves pull it along, and `drop` lets go.
 */
#include "viewer/widgets/physics/GPhysicsWorld.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/physics/GPhysicsObject.h"

namespace tessarine::viewer {
namespace {

// Negative is downward, as y points up in the simulation.
constexpr float kDefaultGravity = -9.8F;
constexpr float kBoundsMargin = 400;

} // namespace

StateNames GPhysicsWorld::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Passive, "passive", "Stops all movement, also by its objects' states, such as \"transform\""},
        {State::Active, "active", "Lets its objects move"},
        {State::Update, "update", "Reads the gravity anew"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

// The search ends at the nearest world. If that one has no simulation the result is null, even if
// another world lies further up.
GPhysicsWorld* GPhysicsWorld::around(const GObject& object) {
    for (GObject* ancestor = object.parent(); ancestor; ancestor = ancestor->parent()) {
        if (auto* world = ancestor->as<GPhysicsWorld>())
            return world->m_simulation ? world : nullptr;
    }
    return nullptr;
}

void GPhysicsWorld::reset() {
    // `readParams` passes gravity only to a simulation it creates, so one that is kept has to be
    // told here.
    if (m_simulation)
        m_simulation->setGravity(m_gravity);
    if (params().has("state"))
        state(getParamStr("state"));
    else
        state(State::Passive);
}

void GPhysicsWorld::readParams() {
    const float scale = getParamFloat("scale");
    m_units = scale > 0 ? PhysicsUnits{scale} : PhysicsUnits{};
    m_gravity = limitedQuantity(getParamFloat("gravity", kDefaultGravity));
    if (hasParams() && !m_simulation)
        m_simulation.emplace(m_gravity);
}

void GPhysicsWorld::start() {
    GObject::start();
    const auto side = [this](std::string_view key, float rootSide) {
        const float given = getParamFloat(key);
        // A side of 0 counts as not given. With a root 1024 wide the bounds become 1424 wide, from
        // -712 to 712 around the world's origin.
        return given != 0 ? given : rootSide + kBoundsMargin;
    };
    const GVec2f size{side("bnd_w", getRoot().w), side("bnd_h", getRoot().h)};
    m_bounds = {-size.x / 2, -size.y / 2, size.x, size.y};
}

void GPhysicsWorld::enterState(int code) {
    const int previous = getState();
    recordState(code);
    if (is(State::Update)) {
        if (m_simulation) {
            readParams();
            m_simulation->setGravity(m_gravity);
        }
        // Update is a command and not a lasting state, so the state before is put back, and the
        // test below then sees that one.
        recordState(previous);
    }
    // The timer flushes only while the world is active, so bodies already retired would otherwise
    // stay in a passive world.
    if (is(State::Passive) && m_simulation)
        m_simulation->flushDeadBodies();
}

void GPhysicsWorld::timer(float dt) {
    if (!visible)
        return;
    GObject::timer(dt);
    if (!m_simulation || !is(State::Active))
        return;
    // Flushing before the step keeps retired bodies from colliding once more.
    m_simulation->flushDeadBodies();
    // The tick comes in milliseconds and Box2D counts in seconds: 20 becomes 0.02.
    m_simulation->step(dt / kMillisecondsPerSecond);
    followBodies();
}

void GPhysicsWorld::followBodies() {
    for (GPhysicsObject* owner : m_simulation->owners()) {
        // Destroying one body ends contacts, whose scripts may destroy the next.
        if (!owner->body())
            continue;
        // The object takes over its new place first, so that the bounds are tested against where
        // the step left it.
        owner->actualize();
        if (!isInBounds(*owner))
            owner->destroyBody();
    }
}

b2Vec2 GPhysicsWorld::mousePoint(const PointerEvent& event) const {
    return m_units.toMetres(globalToLocal(event.pos));
}

bool GPhysicsWorld::draggedTakesInput() const {
    return m_draggedObject && m_draggedObject->passClk == PassClick::Take;
}

bool GPhysicsWorld::mouseDn(const PointerEvent& event) {
    if (!m_simulation)
        return GObject::mouseDn(event);
    // A second press during a drag grabs nothing new and only answers whether the dragged object
    // takes input.
    if (m_simulation->isDragging()) {
        if (!m_draggedObject)
            logMessage("\nGPhysicsWorld::mouseDn() - mouse joint already exist, but relative object is NULL");
        return draggedTakesInput();
    }
    if (!takesInput())
        return false;
    GPhysicsObject* object = m_simulation->dynamicObjectAt(mousePoint(event));
    // The object under the pointer must accept input itself; otherwise no drag begins and the
    // press is not taken.
    m_draggedObject = object && object->takesInput() ? object : nullptr;
    if (!m_draggedObject)
        return false;
    m_simulation->grab(*object->body(), mousePoint(event));
    // The drag must hear of its end, whatever lies under the pointer then.
    engine().press.follower = this;
    setStateObjects("dnPar,dnSt");
    object->setStateObjects("dnPar,dnSt");
    return object->passClk == PassClick::Take;
}

bool GPhysicsWorld::mouseMv(const PointerEvent& event) {
    if (!takesInput() || !m_simulation || !m_simulation->isDragging())
        return false;
    m_simulation->dragTo(mousePoint(event));
    return draggedTakesInput();
}

bool GPhysicsWorld::drop() {
    if (!m_simulation || !m_simulation->isDragging())
        return false;
    m_simulation->release();
    setStateObjects("upPar,upSt");
    // This is asked before the exchange below, which clears the object that it looks at. Clearing
    // comes before the object's own states are set, so that whatever they set off finds no drag
    // left.
    const bool taken = draggedTakesInput();
    if (GObject* object = std::exchange(m_draggedObject, nullptr))
        object->setStateObjects("upPar,upSt");
    return taken;
}

void GPhysicsWorld::sayToAll(Broadcast message) {
    // The simulation is told before the children, which destroy their bodies when the message
    // reaches them unless they are frozen.
    if (message == Broadcast::Leave && m_simulation)
        m_simulation->forgetDeadBodies();
    GObject::sayToAll(message);
}

void GPhysicsWorld::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    if (engine().showFrames)
        drawAxes(render);
    GObject::draw(render);
}

void GPhysicsWorld::drawAxes(IGRender& render) const {
    constexpr int kMetres = 10;
    constexpr float kTick = 5;
    constexpr float kMarkOffset = 2;
    // The axes reach 10 metres each way with a tick at each metre. At 50 pixels to the metre they
    // run from -500 to 500.
    const float reach = kMetres * m_units.scale;
    render.setHighlight(kWhite);
    render.drawLine3D(0, reach, 0, 0, -reach, 0);
    render.drawLine3D(-reach, 0, 0, reach, 0, 0);
    for (int metre = -kMetres; metre <= kMetres; ++metre) {
        const float at = static_cast<float>(metre) * m_units.scale;
        render.drawLine3D(at, -kTick, 0, at, kTick, 0);
        render.drawLine3D(-kTick, at, 0, kTick, at, 0);
    }
    render.setRGB(kWhite);
    // The small squares mark one end of each axis, shifted by 2 to sit about centred on it.
    render.drawStateRect(-kMarkOffset, -reach - kMarkOffset, kTick, kTick);
    render.drawStateRect(reach - kMarkOffset, -kMarkOffset, kTick, kTick);
}

} // namespace tessarine::viewer
