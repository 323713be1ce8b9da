#include "common/environment/Scripts.h"

#include "common/environment/Folders.h"

#include <QDir>

namespace tessarine {

const char kProgramSuffix[] = ".exe";
const char kScriptSuffix[] = ".cmd";

QByteArray scriptThatStarts(const QString& program) {
    // The shell reads the script in the user's old code page unless it is told otherwise, and "%" begins a variable.
    return QString("@chcp 65001 >nul\r\n@echo %*\r\n@\"%1\" %*\r\n")
        .arg(QDir::toNativeSeparators(program).replace('%', "%%"))
        .toUtf8();
}

QString pythonInterpreter() {
    return systemDir() + "scripts/Python27/python.exe";
}

} // namespace tessarine
