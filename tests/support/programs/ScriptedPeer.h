#pragma once

#include "common/link/EditorClient.h"

#include <deque>
#include <optional>
#include <ostream>

namespace tessarine {

inline void PrintTo(const LinkMessage& message, std::ostream* out) {
    *out << message.toText().simplified().toStdString();
}

namespace test {

/// Plays one program's part on a real hub, over real TCP.
class ScriptedPeer {
public:
    explicit ScriptedPeer(QString peerId);

    /// Connects to a port, trying again until something listens there.
    [[nodiscard]] bool connectTo(int port);
    /// Asks the hub for the project's port; 0 without an answer.
    [[nodiscard]] int askPort(int hubPort, const QString& folder, const QString& name = {});
    /// Registers for the project and gives the hub's answer.
    std::optional<LinkMessage> join(int hubPort, const QString& folder, const QString& buildSuffix = {});
    void leave() { m_client.disconnectFromHost(); }

    void send(const QString& to, Command command, const QJsonValue& params = QJsonValue::Undefined,
              bool answer = false);
    /// Waits for the next message with this command, passing over others.
    [[nodiscard]] std::optional<LinkMessage> await(Command command);
    /// Everything that the hub had for this peer up to now, found by sending a message to itself.
    [[nodiscard]] std::vector<LinkMessage> drain();

    [[nodiscard]] EditorClient& client() { return m_client; }

private:
    std::optional<LinkMessage> next();

    QString m_id;
    EditorClient m_client;
    std::deque<LinkMessage> m_inbox;
    bool m_refused = false;
};

} // namespace test
} // namespace tessarine
