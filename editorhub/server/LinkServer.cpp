/*
 * Accepts connections on one port, for each configured address, and turns their traffic into
 * signals that carry the sender. Each accepted socket becomes an `EditorClient` that stays in the
 * list until it disconnects. Sending goes to the whole list, and log lines leave only while
 * logging is on.
 */
#include "editorhub/server/LinkServer.h"

#include "common/link/LinkLog.h"
#include "common/link/ServerOptions.h"
#include "editorhub/server/Trust.h"

#include <QNetworkProxy>

namespace tessarine::hub {

LinkServer::LinkServer(int port) : m_port(port), m_servesOthers(!isLoopback(configuredHubHost())) {
    for (const QHostAddress& address : trust::listenAddresses(configuredHubHost())) {
        // The slot below keeps a reference to the listener, so it must not move when more are
        // added; a list guarantees that.
        QTcpServer& listener = m_listeners.emplace_back();
        connect(&listener, &QTcpServer::newConnection, this, [this, &listener] { newConnection(listener); });
        // Without this, a proxy set for the application would apply to the listener too.
        listener.setProxy(QNetworkProxy::NoProxy);
        listener.listen(address, static_cast<quint16>(port));
    }
    qCDebug(linkLog) << "port:" << port << "Listening:" << isListening();
}

// One address that could not be opened is enough to count as not listening.
bool LinkServer::isListening() const {
    return std::ranges::all_of(m_listeners, &QTcpServer::isListening);
}

QString LinkServer::statusText() const {
    return QString("port: %1 \n Listening: %2").arg(m_port).arg(isListening());
}

void LinkServer::newConnection(QTcpServer& listener) {
    // One signal may stand for several waiting connections, so all of them are taken.
    while (QTcpSocket* socket = listener.nextPendingConnection()) {
        auto* connection = new EditorClient(socket, this);
        // When the hub serves only this machine, a connection from another account is dropped
        // before anybody hears of it.
        if (!m_servesOthers && !connection->isOfThisAccount()) {
            delete connection;
            continue;
        }
        m_connections.push_back(connection);
        connect(connection, &EditorClient::messageReceived, this,
                [this, connection](const LinkMessage& message, const QByteArray& text) {
                    emit messageReceived(connection, message, text);
                });
        connect(connection, &EditorClient::disconnected, this, [this, connection] {
            // Leaves the list first, so that receivers of `connectionClosed` no longer send to it.
            // Deletion is deferred because the connection is still emitting its signal; the
            // pointer is valid for direct receivers.
            std::erase(m_connections, connection);
            connection->deleteLater();
            emit connectionClosed(connection);
        });
    }
}

void LinkServer::sendToAll(const LinkMessage& message) {
    const QByteArray text = message.toText();
    logSent(text);
    for (EditorClient* connection : m_connections)
        connection->writeData(text);
}

void LinkServer::waitUntilSent() {
    for (EditorClient* connection : m_connections)
        connection->waitUntilSent();
}

void LinkServer::logReceived(const QByteArray& text, LogChannel channel) {
    log("to server: %1 \n", text, channel);
}

void LinkServer::logSent(const QByteArray& text, LogChannel channel) {
    log("from server: %1 \n", text, channel);
}

void LinkServer::log(const char* pattern, const QByteArray& text, LogChannel channel) {
    if (m_logging)
        emit sendLogs(QString(pattern).arg(QString::fromUtf8(text)), channel);
}

} // namespace tessarine::hub
