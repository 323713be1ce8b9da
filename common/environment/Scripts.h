#pragma once

#include <QtGlobal>

namespace tessarine {

/// What ends the name of a script that this system's shell runs.
#ifdef Q_OS_WIN
inline constexpr char kScriptSuffix[] = ".cmd";
#else
inline constexpr char kScriptSuffix[] = ".sh";
#endif

} // namespace tessarine
