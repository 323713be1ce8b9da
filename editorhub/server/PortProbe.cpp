#include "editorhub/server/PortProbe.h"

namespace tessarine::hub {

namespace {

constexpr int kAnswerTimeMs = 1000;

} // namespace

PortProbe::PortProbe() {
    connect(&m_client, &EditorClient::connectionFailed, this, [this] { finish(Occupant::Nobody); });
    connect(&m_client, &EditorClient::connected, this, [this] {
        m_client.send({peer::kHub, peer::kHub, Command::IsServerUp});
        m_timer.start(kAnswerTimeMs);
    });
    connect(&m_client, &EditorClient::messageReceived, this, [this](const LinkMessage& message) {
        if (message.to == peer::kHub && message.command == Command::ServerUp)
            finish(Occupant::AnotherHub);
    });
    m_timer.callOnTimeout(this, [this] {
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
