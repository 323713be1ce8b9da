#include "common/link/EditorClient.h"

#include "common/link/LinkLog.h"
#include "common/link/PeerAccount.h"

#include <QDeadlineTimer>
#include <QNetworkProxy>
#include <QPointer>
#include <QTcpSocket>
#include <QTimer>

namespace tessarine {

namespace {

constexpr int kFarewellMs = 1000;
/// A peer that leaves this much unread is not coming back for it.
constexpr qint64 kLargestBacklog = 2LL * MessageFramer::kLargestFrame;

} // namespace

EditorClient::EditorClient(QObject* parent) : QObject(parent) {}

EditorClient::EditorClient(QTcpSocket* accepted, QObject* parent) : QObject(parent) {
    attach(accepted);
    m_wasConnected = true;
    accepted->setSocketOption(QAbstractSocket::LowDelayOption, 1);
}

EditorClient::~EditorClient() {
    if (QTcpSocket* socket = detach())
        socket->flush();
}

void EditorClient::attach(QTcpSocket* socket) {
    m_socket = socket;
    m_wasConnected = false;
    m_hasSpoken = false;
    m_framer = {};
    socket->setParent(this);
    connect(socket, &QTcpSocket::readyRead, this, &EditorClient::readyRead);
    connect(socket, &QTcpSocket::connected, this, [this] {
        m_wasConnected = true;
        m_socket->setSocketOption(QAbstractSocket::LowDelayOption, 1);
        emit connected();
    });
    // Queued, so that nobody hears of the loss in the middle of a write of their own.
    const auto loseIfCurrent = [this, watched = QPointer(socket)] {
        if (watched && watched == m_socket)
            lose();
    };
    connect(socket, &QTcpSocket::disconnected, this, loseIfCurrent, Qt::QueuedConnection);
    const auto loseOnError = [this, loseIfCurrent](QAbstractSocket::SocketError error) {
        // `receivePending` has found nothing, which is no loss.
        if (error != QAbstractSocket::SocketTimeoutError || !isConnected())
            loseIfCurrent();
    };
    connect(socket, &QTcpSocket::errorOccurred, this, loseOnError, Qt::QueuedConnection);
}

QTcpSocket* EditorClient::detach() {
    if (m_socket)
        m_socket->disconnect(this);
    m_framer = {};
    return std::exchange(m_socket, nullptr);
}

void EditorClient::connectToHost(const QString& host, int port) {
    disconnectFromHost();
    attach(new QTcpSocket);
    m_socket->setProxy(QNetworkProxy::NoProxy);
    // A machine without a hosts file, such as a bare container, cannot look up its own name.
    m_socket->connectToHost(host == "localhost" ? "127.0.0.1" : host, static_cast<quint16>(port));
}

void EditorClient::disconnectFromHost() {
    QTcpSocket* socket = detach();
    if (!socket)
        return;
    socket->flush();
    if (socket->state() == QAbstractSocket::ConnectedState)
        socket->disconnectFromHost();
    else
        socket->abort();
    QTimer::singleShot(socket->bytesToWrite() > 0 ? kFarewellMs : 0, socket, &QObject::deleteLater);
}

bool EditorClient::isConnected() const {
    return m_socket && m_socket->state() == QAbstractSocket::ConnectedState;
}

bool EditorClient::isOfThisAccount() const {
    const bool isLocal =
        m_socket && (m_socket->peerAddress().isLoopback() || m_socket->peerAddress() == m_socket->localAddress());
    return isLocal && isPeerOfThisAccount(*m_socket);
}

bool EditorClient::writeData(const QByteArray& text) {
    if (!isConnected())
        return false;
    if (m_socket->bytesToWrite() > kLargestBacklog) {
        m_socket->abort();
        return false;
    }
    qCDebug(linkLog) << "writeData" << text;
    // The byte after the last of a QByteArray is always the NUL that ends the message.
    return m_socket->write(text.constData(), text.size() + 1) >= 0;
}

bool EditorClient::send(const LinkMessage& message) {
    if (!writeData(message.toText()))
        return false;
    m_socket->flush();
    return true;
}

void EditorClient::waitUntilSent() {
    const QDeadlineTimer deadline(kFarewellMs);
    while (isConnected() && m_socket->bytesToWrite() > 0 && !deadline.hasExpired())
        m_socket->waitForBytesWritten(static_cast<int>(deadline.remainingTime()));
}

void EditorClient::receivePending() {
    if (isConnected())
        m_socket->waitForReadyRead(1);
}

void EditorClient::readyRead() {
    const QByteArray bytes = m_socket->readAll();
    // A web page can make a browser open a connection, and hide messages in its request or in a TLS handshake.
    if (!std::exchange(m_hasSpoken, true) && !bytes.startsWith('{'))
        return m_socket->abort();
    m_framer.append(bytes);
    while (const std::optional<QByteArray> text = m_framer.next()) {
        qCDebug(linkLog) << "readyRead" << *text;
        if (const std::optional<LinkMessage> message = LinkMessage::fromText(*text))
            emit messageReceived(*message, *text);
        else
            qCDebug(linkLog) << "json read error";
    }
    if (m_framer.overflowed())
        m_socket->abort();
}

void EditorClient::lose() {
    const bool wasConnected = m_wasConnected;
    QTcpSocket* socket = detach();
    socket->abort();
    socket->deleteLater();
    if (wasConnected)
        emit disconnected();
    else
        emit connectionFailed();
}

} // namespace tessarine
