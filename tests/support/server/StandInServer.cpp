/*
 * A small HTTP server on the local host that answers from registered handlers and can misbehave on
 * demand. Each connection gathers bytes until parseRequest() finds a whole request; onRequest()
 * then logs it and either answers through answerTo() or acts out the current `fault`. Everything
 * runs on the event loop, so a test has to keep that running, as awaitRequests() does. Late
 * requests wait until answerLate() is called.
 */
#include "tests/support/server/StandInServer.h"

#include <QNetworkProxy>
#include <QSslKey>
#include <QSslSocket>

namespace tessarine::test {
namespace {

/// Nothing until all of it has arrived.
std::optional<HttpRequest> parseRequest(const QByteArray& bytes) {
    const QByteArray separator = "\r\n\r\n";
    const int headEnd = bytes.indexOf(separator);
    if (headEnd < 0)
        return std::nullopt;
    QList<QByteArray> lines = bytes.left(headEnd).split('\n');
    const QList<QByteArray> words = lines.takeFirst().split(' ');
    HttpRequest request{words.value(0), words.value(1), {}, bytes.mid(headEnd + separator.size())};
    // Names are stored in lower case, so handlers must ask for them that way. trimmed() also
    // removes the "\r" that splitting at "\n" leaves.
    for (const QByteArray& line : lines)
        request.headers[line.left(line.indexOf(':')).toLower()] = line.mid(line.indexOf(':') + 1).trimmed();
    // The body can arrive in several pieces. Without a "content-length" the value is 0, and the
    // request is complete with its head.
    return request.body.size() >= request.headers.value("content-length").toInt() ? std::optional(request)
                                                                                  : std::nullopt;
}

// `missingBytes` makes the announced length larger than the body, so that the client sees the
// answer break off. Closing waits until the written bytes are out.
void send(QTcpSocket& socket, const HttpAnswer& answer, int missingBytes = 0) {
    socket.write("HTTP/1.1 " + QByteArray::number(answer.status) + " Status\r\nConnection: close\r\nContent-Length: " +
                 QByteArray::number(answer.body.size() + missingBytes) +
                 (answer.location.isEmpty() ? "" : "\r\nLocation: ") + answer.location + "\r\n\r\n" + answer.body);
    socket.disconnectFromHost();
}

void sendWithoutEnd(QTcpSocket& socket) {
    constexpr int kChunkSize = 1 << 18;
    // Each written piece triggers the next, as long as less than a chunk is pending. That keeps
    // the memory bounded while the answer goes on until the connection closes.
    QObject::connect(&socket, &QTcpSocket::bytesWritten, [&socket] {
        if (socket.bytesToWrite() < kChunkSize)
            socket.write(QByteArray(kChunkSize, ' '));
    });
    socket.write("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n");
}

} // namespace

StandInServer::StandInServer() {
    setProxy(QNetworkProxy::NoProxy);
    EXPECT_TRUE(listen(QHostAddress::LocalHost)) << errorString();
}

StandInServer::~StandInServer() {
    // This drops the signal connections, not the network ones. The sockets are children and die
    // after this body, when their signals must no longer reach the members of this class.
    for (QTcpSocket* socket : findChildren<QTcpSocket*>())
        socket->disconnect();
}

// Holds for connections accepted from now on, and turns url() to https, so call it before handing
// out addresses.
void StandInServer::useTls(const QString& certificateFile, const QString& keyFile) {
    m_tls = QSslConfiguration::defaultConfiguration();
    m_tls->setPeerVerifyMode(QSslSocket::VerifyNone);
    m_tls->setLocalCertificate(QSslCertificate(*readFile(certificateFile)));
    m_tls->setPrivateKey(QSslKey(*readFile(keyFile), QSsl::Rsa));
}

QString StandInServer::url(const QString& path) const {
    return QString(m_tls ? "https" : "http") + "://127.0.0.1:" + QString::number(serverPort()) + path;
}

void StandInServer::serve(const QByteArray& path, const HttpAnswer& answer) {
    m_handlers[path] = [answer](const HttpRequest&) { return answer; };
}

void StandInServer::incomingConnection(qintptr descriptor) {
    // Counted before the fault is looked at, so refused connections are included.
    ++m_connections;
    auto* socket = new QSslSocket(this);
    socket->setSocketDescriptor(descriptor);
    connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    if (fault == Fault::Down)
        return socket->abort();
    // The lambda owns `bytes`, so each socket collects its own request across several signals.
    connect(socket, &QTcpSocket::readyRead, this, [this, socket, bytes = QByteArray()]() mutable {
        if (const std::optional<HttpRequest> request = parseRequest(bytes += socket->readAll()))
            onRequest(*socket, *request);
    });
    if (m_tls) {
        socket->setSslConfiguration(*m_tls);
        socket->startServerEncryption();
    }
}

void StandInServer::onRequest(QTcpSocket& socket, const HttpRequest& request) {
    // Logged whatever the fault, so a test can await a request that gets no proper answer.
    m_requests << request;
    if (fault == Fault::Late)
        m_late.append({&socket, request});
    else if (fault == Fault::TooLong)
        sendWithoutEnd(socket);
    else if (fault == Fault::Error500)
        send(socket, {"Internal error", 500});
    else
        send(socket, answerTo(request), fault == Fault::CutShort ? 1 : 0);
}

void StandInServer::answerLate() {
    // The list is emptied first, so no request is answered twice. A socket that has gone in the
    // meantime is skipped.
    for (const auto& [socket, request] : std::exchange(m_late, {})) {
        if (socket)
            send(*socket, answerTo(request));
    }
}

HttpAnswer StandInServer::answerTo(const HttpRequest& request) const {
    // Goes backwards through the sorted paths, where a longer path comes after its own prefix.
    // With "/1/" and "/1/functions/" registered, "/1/functions/load" thus reaches the more
    // specific handler.
    for (auto handler = m_handlers.end(); handler != m_handlers.begin();) {
        if (request.path.startsWith((--handler).key()))
            return (*handler)(request);
    }
    return {"Not found", 404};
}

QList<HttpRequest> StandInServer::requests(const QByteArray& path) const {
    QList<HttpRequest> found;
    std::ranges::copy_if(m_requests, std::back_inserter(found),
                         [&](const HttpRequest& each) { return each.path.startsWith(path); });
    return found;
}

bool StandInServer::awaitRequests(const QByteArray& path, int count) const {
    return waitUntil([&] { return requests(path).size() >= count; });
}

} // namespace tessarine::test
