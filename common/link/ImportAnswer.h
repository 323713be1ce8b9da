#pragma once

#include <QJsonObject>
#include <QMap>

#include <optional>

namespace tessarine {

/// What an editor answers to an import. A failed one says so, since ids that are not listed are taken to be unchanged.
[[nodiscard]] QJsonObject importAnswer(const QMap<int, int>& oldToNew, bool succeeded);
/// Nothing when the import has failed.
[[nodiscard]] std::optional<QMap<int, int>> importedIds(const QJsonObject& answer);

} // namespace tessarine
