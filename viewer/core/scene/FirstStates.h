#pragma once

#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer {

/// The state in which an object begins.
[[nodiscard]] std::string firstStateOf(const GObject& object);

/// Whether a command, or a state, is the one that is looked for.
using IsSuch = std::function<bool(const GData& element)>;

/// Whether a machine comes to such a state or command without the player, however its questions are answered.
[[nodiscard]] bool comesSurely(const GMachine& machine, const std::string& from, const IsSuch& isSuch);

enum class Way { Sure, Possible };
/// Whether a machine in that place comes to such a command without the player, as at each visit.
[[nodiscard]] bool isDoneAtFirst(const GObject& place, Way way, const IsSuch& isSuch);

} // namespace tessarine::viewer
