#include "tests/support/server/StandInBackend.h"

#include <QJsonDocument>

namespace tessarine::test {
namespace {

const QByteArray kFunctions = "/1/functions/";

QString idOf(const QJsonValue& holder) {
    return holder["user"]["objectId"].toString();
}

} // namespace

StandInBackend::StandInBackend(StandInServer& server) : m_server(server) {
    using Function = QJsonValue (StandInBackend::*)(const QJsonObject&);
    const QMap<QByteArray, Function> functions{
        {"load", &StandInBackend::load},        {"save", &StandInBackend::save},
        {"resolve", &StandInBackend::resolve},  {"submit", &StandInBackend::submit},
        {"leader", &StandInBackend::leader},    {"poll", &StandInBackend::currentPoll},
        {"vote", &StandInBackend::vote},        {"register", &StandInBackend::accept},
        {"unregister", &StandInBackend::accept}};
    server.serve(kFunctions, [this, functions](const HttpRequest& request) -> HttpAnswer {
        const Function function = functions.value(request.path.mid(kFunctions.size()));
        const QJsonDocument body = QJsonDocument::fromJson(request.body);
        if (!function || !body.isObject() || request.headers.value("x-parse-application-id") != kApp ||
            request.headers.value("x-parse-rest-api-key") != kKey)
            return {R"({"error":"refused"})", 400};
        return {QJsonDocument(QJsonObject{{"result", (this->*function)(body.object())}}).toJson()};
    });
}

QList<QJsonObject> StandInBackend::calls(const QByteArray& function) const {
    QList<QJsonObject> bodies;
    for (const HttpRequest& request : m_server.requests(kFunctions + function))
        bodies << QJsonDocument::fromJson(request.body).object();
    return bodies;
}

bool StandInBackend::awaitCalls(const QByteArray& function, int count) const {
    return m_server.awaitRequests(kFunctions + function, count);
}

QJsonValue StandInBackend::load(const QJsonObject& body) {
    const QString name = body["user"]["name"].toString();
    if (std::ranges::count(players.values(), name, &Player::name) == 0)
        players["id-" + name].name = name;
    QJsonArray records;
    for (auto player = players.begin(); player != players.end(); ++player) {
        if (player->name == name)
            records << QJsonObject{{"data", player->options}, {"user", QJsonObject{{"objectId", player.key()}}}};
    }
    return records;
}

QJsonValue StandInBackend::save(const QJsonObject& body) {
    Player& player = players[idOf(body)];
    player.options = body["data"]["content"].toString();
    player.publicData = body["user"]["data"].toString();
    if (body["user"]["patched"].toBool())
        patch.clear();
    return QJsonArray{QJsonObject{{"user", QJsonObject{{"objectId", idOf(body)}, {"patch", patch}}}}};
}

QJsonValue StandInBackend::resolve(const QJsonObject& body) {
    players.remove(idOf(body["useless"]));
    players[idOf(body["master"])].options = body["master"]["data"]["content"].toString();
    return QJsonObject{{"objectId", idOf(body["master"])}};
}

QJsonValue StandInBackend::submit(const QJsonObject& body) {
    players[idOf(body)].score = body["table"]["score"].toInt();
    return accept(body);
}

QJsonValue StandInBackend::leader(const QJsonObject&) {
    QJsonArray rows;
    for (auto player = players.begin(); player != players.end(); ++player) {
        const auto better =
            std::ranges::count_if(players.values(), [&](const Player& other) { return other.score > player->score; });
        const QJsonObject user{{"objectId", player.key()},
                               {"name", player->name},
                               {"data", player->publicData},
                               {"picture", player->picture}};
        rows << QJsonObject{{"score", player->score}, {"place", static_cast<int>(better) + 1}, {"user", user}};
    }
    return rows;
}

QJsonValue StandInBackend::currentPoll(const QJsonObject&) {
    QJsonArray answers;
    for (const PollAnswer& answer : poll)
        answers << QJsonObject{{"text", answer.text}, {"votes_yes", answer.yes}, {"votes_no", answer.no}};
    return QJsonObject{
        {"objectId", kPollId}, {"header", "What comes next?"}, {"remaining", 3600}, {"answers", answers}};
}

QJsonValue StandInBackend::vote(const QJsonObject& body) {
    const int answer = body["answer"].toInt();
    PollAnswer& counted = poll[std::abs(answer) - 1];
    (answer > 0 ? counted.yes : counted.no) += body["votes"].toInt();
    return accept(body);
}

QJsonValue StandInBackend::accept(const QJsonObject&) {
    return QJsonObject{{"success", true}};
}

} // namespace tessarine::test
