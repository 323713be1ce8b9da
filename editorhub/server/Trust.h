#pragma once

// Whom the hub trusts, and with what. It has no passwords: it serves the account that it runs under, and everybody who
// reaches it once the studio has asked for that. Nobody chooses what code the hub runs.

#include "common/environment/ProcessStarter.h"
#include "common/environment/Programs.h"
#include "common/link/LinkMessage.h"

#include <QHostAddress>

namespace tessarine::hub::trust {

/// Where the hub listens when the editors are told to find it at `hubHost`: on loopback, unless that is another host.
[[nodiscard]] QList<QHostAddress> listenAddresses(const QString& hubHost);

/// Editors quit, lock themselves or empty a folder on the word of the hub and of Export, so nobody else may use
/// their names.
[[nodiscard]] bool mayForward(const LinkMessage& message, bool senderIsExport);

/// A request to start a program, with what the hub knows of the one who asks.
struct StartRequest {
    Program program = Program::LevelComposer;
    QJsonValue params;
    QString buildSuffix;
    bool fromThisAccount = false;
};

/// The call that the request asks for, or why it is refused.
[[nodiscard]] Result<ProcessCall> permittedCall(const StartRequest& request);

} // namespace tessarine::hub::trust
