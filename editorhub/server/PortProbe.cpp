/*
 * Connects to a port and judges its occupant by the reaction: a refused connection means nobody,
 * the right answer means a hub, and a hang-up, an echo or silence means another program.
 */
#include "editorhub/server/PortProbe.h"

namespace tessarine::hub {

namespace {

/// A hub may be busy for a while.
constexpr int kAnswerTimeMs = 10'000;

} // namespace

PortProbe::PortProbe() {
    connect(&m_client, &EditorClient::connectionFailed, this, [this] { finish(Occupant::Nobody); });
    connect(&m_client, &EditorClient::connected, this, [this] {
        m_client.send({peer::kHub, peer::kHub, Command::IsServerUp});
        m_timer.start(kAnswerTimeMs);
    });
    // A hub answers with `ServerUp`. Getting the question itself back shows a program that merely
    // echoes.
    connect(&m_client, &EditorClient::messageReceived, this, [this](const LinkMessage& message) {
        if (message.to == peer::kHub && message.command == Command::ServerUp)
            finish(Occupant::AnotherHub);
        else if (message.command == Command::IsServerUp)
            finish(Occupant::AnotherProgram);
    });
    connect(&m_client, &EditorClient::disconnected, this, [this] { finish(Occupant::AnotherProgram); });
    m_timer.callOnTimeout(this, [this] {
        // The answer may have arrived while this thread was busy, so it is read before judging. If
        // it decides the matter, `finish` has stopped the timer; otherwise the repeating timer is
        // still active here.
        m_client.receivePending();
        if (m_timer.isActive())
            finish(Occupant::AnotherProgram);
    });
}

void PortProbe::start(int port) {
    m_client.connectToHost("localhost", port);
}

void PortProbe::finish(Occupant occupant) {
    m_timer.stop();
    m_client.disconnectFromHost();
    emit finished(occupant);
}

} // namespace tessarine::hub
