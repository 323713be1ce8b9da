/*
 * Builds the shell script that starts a program, and hands a process its arguments unchanged.
 */
#include "common/environment/Scripts.h"

#include <QProcess>

namespace tessarine {

const char kProgramSuffix[] = "";
const char kScriptSuffix[] = ".sh";
const char kViewerScript[] = "start_viewer.sh";

QByteArray scriptThatStarts(const QString& program) {
    // A path with "it's" in it becomes "it'\''s", which keeps the quoted text whole.
    return QString("#!/bin/sh\necho \"$@\"\nexec '%1' \"$@\"\n").arg(QString(program).replace('\'', "'\\''")).toUtf8();
}

void setArguments(QProcess& process, const ProcessCall& call) {
    process.setArguments(call.arguments);
}

QString pythonInterpreter() {
    return "python3";
}

} // namespace tessarine
