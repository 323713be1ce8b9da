#pragma once

#include <QString>

namespace tessarine {

/// Whether another game may use what lies at `path`, as a copy goes on with the art and texts of the first: it is not
/// in this game's folder, or there is a project beside or above it that is not this game's.
[[nodiscard]] bool mayServeOtherGames(const QString& gameFolder, const QString& path);

} // namespace tessarine
