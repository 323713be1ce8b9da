/*
 * Turns link messages into JSON text and back, and packs id maps into two parallel lists. A
 * message leaves through toObject() and toText() and comes in through fromText(), which insists on
 * three members but does not check their values. Both directions share the names below, so
 * changing one changes what is sent and what is understood.
 */
#include "common/link/LinkMessage.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QStringList>

namespace tessarine {

namespace {

const QLatin1String kFrom("from");
const QLatin1String kTo("to");
const QLatin1String kCommand("command");
const QLatin1String kParams("params");
const QLatin1String kAnswer("answer");

} // namespace

QJsonObject LinkMessage::toObject() const {
    QJsonObject object;
    // Left out when false: fromText() reads a missing member as 0, which is false again.
    if (answer)
        object.insert(kAnswer, 1);
    object.insert(kCommand, static_cast<int>(command));
    object.insert(kFrom, from);
    if (hasParams())
        object.insert(kParams, params);
    object.insert(kTo, to);
    return object;
}

QByteArray LinkMessage::toText() const {
    return QJsonDocument(toObject()).toJson();
}

std::optional<LinkMessage> LinkMessage::fromText(const QByteArray& text) {
    const QJsonObject object = QJsonDocument::fromJson(text).object();
    // Broken JSON, or an array, yields an empty object and so ends here too.
    if (!object.contains(kFrom) || !object.contains(kTo) || !object.contains(kCommand))
        return std::nullopt;
    // Missing params come out as Undefined, which hasParams() tells apart from a null that was
    // sent.
    return LinkMessage{object.value(kFrom).toString(), object.value(kTo).toString(),
                       static_cast<Command>(object.value(kCommand).toInt()), object.value(kParams),
                       object.value(kAnswer).toInt() == 1};
}

QJsonObject idMapToParams(const QMap<int, int>& oldToNew) {
    QStringList oldIds;
    QStringList newIds;
    for (auto it = oldToNew.cbegin(); it != oldToNew.cend(); ++it) {
        oldIds << QString::number(it.key());
        newIds << QString::number(it.value());
    }
    // The map {3: 7, 5: 9} becomes "3;5" and "7;9"; equal positions make a pair.
    return {{"idArray", oldIds.join(';')}, {"valueArray", newIds.join(';')}};
}

QMap<int, int> idMapFromParams(const QJsonObject& params) {
    const auto listOf = [&](const char* key) {
        const QString text = params.value(key).toString();
        // Splitting an empty text would give one empty entry, and two of those would read as the
        // pair 0 and 0.
        return text.isEmpty() ? QStringList() : text.split(';');
    };
    const QStringList oldIds = listOf("idArray");
    const QStringList newIds = listOf("valueArray");
    QMap<int, int> oldToNew;
    for (int i = 0; i < oldIds.size() && i < newIds.size(); ++i)
        oldToNew.insert(oldIds[i].toInt(), newIds[i].toInt());
    return oldToNew;
}

} // namespace tessarine
