#pragma once

// The names that states had before an update of the game. What players have saved may still ask for them by these.

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The element of the state that had that name, or null.
[[nodiscard]] const GData* findFormerState(const GData& machine, std::string_view name);
/// Whether two names mean one state of an object. Of one that is not loaded, and so null, nobody knows any others.
[[nodiscard]] bool areOneState(const GObject* object, std::string_view one, std::string_view other);

} // namespace tessarine::viewer
