#include "viewer/core/scene/GControls.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Actions.h"

namespace tessarine::viewer {

void GControls::onLoaded() {
    engine().singletons.controls = this;
}

bool GControls::runBindings(std::string_view group, Key key) {
    bool bound = false;
    for (const GDataPtr& binding : params().findGroup(group)) {
        if (key == Key::None || binding->getInt("key") != static_cast<int>(key))
            continue;
        bound = true;
        actOnKey(*this, *binding);
    }
    return bound;
}

} // namespace tessarine::viewer
