#pragma once

// What an editor makes sure of before it acts on a message.

#include "common/link/LinkMessage.h"

#include <QList>

namespace tessarine {

/// False for a command that stops, locks or unlocks an editor and does not come from the one peer that may give it.
[[nodiscard]] bool comesFromItsSender(const LinkMessage& message);

/// The numbers of a list with commas, such as the ids of a deletion. An entry that is no number is passed over.
[[nodiscard]] QList<int> idsOfList(const QString& list);

/// The ids that another editor reports as used. Nothing for anything but an array: taken for an empty list, it would
/// have everything deleted.
[[nodiscard]] std::optional<QList<int>> usedIdsOf(const QJsonValue& params);

} // namespace tessarine
