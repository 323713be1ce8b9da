/*
 * Answers the cloud's function calls from records in memory. The constructor puts one handler on
 * the server, which checks the two keys and passes the JSON body to call(), and that picks the
 * member function by name. Saves are compared by their Standing: one that lacks known progress is
 * stored beside the old record, load() then serves both, and resolve() merges them and notes in
 * m_heirs which id took over. The other functions therefore pass ids through heirOf() before they
 * touch a player.
 */
#include "tests/support/server/StandInBackend.h"

#include <QJsonDocument>
#include <QXmlStreamReader>

namespace tessarine::test {
namespace {

const QByteArray kFunctions = "/1/functions/";

QString idOf(const QJsonValue& holder) {
    return holder["user"]["objectId"].toString();
}

} // namespace

StandInBackend::StandInBackend(StandInServer& server) : m_server(server) {
    // The path is a prefix, so this one handler gets the calls of all functions; what follows the
    // prefix is the function's name.
    server.serve(kFunctions, [this](const HttpRequest& request) -> HttpAnswer {
        const QJsonDocument body = QJsonDocument::fromJson(request.body);
        const QJsonValue result = body.isObject() && request.headers.value("x-parse-application-id") == kApp &&
                                          request.headers.value("x-parse-rest-api-key") == kKey
                                      ? call(request.path.mid(kFunctions.size()), body.object())
                                      : QJsonValue();
        // Null stands for a body that is no JSON object, a wrong key and an unknown function
        // alike, and each ends as status 400.
        if (result.isNull())
            return {R"({"error":"refused"})", 400};
        return {QJsonDocument(QJsonObject{{"result", result}}).toJson()};
    });
}

QJsonValue StandInBackend::call(const QByteArray& function, const QJsonObject& body) {
    using Function = QJsonValue (StandInBackend::*)(const QJsonObject&);
    static const QMap<QByteArray, Function> kKnown{
        {"load", &StandInBackend::load},        {"save", &StandInBackend::save},
        {"resolve", &StandInBackend::resolve},  {"submit", &StandInBackend::submit},
        {"leader", &StandInBackend::leader},    {"poll", &StandInBackend::currentPoll},
        {"vote", &StandInBackend::vote},        {"register", &StandInBackend::accept},
        {"unregister", &StandInBackend::accept}};
    // An unknown name gives a null member pointer, which must not be called.
    const Function known = kKnown.value(function);
    return known ? (this->*known)(body) : QJsonValue();
}

// Reads the root element and the child named after its "cur_player": with 2 there, only children
// named p2 count.
StandInBackend::Standing StandInBackend::standingOf(const QString& options) {
    Standing standing;
    QXmlStreamReader xml(options);
    // Empty options end here with version 0, level -1 and no changes, so a player's first ordinary
    // save can replace them.
    if (!xml.readNextStartElement())
        return standing;
    const auto number = [&xml](const char* name) { return xml.attributes().value(QLatin1String(name)).toInt(); };
    // A missing number would read as 0, which is also a possible level, so the attribute's
    // presence is asked for first.
    const auto readLevel = [&] { standing.level = xml.attributes().hasAttribute("level") ? number("level") : -1; };
    standing.gameVersion = number("VersionMain");
    const QString player = "p" + QString::number(number("cur_player"));
    readLevel();
    while (xml.readNextStartElement()) {
        if (xml.name() != player) {
            xml.skipCurrentElement();
            continue;
        }
        // A level on the root wins; the player's element is asked only when the root has none.
        if (standing.level < 0)
            readLevel();
        // The loop's step leaves the current child, also after `continue`. Without it the reader
        // would descend into the child instead of going on to its sibling.
        for (; xml.readNextStartElement(); xml.skipCurrentElement()) {
            if (xml.name() != QLatin1String("cloud"))
                continue;
            // "a:4, b:1" becomes 4 changes of device a and 1 of device b.
            for (const QString& change :
                 xml.attributes().value(QLatin1String("changes")).toString().split(", ", Qt::SkipEmptyParts))
                standing.changes[change.section(':', 0, 0)] = change.section(':', 1).toInt();
        }
    }
    return standing;
}

// Follows a whole chain: when a was given up for b and later b for c, a leads to c. It ends
// because resolve() links only two different ids that have no heir yet, so no circle can arise.
QString StandInBackend::heirOf(QString id) const {
    while (m_heirs.contains(id))
        id = m_heirs[id];
    return id;
}

bool StandInBackend::mayReplace(const QString& sent, const QString& stored) {
    const Standing now = standingOf(sent);
    const Standing before = standingOf(stored);
    // Equal values pass, so sending the same save twice makes no second record.
    return now.level >= before.level && now.gameVersion >= before.gameVersion && hasSeen(now, before);
}

bool StandInBackend::hasSeen(const Standing& now, const Standing& before) {
    const QStringList devices = before.changes.keys();
    // A device that `now` does not mention counts as 0. Against a stored "a:4, b:1", a save with
    // only "a:5" fails, because 0 is less than 1 for b.
    return std::ranges::all_of(
        devices, [&](const QString& each) { return now.changes.value(each) >= before.changes.value(each); });
}

// Reads the server's log of requests, so what a test passes to call() directly does not appear
// here.
QList<QJsonObject> StandInBackend::calls(const QByteArray& function) const {
    QList<QJsonObject> bodies;
    for (const HttpRequest& request : m_server.requests(kFunctions + function))
        bodies << QJsonDocument::fromJson(request.body).object();
    return bodies;
}

bool StandInBackend::awaitCalls(const QByteArray& function, int count) const {
    return m_server.awaitRequests(kFunctions + function, count);
}

QJsonArray StandInBackend::recordsOf(const QStringList& ids) {
    QJsonArray records;
    for (const QString& id : ids)
        records << QJsonObject{{"data", players[id].options}, {"user", QJsonObject{{"objectId", id}}}};
    return records;
}

QJsonValue StandInBackend::load(const QJsonObject& body) {
    // A known id decides the name, whatever name the body sends. The name in the body matters only
    // for an id without a record.
    const QString known = heirOf(idOf(body));
    QString name = players.contains(known) ? players[known].name : body["user"]["name"].toString();
    // Sent for everybody whom the game does not name.
    if (name == "user")
        name += QString::number(m_nextId++);
    // The first load of a name creates its record: "Ann" gets the id "id-Ann".
    if (std::ranges::count(players.values(), name, &Player::name) == 0)
        players["id-" + name].name = name;
    QStringList ids = players.keys();
    ids.erase(std::remove_if(ids.begin(), ids.end(), [&](const QString& id) { return players[id].name != name; }),
              ids.end());
    return recordsOf(ids);
}

QJsonValue StandInBackend::save(const QJsonObject& body) {
    const QString id = heirOf(idOf(body));
    const QString sent = body["data"]["content"].toString();
    // The stored record stays untouched, and the save goes into a new one with the same name, by
    // which later loads find both. Two records in the answer tell the device of the conflict; an
    // accepted save is answered with one.
    if (!mayReplace(sent, players[id].options)) {
        const QString second = id + '-' + QString::number(m_nextId++);
        players[second] = {players[id].name, sent};
        return recordsOf({id, second});
    }
    Player& player = players[id];
    player.options = sent;
    player.publicData = body["user"]["data"].toString();
    // Cleared before the answer is built, so the save that acknowledges the patch does not get it
    // again.
    if (body["user"]["patched"].toBool())
        patch.clear();
    return QJsonArray{QJsonObject{{"user", QJsonObject{{"objectId", id}, {"patch", patch}}}}};
}

QJsonValue StandInBackend::resolve(const QJsonObject& body) {
    // Other devices may have saved since the two records were served.
    const QString useless = heirOf(idOf(body["useless"]));
    const QString kept = heirOf(idOf(body["master"]));
    const QString content = body["master"]["data"]["content"].toString();
    // The ids are equal when the records were merged before. A record with changes that the sent
    // content lacks is not given up, so no progress is lost.
    if (useless != kept && hasSeen(standingOf(content), standingOf(players[useless].options))) {
        // The better score survives the merge: 30 and 50 leave 50.
        players[kept].score = std::max(players[kept].score, players.take(useless).score);
        m_heirs[useless] = kept;
    }
    Player& master = players[kept];
    // The kept record may have moved on too; then its own options stay, and the answer is the
    // same.
    if (mayReplace(content, master.options))
        master.options = content;
    return QJsonObject{{"objectId", kept}};
}

QJsonValue StandInBackend::submit(const QJsonObject& body) {
    // A lower score than the stored one changes nothing.
    int& best = players[heirOf(idOf(body))].score;
    best = std::max(best, body["table"]["score"].toInt());
    return accept(body);
}

QJsonValue StandInBackend::leader(const QJsonObject&) {
    QJsonArray rows;
    for (auto player = players.begin(); player != players.end(); ++player) {
        // Equal scores share a place: 50, 50 and 30 give the places 1, 1 and 3. The rows come in
        // the order of ids, not of places.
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
    // Answers are numbered from 1, and the sign tells yes from no: 2 adds to the yes votes of
    // poll[1], -2 to its no votes.
    PollAnswer& counted = poll[std::abs(answer) - 1];
    (answer > 0 ? counted.yes : counted.no) += body["votes"].toInt();
    return accept(body);
}

QJsonValue StandInBackend::accept(const QJsonObject&) {
    return QJsonObject{{"success", true}};
}

} // namespace tessarine::test
