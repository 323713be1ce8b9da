#pragma once

#include "viewer/core/Engine.h"

namespace tessarine::viewer {

/// Shows the player the errors that service objects report, as the designer has mapped them.
class IErrorManager {
public:
    virtual ~IErrorManager() = default;
    /// Tells whether a mapping matched.
    virtual bool showError(const GObject& source, int code) = 0;
};

/// Reports to the layout's error manager; false without one.
inline bool reportError(const GObject& source, int code) {
    GObject* object = source.engine().singletons.errorManager;
    auto* manager = object ? object->ensureInit().as<IErrorManager>() : nullptr;
    return manager && manager->showError(source, code);
}

} // namespace tessarine::viewer
