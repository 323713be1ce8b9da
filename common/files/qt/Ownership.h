#pragma once

// Whose a file is, on a machine with several accounts. Windows keeps accounts apart by folders, and there every file
// counts as this user's.

#include <QFileInfo>

namespace tessarine {

[[nodiscard]] bool belongsToThisUser(const QFileInfo& file);
/// Whether nobody but this user and root could have written the file, or put it where it is.
[[nodiscard]] bool onlyThisUserWrites(const QFileInfo& file);
/// Tells this account's files from the others' by name.
[[nodiscard]] QString accountTag();

} // namespace tessarine
