#pragma once

#include "tests/support/qt/QtTesting.h"

#include <QMap>
#include <QPointer>
#include <QSslConfiguration>
#include <QTcpServer>

namespace tessarine::test {

struct HttpRequest {
    QByteArray method;
    QByteArray path;
    /// By their names in small letters.
    QMap<QByteArray, QByteArray> headers;
    QByteArray body;
};

struct HttpAnswer {
    QByteArray body;
    int status = 200;
    /// Of a redirect.
    QByteArray location;
};

/// A web server on loopback that records what it is asked and misbehaves on demand. It works while the test's event
/// loop runs, as it does in `waitUntil`.
class StandInServer : private QTcpServer {
public:
    using Handler = std::function<HttpAnswer(const HttpRequest&)>;
    enum class Fault {
        None,
        /// Drops each connection unread, as if the server were stopped, but keeps its port.
        Down,
        /// Until `answerLate`, which may be never.
        Late,
        CutShort,
        /// An answer without a length that goes on and on.
        TooLong,
        Error500
    };

    StandInServer();
    ~StandInServer() override;
    /// From now on it speaks https, with these PEM files.
    void useTls(const QString& certificateFile, const QString& keyFile);

    [[nodiscard]] QString url(const QString& path) const;
    /// For the paths that begin so. Any other is not found.
    void serve(const QByteArray& path, Handler handler) { m_handlers[path] = std::move(handler); }
    void serve(const QByteArray& path, const HttpAnswer& answer);
    void answerLate();

    /// The requests so far whose paths begin so.
    [[nodiscard]] QList<HttpRequest> requests(const QByteArray& path = {}) const;
    [[nodiscard]] bool awaitRequests(const QByteArray& path, int count) const;
    [[nodiscard]] int connections() const { return m_connections; }

    Fault fault = Fault::None;

private:
    void incomingConnection(qintptr descriptor) override;
    void onRequest(QTcpSocket& socket, const HttpRequest& request);
    [[nodiscard]] HttpAnswer answerTo(const HttpRequest& request) const;

    std::optional<QSslConfiguration> m_tls;
    QMap<QByteArray, Handler> m_handlers;
    QList<HttpRequest> m_requests;
    QList<std::pair<QPointer<QTcpSocket>, HttpRequest>> m_late;
    int m_connections = 0;
};

} // namespace tessarine::test
