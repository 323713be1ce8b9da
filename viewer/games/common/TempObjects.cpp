/*
 * Puts copies of templates on the stage and destroys them when their time is up. A spawned copy is
 * listed first and then set up and started, while each tick shortens the lives in the list and
 * removes those that have run out.
 */
#include "viewer/games/common/TempObjects.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Cloning.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include <algorithm>

namespace tessarine::viewer {

void TempObjects::add(GObject& object, float lifeMs) {
    m_objects.push_back({&object, lifeMs});
}

GObject* TempObjects::spawnEffect(GObject* original, const GObject& game, GVec2f point, float angle, float lifeMs) {
    if (!original || (!original->as<GFlyer>() && original->getType() != TypeCode::Machine))
        return nullptr;
    return spawn(*original, game, point, angle, lifeMs);
}

GObject* TempObjects::spawn(GObject& original, const GObject& game, GVec2f point, float angle, float lifeMs) {
    GObject* copy = cloneTemplate(original);
    if (!copy)
        return nullptr;
    add(*copy, lifeMs);
    if (auto* flyer = copy->as<GFlyer>())
        flyer->followEmitter = true;
    // Set before init, which reads the parameters.
    copy->params().setValueFloat("ang", angle);
    copy->init();
    original.getStage().addChild(*copy);
    copy->setScreenPos(game, point);
    copy->isMarker = true;
    if (!copy->findStateName("beg")) {
        copy->start();
        return copy;
    }
    startParts(*copy);
    copy->state("beg");
    return copy;
}

void TempObjects::advance(float dt) {
    for (GTempObject& each : m_objects)
        each.lifeMs -= dt;
    const auto firstEnded =
        std::partition(m_objects.begin(), m_objects.end(), [](const GTempObject& each) { return each.lifeMs > 0; });
    // The ended entries leave the list before any is destroyed, so whatever a destruction sets off
    // may add or clear objects without upsetting this loop.
    const std::vector<GTempObject> ended(firstEnded, m_objects.end());
    m_objects.erase(firstEnded, m_objects.end());
    destroy(ended);
}

void TempObjects::clear() {
    destroy(std::exchange(m_objects, {}));
}

void TempObjects::destroy(const std::vector<GTempObject>& ended) {
    for (const GTempObject& each : ended) {
        // The handle is empty when something else has destroyed the object already.
        if (GObject* object = each.object)
            object->destroy();
    }
}

} // namespace tessarine::viewer
