#pragma once

#include "tests/support/qt/QtTesting.h"

#include "common/link/ServerOptions.h"
#include "editorhub/server/EditorHub.h"
#include "tests/support/programs/ReservedPorts.h"
#include "tests/support/programs/ScriptedPeer.h"
#include "tests/support/qt/Fakes.h"

namespace tessarine::test {

/// A real hub inside the test's own process, on the port that this process's settings name. It starts no programs.
struct RunningHub {
    ReservedPorts ports;
    const int port = ports.first();
    RecordingStarter starter;
    hub::EditorHub service{starter};

    RunningHub() {
        ServerOptions{port}.writeServerOptions();
        service.start(port);
        EXPECT_TRUE(waitUntil([this] { return service.isServing(); }));
    }

    /// A peer that is registered for the project "/games/Farm".
    [[nodiscard]] std::unique_ptr<ScriptedPeer> join(const QString& peerId, const QString& buildSuffix = {}) const {
        auto peer = std::make_unique<ScriptedPeer>(peerId);
        const std::optional<LinkMessage> reply = peer->join(port, "/games/Farm", buildSuffix);
        EXPECT_TRUE(reply && reply->command == Command::Register) << peerId;
        return peer;
    }
};

} // namespace tessarine::test
