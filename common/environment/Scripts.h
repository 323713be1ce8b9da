#pragma once

// How this system names its programs, and what its shell runs.

#include <QByteArray>
#include <QString>

namespace tessarine {

/// What ends the name of a program; empty where nothing does.
extern const char kProgramSuffix[];
/// What ends the name of a script.
extern const char kScriptSuffix[];

/// The text of a script that shows its arguments and hands them to a program.
[[nodiscard]] QByteArray scriptThatStarts(const QString& program);

[[nodiscard]] QString pythonInterpreter();

} // namespace tessarine
