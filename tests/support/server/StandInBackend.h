#pragma once

#include "tests/support/server/StandInServer.h"

#include <QJsonArray>
#include <QJsonObject>

namespace tessarine::test {

/// The cloud's functions on a stand-in server, with saves, scores and votes in memory. It knows a player by "objectId",
/// and on a new device by the user name.
class StandInBackend {
public:
    static constexpr char kApp[] = "app-id";
    static constexpr char kKey[] = "rest-key";
    static constexpr char kPollId[] = "poll-1";

    struct Player {
        QString name;
        QString options;
        QString publicData = "<public/>";
        QString picture;
        int score = 0;
    };
    struct PollAnswer {
        QString text;
        int yes = 0;
        int no = 0;
    };

    explicit StandInBackend(StandInServer& server);

    /// For "[Cloud] url".
    [[nodiscard]] QString url() const { return m_server.url("/1/"); }
    /// The bodies of a function's calls so far.
    [[nodiscard]] QList<QJsonObject> calls(const QByteArray& function) const;
    [[nodiscard]] bool awaitCalls(const QByteArray& function, int count) const;

    /// By "objectId". A load is answered with every record of the user's name.
    QMap<QString, Player> players;
    /// Goes with the answers to saves until one acknowledges it.
    QString patch;
    QList<PollAnswer> poll;

private:
    [[nodiscard]] QJsonValue load(const QJsonObject& body);
    [[nodiscard]] QJsonValue save(const QJsonObject& body);
    [[nodiscard]] QJsonValue resolve(const QJsonObject& body);
    [[nodiscard]] QJsonValue submit(const QJsonObject& body);
    [[nodiscard]] QJsonValue leader(const QJsonObject& body);
    [[nodiscard]] QJsonValue currentPoll(const QJsonObject& body);
    [[nodiscard]] QJsonValue vote(const QJsonObject& body);
    [[nodiscard]] QJsonValue accept(const QJsonObject& body);

    StandInServer& m_server;
};

} // namespace tessarine::test
