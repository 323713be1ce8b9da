#pragma once

#include "common/files/Result.h"

#include <QSet>
#include <QString>

namespace tessarine {

/// What is known to be used of a game's art or texts.
struct UsedIds {
    QSet<int> ids;
    /// Whether that is all, or why more may be in use.
    Status complete = {};
};

/// Whether another game may use what lies at `path`, as a copy goes on with the art and texts of the first: it is not
/// in this game's folder, there is a project beside or above it that is not this game's, or one in a folder beside the
/// game's or directly in that names it.
[[nodiscard]] bool mayServeOtherGames(const QString& gameFolder, const QString& path);

} // namespace tessarine
