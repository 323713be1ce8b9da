/*
 * Gives the actions their shared access to the hint's surroundings: its list, random numbers,
 * objects and the light of the overlay effect. An action goes through its hint each time, so it
 * follows a change of the list.
 */
#include "viewer/games/hiddenobject/hint/GAction.h"

#include "viewer/core/Engine.h"
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/widgets/effects/AmbientWithLight.h"
#include "viewer/widgets/effects/GEffect.h"

namespace tessarine::viewer::hidden {

GHiddenList* GAction::list() const {
    return m_hint.source();
}

Random& GAction::random() const {
    return m_hint.engine().random;
}

GObject* GAction::objectOf(const GData& element, std::string_view key) const {
    return m_hint.getObject(element.getInt(key, kNoId));
}

// The hint is passed as the sender, not the action, which is no GObject.
void GAction::tell(GObject* object, std::string_view state) const {
    if (object)
        object->state(state, &m_hint);
}

void GAction::aimLight(GVec2f point) const {
    // Without a list or an overlay effect the light is simply not moved, so actions need not ask
    // first.
    if (GEffect* effect = list() ? list()->overlayEffect() : nullptr)
        effect->sayData(&m_hint, AmbientWithLight::kSetGoal, std::array{point.x, point.y});
}

void GAction::moveLight(float share) const {
    if (GEffect* effect = list() ? list()->overlayEffect() : nullptr)
        effect->sayData(&m_hint, AmbientWithLight::kMoveTowardGoal, std::array{share});
}

} // namespace tessarine::viewer::hidden
