#pragma once

#include "tests/support/server/StandInServer.h"

#include <QJsonArray>
#include <QJsonObject>

namespace tessarine::test {

/// The cloud's functions on a stand-in server, with saves, scores and votes in memory. It knows a player by "objectId",
/// and on a new device by the user name. A record never falls back: a save from a device that has missed the progress
/// of another one becomes a second record, and the device settles which of them stays.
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

    /// The answer to a call, also without a network. Null for a function that it does not know.
    [[nodiscard]] QJsonValue call(const QByteArray& function, const QJsonObject& body);
    /// The id of the record that has taken the place of this one, or the same.
    [[nodiscard]] QString heirOf(QString id) const;
    /// What counts of a player's options; -1 for a level that is missing.
    struct Standing {
        int gameVersion = 0;
        int level = -1;
        /// How many changes of each device it holds.
        QMap<QString, int> changes = {};
    };
    [[nodiscard]] static Standing standingOf(const QString& options);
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
    /// Whether it holds every change that the other does.
    [[nodiscard]] static bool hasSeen(const Standing& now, const Standing& before);
    /// Whoever has sent it has missed nothing.
    [[nodiscard]] static bool mayReplace(const QString& sent, const QString& stored);
    [[nodiscard]] QJsonArray recordsOf(const QStringList& ids);
    [[nodiscard]] QJsonValue load(const QJsonObject& body);
    [[nodiscard]] QJsonValue save(const QJsonObject& body);
    [[nodiscard]] QJsonValue resolve(const QJsonObject& body);
    [[nodiscard]] QJsonValue submit(const QJsonObject& body);
    [[nodiscard]] QJsonValue leader(const QJsonObject& body);
    [[nodiscard]] QJsonValue currentPoll(const QJsonObject& body);
    [[nodiscard]] QJsonValue vote(const QJsonObject& body);
    [[nodiscard]] QJsonValue accept(const QJsonObject& body);

    StandInServer& m_server;
    int m_nextId = 1;
    /// Other devices still know the records that were given up.
    QMap<QString, QString> m_heirs;
};

} // namespace tessarine::test
