#pragma once

#include "common/link/EditorClient.h"

#include <QTcpServer>

#include <list>
#include <vector>

namespace tessarine::hub {

/// The log tab that a line belongs in.
enum class LogChannel { General, Debugger };

/// Listens on one port and keeps its connections: those of its own account, unless the hub is open to the network. It
/// knows nothing of what their messages mean.
class LinkServer : public QObject {
    Q_OBJECT

public:
    explicit LinkServer(int port);

    [[nodiscard]] int port() const { return m_port; }
    [[nodiscard]] bool isListening() const;
    [[nodiscard]] QString statusText() const;
    /// In the order in which they were accepted.
    [[nodiscard]] const std::vector<EditorClient*>& connections() const { return m_connections; }

    /// Writes a message to every connection, and logs it.
    void sendToAll(const LinkMessage& message);
    /// For the end of the server: gives queued messages a moment to leave.
    void waitUntilSent();

    void setLogging(bool logging) { m_logging = logging; }
    void logReceived(const QByteArray& text, LogChannel channel = LogChannel::General);
    void logSent(const QByteArray& text, LogChannel channel = LogChannel::General);
    void log(const char* pattern, const QByteArray& text, LogChannel channel);

signals:
    void messageReceived(tessarine::EditorClient* sender, const tessarine::LinkMessage& message,
                         const QByteArray& text);
    /// The connection has left `connections`, and is deleted afterwards.
    void connectionClosed(tessarine::EditorClient* connection);
    void sendLogs(const QString& message, tessarine::hub::LogChannel channel);

private:
    void newConnection(QTcpServer& listener);

    int m_port;
    bool m_servesOthers;
    /// One for each address.
    std::list<QTcpServer> m_listeners;
    std::vector<EditorClient*> m_connections;
    bool m_logging = false;
};

} // namespace tessarine::hub
