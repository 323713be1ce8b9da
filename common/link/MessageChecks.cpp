/*
 * Tests a message's sender against its command, and reads id lists from text or JSON without
 * letting malformed input pass for ids or for an empty list.
 */
#include "common/link/MessageChecks.h"

#include <QJsonArray>

namespace tessarine {

bool comesFromItsSender(const LinkMessage& message) {
    switch (message.command) {
    case Command::StopEditor:
    case Command::Register:
    case Command::RegisterFailed:
    case Command::ReadMode:
        return message.from == peer::kHub;
    case Command::EndExport:
        return message.from == peer::kExport;
    case Command::FollowProject:
        return message.from == peer::kLevelComposer;
    default:
        return true;
    }
}

QList<int> idsOfList(const QString& list) {
    QList<int> ids;
    for (const QString& entry : list.split(',')) {
        bool isNumber = false;
        // A failed conversion also returns 0, so the flag decides, not the value: "4,,x,7" gives 4
        // and 7.
        if (const int id = entry.toInt(&isNumber); isNumber)
            ids << id;
    }
    return ids;
}

std::optional<QList<int>> usedIdsOf(const QJsonValue& params) {
    if (!params.isArray())
        return std::nullopt;
    QList<int> ids;
    for (const QVariant& id : params.toArray().toVariantList())
        ids << id.toInt();
    return ids;
}

} // namespace tessarine
