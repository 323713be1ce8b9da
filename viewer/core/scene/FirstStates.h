#pragma once

#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer {

/// The state in which an object begins.
[[nodiscard]] std::string firstStateOf(const GObject& object);

/// Whether a machine in that place comes to such a command without the player, as at each visit.
[[nodiscard]] bool isDoneAtFirst(const GObject& place, GMachine::Way way,
                                 const std::function<bool(const GData& command)>& isSuch);

} // namespace tessarine::viewer
