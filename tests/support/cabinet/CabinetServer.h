#pragma once

#include "plugin/RVPPlugin.h"
#include "tests/support/qt/QtTesting.h"

#include <QTcpServer>
#include <QTcpSocket>

namespace tessarine::test {

/// Stands in for a cabinet's server on the loopback address.
class CabinetServer {
public:
    /// 0 takes a free port. A given one is waited for, since another test may have it.
    explicit CabinetServer(quint16 port = 0) {
        EXPECT_TRUE(waitUntil([&] { return m_server.listen(QHostAddress::LocalHost, port); }, 3 * kDeadlineMs));
    }

    [[nodiscard]] quint16 port() const { return m_server.serverPort(); }
    /// Takes the next game in place of the last.
    [[nodiscard]] bool accept() {
        m_game.reset(waitUntil([this] { return m_server.hasPendingConnections(); }) ? m_server.nextPendingConnection()
                                                                                    : nullptr);
        return m_game != nullptr;
    }
    void say(const QByteArray& bytes) {
        m_game->write(bytes);
        EXPECT_TRUE(waitUntil([this] { return m_game->flush(), m_game->bytesToWrite() == 0; }));
    }
    /// All that the game sends until it ends the connection.
    [[nodiscard]] QByteArray hearAll() {
        EXPECT_TRUE(waitUntil([this] { return m_game->state() == QAbstractSocket::UnconnectedState; }));
        return m_game->readAll();
    }
    void hangUp() { m_game.reset(); }

private:
    QTcpServer m_server;
    std::unique_ptr<QTcpSocket> m_game;
};

/// An event as "type value", and a map with its other fields.
inline QString describe(const RVPEvent& event) {
    QStringList fields{QString::number(event.type), QString::number(event.value)};
    if (event.type == RVP_EVENT_LOAD_MAP) {
        fields << QString::number(event.value2) << QString::number(event.flag) << event.text1 << event.text2;
        for (const char* option : event.options)
            fields << option;
        fields << (event.firstPlay ? "first" : "later");
    }
    return fields.join(' ');
}

} // namespace tessarine::test
