#pragma once

#include "common/environment/Programs.h"
#include "common/link/LinkMessage.h"

#include <optional>

namespace tessarine::hub {

/// The program that registers under a peer id; nothing for an id that none does.
[[nodiscard]] std::optional<Program> programOfPeer(const QString& peerId);
[[nodiscard]] QString peerIdOf(Program program);

} // namespace tessarine::hub
