#include "common/environment/Scripts.h"

#include "common/environment/Folders.h"

#include <QDir>
#include <QFileInfo>
#include <QProcess>

namespace tessarine {

const char kProgramSuffix[] = ".exe";
const char kScriptSuffix[] = ".cmd";

QByteArray scriptThatStarts(const QString& program) {
    // The shell reads the script in the user's old code page unless it is told otherwise, and "%" begins a variable.
    return QString("@chcp 65001 >nul\r\n@echo %*\r\n@\"%1\" %*\r\n")
        .arg(QDir::toNativeSeparators(program).replace('%', "%%"))
        .toUtf8();
}

void setArguments(QProcess& process, const ProcessCall& call) {
    const QString suffix = QFileInfo(call.program).suffix().toLower();
    if (suffix != "cmd" && suffix != "bat")
        return process.setArguments(call.arguments);
    // Outside of quotes the shell that runs a script would take "&" in a folder's name for the end of the command.
    QString text;
    for (const QString& argument : call.arguments)
        text += " \"" + QString(argument).remove('"') + '"';
    process.setNativeArguments(text);
}

QString pythonInterpreter() {
    return systemDir() + "scripts/Python27/python.exe";
}

} // namespace tessarine
