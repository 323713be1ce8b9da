#include "common/environment/Scripts.h"

namespace tessarine {

const char kProgramSuffix[] = "";
const char kScriptSuffix[] = ".sh";

QByteArray scriptThatStarts(const QString& program) {
    return QString("#!/bin/sh\necho \"$@\"\nexec '%1' \"$@\"\n").arg(QString(program).replace('\'', "'\\''")).toUtf8();
}

QString pythonInterpreter() {
    return "python3";
}

} // namespace tessarine
