/*
 * Finds out who the user is from the first line of a small settings file and the login name in the
 * environment. Each failure on the way returns an empty UserManager, for which isLoaded is false.
 */
#include "project/settings/UserManager.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/XmlDocuments.h"
#include "common/files/qt/OldText.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>

namespace tessarine::level {

UserManager UserManager::loadUserSets(const QString& systemFolder, Prompts& prompts, const QString& buildSuffix) {
    const QString path = preferSuffixedFile(systemFolder + "User.sets", buildSuffix);
    if (!checkFileExists(path, prompts))
        return {};
    const Result<QByteArray> text = readFile(path);
    if (!text) {
        warnFileNotOpen(path, prompts);
        writeLog(kFailureLogLevel,
                 "UserManager::loadUserSets " + QObject::tr("File %1 not open!").arg(QFileInfo(path).fileName()));
        return {};
    }
    // "anna=7" gives the two parts needed; "anna=" gives one and "a=b=c" three, and both count as
    // not loaded.
    const QStringList parts = oldText(text->split('\n').first()).trimmed().split('=', Qt::SkipEmptyParts);
    if (parts.size() != 2)
        return {};

    QString login = qEnvironmentVariable("USERNAME");
    if (login.isEmpty())
        login = qEnvironmentVariable("USER");
    // With the login "sam", the id "7" becomes "7_sam".
    return {parts[0], login.isEmpty() ? parts[1] : QString(parts[1] + '_' + login)};
}

QString UserManager::getUserInfoFileName() const {
    // Login names of a domain hold a backslash.
    return QString("%1_%2.user").arg(m_userName, m_userId).replace('/', '_').replace('\\', '_');
}

} // namespace tessarine::level
