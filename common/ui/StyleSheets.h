#pragma once

// The looks of the editors: the ".qss" files in the "qss" folder of the system folder.

#include <QStringList>

namespace tessarine {

/// The built-in look.
inline constexpr char kNoStyleSheet[] = "none";

/// "none", then the names of the sheets.
[[nodiscard]] QStringList styleSheetNames();

/// Dresses the whole application. A sheet that cannot be read removes every style. Addresses that begin with
/// "system/" are looked up in the system folder, other relative ones in the program's folder.
void applyStyleSheet(const QString& name);

} // namespace tessarine
