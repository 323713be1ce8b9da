/*
 * Lets a copy of an actor fly in place of a found object. The copy takes over the object's picture
 * and place and then runs its own "fly" state. Before the last leg the curves and end point of
 * "fly_final" are rewritten for the real target. One copy is held at a time, and it goes when it
 * is removed or its lifetime runs out.
 */
#include "viewer/games/hiddenobject/object/FlightClone.h"

#include "viewer/core/scene/Cloning.h"
#include "viewer/games/common/TempObjects.h"
#include "viewer/widgets/effects/GEffect.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

// The result points into the actor's own parameters, so writing to it changes the script. Without
// "fly_final" it is a new empty state, which spares the callers a null check.
GDataPtr finalState(const GObject& actor) {
    const GDataGroup states = actor.params().findGroup("st");
    const auto found = std::ranges::find(states, "fly_final", [](const GDataPtr& each) { return each->getStr("id"); });
    return found != states.end() ? *found : std::make_shared<GData>();
}

// Start and final flight both use this filter, so index i means the same curve in `m_paths` and in
// the state.
GDataGroup keyedSplines(const GData& state) {
    GDataGroup splines = state.findGroup("spline");
    std::erase_if(splines, [](const GDataPtr& each) { return !each->findAttr("key"); });
    return splines;
}

/// An actor that shows the picture through an effect holds it in that effect's first child.
GObject& pictureHolder(GObject& clone) {
    const auto effect = std::ranges::find(clone.children(), GEffect::kClass.type, &GObject::getType);
    return effect != clone.children().end() && !(*effect)->children().empty() ? *(*effect)->children().front() : clone;
}

} // namespace

bool FlightClone::startCloneFlight(GObject* actor) {
    remove();
    GObject* clone = actor && actor->parent() && actor->getType() != TypeCode::Stage ? cloneTemplate(*actor) : nullptr;
    if (!clone)
        return false;
    m_clone = clone;
    // It flies over what is still to be found.
    clone->isMarker = true;
    m_life = TempObjects::kUsualLifeMs;
    // Read before prepareFinalFlight() overwrites the keys, so that a repeated call still starts
    // from the designer's curves.
    m_paths.clear();
    for (const GDataPtr& spline : keyedSplines(*finalState(*clone)))
        m_paths.emplace_back(spline->getStr("key"));
    // They are meant for the object that was found.
    aimOpenCommands(clone->params(), m_object.id());
    // Attached before takeOver(), which compares absolute scales and places the copy on the
    // screen; both depend on the parent.
    actor->parent()->addChild(*clone);
    clone->ensureInit().start();
    takeOver(*clone);
    clone->state("fly", &m_object);
    return true;
}

void FlightClone::takeOver(GObject& clone) const {
    pictureHolder(clone).clip.setRes(m_object.clip.res());
    // A wanted 0.5 over a present 2 gives 0.25. A present 0 gives 1 instead of a division by zero.
    const auto ratio = [](float wanted, float present) { return present != 0 ? wanted / present : 1; };
    clone.setScale(ratio(m_object.getAbsScaleX(), clone.getAbsScaleX()),
                   ratio(m_object.getAbsScaleY(), clone.getAbsScaleY()));
    clone.setScreenPos(m_object, {});
    clone.angle += m_object.angle;
}

void FlightClone::prepareFinalFlight(GVec2f screenTarget) const {
    const GObject* clone = m_clone;
    if (!clone)
        return;
    const GVec2f target = clone->screenToParent(screenTarget);
    const GDataPtr state = finalState(*clone);
    const GDataGroup splines = keyedSplines(*state);
    for (std::size_t i = 0; i < std::min(splines.size(), m_paths.size()); ++i)
        splines[i]->setAttr("key", m_paths[i].buildSplineKey(clone->position(), target));
    // Whole numbers get no decimals, others two: 120 becomes "120" and 120.5 becomes "120.50".
    const auto written = [](float value) { return formatFixed(value, value == std::trunc(value) ? 0 : 2); };
    for (const char* tag : {"move", "phys"}) {
        if (GData* command = state->findChild(tag)) {
            command->setAttr("tx", written(target.x));
            command->setAttr("ty", written(target.y));
        }
    }
}

void FlightClone::age(float dt) {
    // A used-up lifetime stays at 0 or below, so later calls do nothing until the next flight sets
    // it again.
    if (m_life > 0 && (m_life -= dt) <= 0)
        remove();
}

bool FlightClone::remove() {
    // The handle is cleared before destroy(), so a call that comes back here finds no copy.
    GObject* clone = std::exchange(m_clone, nullptr);
    if (clone)
        clone->destroy();
    return clone != nullptr;
}

} // namespace tessarine::viewer::hidden
