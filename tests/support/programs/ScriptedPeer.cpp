/*
 * Takes part in the hub's traffic under a chosen peer id, one step at a time. Arriving messages
 * queue up in an inbox, from which `next`, `await` and `drain` take them in order. To join a
 * project, it asks the hub for the project's port, then moves its single connection there and
 * registers.
 */
#include "tests/support/programs/ScriptedPeer.h"

#include "tests/support/qt/QtTesting.h"

#include <QJsonObject>

namespace tessarine::test {

ScriptedPeer::ScriptedPeer(QString peerId) : m_id(std::move(peerId)) {
    QObject::connect(&m_client, &EditorClient::messageReceived,
                     [this](const LinkMessage& message) { m_inbox.push_back(message); });
    QObject::connect(&m_client, &EditorClient::connectionFailed, [this] { m_refused = true; });
}

bool ScriptedPeer::connectTo(int port) {
    m_client.disconnectFromHost();
    // Starting as refused makes the first pass connect; later passes try again only after a
    // failure. The inbox is not emptied.
    m_refused = true;
    return waitUntil([&] {
        if (std::exchange(m_refused, false))
            m_client.connectToHost("127.0.0.1", port);
        return m_client.isConnected();
    });
}

int ScriptedPeer::askPort(int hubPort, const QString& folder, const QString& name) {
    if (!connectTo(hubPort))
        return 0;
    QJsonObject params{{"path", folder}};
    if (!name.isEmpty())
        params.insert("name", name);
    send(peer::kHub, Command::GetPort, params);
    const std::optional<LinkMessage> reply = await(Command::GetPort);
    return reply ? reply->params["port"].toInt() : 0;
}

std::optional<LinkMessage> ScriptedPeer::join(int hubPort, const QString& folder, const QString& buildSuffix) {
    const int port = askPort(hubPort, folder);
    if (port == 0 || !connectTo(port))
        return std::nullopt;
    send(peer::kHub, Command::Register,
         m_id == peer::kViewer ? QJsonValue(QJsonObject{{"suff", buildSuffix}}) : QJsonValue(buildSuffix));
    // Whatever message comes first is returned, of any command.
    return next();
}

void ScriptedPeer::send(const QString& to, Command command, const QJsonValue& params, bool answer) {
    m_client.send({m_id, to, command, params, answer});
}

std::optional<LinkMessage> ScriptedPeer::next() {
    if (!waitUntil([this] { return !m_inbox.empty(); }))
        return std::nullopt;
    LinkMessage message = m_inbox.front();
    m_inbox.pop_front();
    return message;
}

// Messages of other commands are dropped on the way, and each one that arrives starts a new wait.
std::optional<LinkMessage> ScriptedPeer::await(Command command) {
    std::optional<LinkMessage> message = next();
    while (message && message->command != command)
        message = next();
    return message;
}

// Sends itself a marker and collects what arrives ahead of it, so it need not wait out a deadline
// to learn that nothing more came.
std::vector<LinkMessage> ScriptedPeer::drain() {
    constexpr auto kMarker = static_cast<Command>(-1);
    send(m_id, kMarker);
    std::vector<LinkMessage> messages;
    for (auto message = next(); message && message->command != kMarker; message = next())
        messages.push_back(*message);
    return messages;
}

} // namespace tessarine::test
