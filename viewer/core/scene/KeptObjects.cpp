/*
 * Remembers the player for whom each object was last followed, and takes its kept mark away from
 * one visit's start to endBeginning when that player has changed.
 */
#include "viewer/core/scene/KeptObjects.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer {

void KeptObjects::follow(GObject& object, bool& isKept) {
    GOptions* options = object.engine().singletons.options;
    const GDataPtr player = options ? options->sharedPlayerGroup() : nullptr;
    const Owner former = std::exchange(m_owners[&object], {&object, player});
    if (!former.object || !former.player || former.player == player || object.initCount() == 0)
        return;
    isKept = false;
    m_beginning.emplace_back(&object, &isKept);
}

void KeptObjects::endBeginning() {
    // The mark belongs to the object, so its pointer may be used only while the handle still finds
    // the object.
    for (const auto& [object, isKept] : std::exchange(m_beginning, {})) {
        if (object)
            *isKept = true;
    }
}

void KeptObjects::onReload() {
    m_owners.clear();
    m_beginning.clear();
}

} // namespace tessarine::viewer
