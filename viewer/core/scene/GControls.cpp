/*
 * Turns key presses and releases into the commands that the object's parameters bind to those
 * keys. A press notes the objects that acted on it, and a release on another visit reaches only
 * those.
 */
#include "viewer/core/scene/GControls.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Actions.h"

namespace tessarine::viewer {

void GControls::onLoaded() {
    engine().singletons.controls = this;
}

bool GControls::onKeyDown(Key key) {
    const std::vector<GDataPtr> bound = bindings("btn", key);
    // Starts empty at each press, so nothing is left over from a former one.
    std::set<int>& told = m_told[key] = {};
    for (const GDataPtr& binding : bound) {
        if (actOnKey(*this, *binding))
            told.insert(binding->getInt("obj"));
    }
    return !bound.empty();
}

void GControls::onKeyUp(Key key, bool isSameVisit) {
    const std::set<int> told = std::exchange(m_told[key], {});
    for (const GDataPtr& binding : bindings("btnUp", key)) {
        if (isSameVisit || told.contains(binding->getInt("obj")))
            actOnKey(*this, *binding);
    }
}

std::vector<GDataPtr> GControls::bindings(std::string_view group, Key key) const {
    std::vector<GDataPtr> found;
    for (const GDataPtr& binding : params().findGroup(group)) {
        // Key::None matches no binding, whatever number that holds.
        if (key != Key::None && binding->getInt("key") == static_cast<int>(key))
            found.push_back(binding);
    }
    return found;
}

} // namespace tessarine::viewer
