#pragma once

// How this system names its programs, and what its shell runs.

#include "common/environment/ProcessStarter.h"

#include <QByteArray>

class QProcess;

namespace tessarine {

/// What ends the name of a program; empty where nothing does.
extern const char kProgramSuffix[];
/// What ends the name of a script.
extern const char kScriptSuffix[];
/// The script through which LevelComposer can start the Viewer, as a studio that has changed it knows it.
extern const char kViewerScript[];

/// The text of a script that shows its arguments and hands them to a program.
[[nodiscard]] QByteArray scriptThatStarts(const QString& program);

/// Gives a process its arguments such that a script, too, gets them as they are. On Windows it also gets a console.
void setArguments(QProcess& process, const ProcessCall& call);

[[nodiscard]] QString pythonInterpreter();

} // namespace tessarine
