/*
 * Decides where the hub listens, whose messages it passes on and which programs it starts.
 * permittedCall looks at the asker's account, the build suffix, the arguments and then the file
 * itself, and the first check that fails ends it with a reason. No decision is remembered, so
 * every request is judged anew.
 */
#include "editorhub/server/Trust.h"

#include "common/files/qt/Ownership.h"
#include "common/files/qt/QtFiles.h"
#include "common/link/ServerOptions.h"

#include <QFileInfo>
#include <QJsonArray>
#include <QRegularExpression>

namespace tessarine::hub::trust {

namespace {

/// Qt takes options of its own from any command line, and some of them load libraries.
bool isOption(const QString& argument) {
    // The whole argument has to be a number: -5 and -0.25 pass as values, while -5x, -style and a
    // lone "-" count as options.
    static const QRegularExpression negativeNumber(QRegularExpression::anchoredPattern(R"(-\d+(\.\d+)?)"));
    return argument.startsWith('-') && !negativeNumber.match(argument).hasMatch();
}

Result<QString> permittedProgram(const QString& folder, const QString& fileName) {
    if (QFileInfo(folder).canonicalFilePath() == QFileInfo(programFolder()).canonicalFilePath())
        return QString(programFolder() + '/' + fileName);
    // Links are followed here and now. One of the right name could lead to a shell, which belongs to root.
    const QFileInfo file(QFileInfo(folder + '/' + fileName).canonicalFilePath());
    // The name is compared after links are resolved, so a link passes only if its target bears the
    // same name.
    if (!file.isFile() || file.fileName() != fileName)
        return failure(QString("there is no %1 in %2").arg(fileName, folder));
    if (!onlyThisUserWrites(file))
        return failure("others may have written " + file.filePath());
    return file.filePath();
}

} // namespace

QList<QHostAddress> listenAddresses(const QString& hubHost) {
    if (!isLoopback(hubHost))
        return {QHostAddress::Any};
    const QHostAddress named(hubHost);
    if (named.isNull() || named == QHostAddress::LocalHost)
        return {QHostAddress::LocalHost};
    return {QHostAddress::LocalHost, named};
}

bool mayForward(const LinkMessage& message, bool senderIsExport) {
    return message.from != peer::kHub && (message.from != peer::kExport || senderIsExport);
}

Result<ProcessCall> permittedCall(const StartRequest& request) {
    if (!request.fromThisAccount)
        return failure("the request comes from another machine or another user");
    if (request.buildSuffix.contains('/') || request.buildSuffix.contains('\\'))
        return failure("the build suffix leads out of the folder");
    // A missing or malformed "args" gives an empty list, and an element that is not a string
    // becomes an empty argument.
    QStringList arguments;
    for (const auto& argument : request.params["args"].toArray())
        arguments << argument.toString();
    if (const auto option = std::ranges::find_if(arguments, isOption); option != arguments.end())
        return failure(QString("the argument %1 is an option").arg(*option));
    const Result<QString> program =
        permittedProgram(request.params["path"].toString(), programFileName(request.program, request.buildSuffix));
    if (!program)
        return program.failure();
    return ProcessCall{*program, arguments};
}

} // namespace tessarine::hub::trust
