#include "common/environment/Scripts.h"

#include "common/environment/Folders.h"

#include <QDir>
#include <QFileInfo>
#include <QProcess>

#include <qt_windows.h>

namespace tessarine {

const char kProgramSuffix[] = ".exe";
const char kScriptSuffix[] = ".cmd";
const char kViewerScript[] = "start_viewer.bat";

QByteArray scriptThatStarts(const QString& program) {
    // The shell reads the script in the user's old code page unless it is told otherwise, and "%" begins a variable.
    return QString("@chcp 65001 >nul\r\n@echo %*\r\nstart \"\" \"%1\" %*\r\npause")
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
    // What it writes, and asks, would else be seen by nobody.
    process.setCreateProcessArgumentsModifier([](QProcess::CreateProcessArguments* call) {
        call->flags = (call->flags & ~CREATE_NO_WINDOW) | CREATE_NEW_CONSOLE;
        call->startupInfo->dwFlags &= ~STARTF_USESTDHANDLES;
    });
}

QString pythonInterpreter() {
    return systemDir() + "scripts/Python27/python.exe";
}

} // namespace tessarine
