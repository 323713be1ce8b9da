/*
 * Carries the outcome of an import in one JSON object, the id map beside a failure mark.
 */
#include "common/link/ImportAnswer.h"

#include "common/link/LinkMessage.h"

namespace tessarine {

namespace {

const QLatin1String kFailed("failed");

} // namespace

QJsonObject importAnswer(const QMap<int, int>& oldToNew, bool succeeded) {
    QJsonObject answer = idMapToParams(oldToNew);
    if (!succeeded)
        answer.insert(kFailed, true);
    return answer;
}

std::optional<QMap<int, int>> importedIds(const QJsonObject& answer) {
    // A missing mark reads as false, so an answer without it counts as a success.
    return answer.value(kFailed).toBool() ? std::nullopt : std::optional(idMapFromParams(answer));
}

} // namespace tessarine
