#pragma once

#include "common/link/LinkMessage.h"
#include "common/link/MessageFramer.h"

#include <QObject>

class QTcpSocket;

namespace tessarine {

/// One TCP connection that carries link messages, on the editors' side and on the hub's. It never blocks.
class EditorClient : public QObject {
    Q_OBJECT

public:
    explicit EditorClient(QObject* parent = nullptr);
    /// Takes over a connection that a server has accepted.
    EditorClient(QTcpSocket* accepted, QObject* parent);
    ~EditorClient() override;

    /// Ends an earlier connection, and answers with `connected` or `connectionFailed`.
    void connectToHost(const QString& host, int port);
    /// What was written still goes out. Nothing more is received, and no signal follows.
    void disconnectFromHost();

    [[nodiscard]] bool isConnected() const;
    /// Whether the other end runs on this machine, under this program's account.
    [[nodiscard]] bool isOfThisAccount() const;

    /// Queues the text of one message for the event loop. False when not connected: the message is then lost.
    bool writeData(const QByteArray& text);
    /// Writes a message and hands it to the system at once, for senders that may be busy for a long time afterwards.
    bool send(const LinkMessage& message);
    /// For the end of a program: gives queued messages a moment to leave.
    void waitUntilSent();
    /// Delivers what has arrived while the event loop was not running.
    void receivePending();

signals:
    void connected();
    void connectionFailed();
    /// The other end has gone, or was dropped: for flooding, for not reading, or because it speaks something else.
    void disconnected();
    void messageReceived(const tessarine::LinkMessage& message, const QByteArray& text);

private:
    void attach(QTcpSocket* socket);
    QTcpSocket* detach();
    void readyRead();
    void lose();

    QTcpSocket* m_socket = nullptr;
    bool m_wasConnected = false;
    MessageFramer m_framer;
    bool m_hasSpoken = false;
};

} // namespace tessarine
