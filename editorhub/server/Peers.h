#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/environment/Programs.h"
#include "common/link/LinkMessage.h"

#include <optional>

namespace tessarine::hub {

/// The program that registers under a peer id; nothing for an id that none does.
[[nodiscard]] std::optional<Program> programOfPeer(const QString& peerId);
[[nodiscard]] QString peerIdOf(Program program);

/// The call that a request to start an editor asks for; nothing when the suffix would lead out of the folder.
/// Only a program on this machine may choose the folder: for any other it is the hub's own.
[[nodiscard]] std::optional<ProcessCall> requestedCall(Program program, const QJsonValue& params,
                                                       const QString& buildSuffix, bool fromThisMachine);

} // namespace tessarine::hub
