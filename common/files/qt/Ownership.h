#pragma once

// Whose a file is, on a machine with several accounts. Windows keeps accounts apart by folders, and there every file
// counts as this user's.

#include <QFileInfo>

namespace tessarine {

[[nodiscard]] bool belongsToThisUser(const QFileInfo& file);
[[nodiscard]] bool belongsToRoot(const QFileInfo& file);
/// Tells this account's files from the others' by name.
[[nodiscard]] QString accountTag();

} // namespace tessarine
