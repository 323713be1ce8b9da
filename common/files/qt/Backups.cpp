#include "common/files/qt/Backups.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/Ownership.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/Stamps.h"

#include <QDir>
#include <QFileInfo>
#include <QMap>
#include <QRegularExpression>

namespace tessarine {

namespace {

constexpr char kTimeFormat[] = "yyyyMMddhhmmss";

QString keyOf(const QString& path) {
    return QDir::cleanPath(QFileInfo(path).absoluteFilePath());
}

/// This account's own place in the temporary folder, which all accounts share and can look into.
Result<QString> privateTemporaryFolder() {
    constexpr int kNamesTried = 100;
    const QString stem = QDir::tempPath() + "/tessarine-backups-" + accountTag();
    // Somebody else may have taken the name, by chance or to read along.
    for (int attempt = 0; attempt < kNamesTried; ++attempt) {
        const QString folder = attempt == 0 ? stem : QString(stem + '-' + QString::number(attempt));
        QDir().mkdir(folder);
        const QFileInfo made(folder);
        if (entryKind(toPath(folder)) == EntryKind::Folder && belongsToThisUser(made) &&
            QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner))
            return folder;
    }
    return failure("Cannot create " + stem);
}

Result<QString> backupFolder(const BackupPolicy& policy) {
    const bool temporary = policy.mode == BackupMode::TemporaryFolder;
    if (!temporary && (policy.mode != BackupMode::ChosenFolder || policy.chosenFolder.isEmpty()))
        return Failure{"No backup folder is set"};
    const Result<QString> parent = temporary ? privateTemporaryFolder() : Result<QString>(policy.chosenFolder);
    if (!parent)
        return parent;
    const QString folder = containedPath(*parent, policy.subFolder).value_or(*parent);
    if (const Status made = makeFolder(folder); !made)
        return failure("The folder for backups cannot be used: " + reasonOf(made));
    return folder;
}

Result<QString> backupPath(const QFileInfo& file, const BackupPolicy& policy, const QDateTime& now) {
    if (policy.mode == BackupMode::BesideFile)
        return QString(file.filePath() + ".bak");

    const Result<QString> folder = backupFolder(policy);
    if (!folder)
        return folder;
    const QString stem = *folder + '/' + file.completeBaseName() + '_' + stampOf(now, kTimeFormat);
    const QString ending = '.' + file.completeSuffix() + ".bak";
    QString path = stem + ending;
    for (int counter = 1; QFileInfo::exists(path); ++counter)
        path = stem + '_' + QString::number(counter) + ending;
    return path;
}

} // namespace

Result<QString> Backups::createBakFile(const QString& path, const BackupPolicy& policy, const QDateTime& now) {
    // A link that leads out of the project is replaced, and what it names is not the project's to copy.
    if (!QFileInfo::exists(path) || isLedOutside(toPath(path)))
        return QString();
    const bool temporary = policy.mode == BackupMode::TemporaryFolder;
    const Result<QString> backup = backupPath(QFileInfo(path), policy, now);
    if (backup && temporary)
        tidy(QFileInfo(*backup).path(), now);
    const Status copied =
        backup ? copyFile(path, *backup, IfExists::Replace, Durability::Derived) : Status(backup.failure());
    if (!copied)
        return temporary ? createBakFile(path, {}, now) : copied.failure();
    m_newest.insert(keyOf(path), *backup);
    return backup;
}

void Backups::tidy(const QString& folder, const QDateTime& now) {
    constexpr int kDaysKept = 3;
    // The layouts have files of the same names. They are mostly saved together.
    constexpr int kSecondsTogether = 60;
    if (std::exchange(m_tidied[folder], now.date()) == now.date())
        return;
    static const QRegularExpression kDated("^(.*)_(\\d{14})(_\\d+)?(\\..*)$");
    QMap<QString, QMultiMap<QDateTime, QString>> copies;
    for (const QString& name : QDir(folder).entryList({"*.bak"}, QDir::Files)) {
        if (const QRegularExpressionMatch parts = kDated.match(name); parts.hasMatch())
            copies[parts.captured(1) + parts.captured(4)].insert(
                QLocale::c().toDateTime(parts.captured(2), kTimeFormat), name);
    }
    for (const QMultiMap<QDateTime, QString>& ofOneName : std::as_const(copies)) {
        const QDateTime oldestKept = std::min(now.addDays(-kDaysKept), ofOneName.lastKey().addSecs(-kSecondsTogether));
        for (auto copy = ofOneName.cbegin(); copy != ofOneName.cend() && copy.key() < oldestKept; ++copy)
            removeFile(folder + '/' + *copy);
    }
}

Status Backups::restoreBakFile(const QString& path) const {
    if (path.isEmpty())
        return {};
    const QString backup = newestBackupOf(path);
    if (backup.isEmpty())
        return failure("There is no backup of " + path);
    if (!QFileInfo::exists(backup))
        return {};
    return copyFile(backup, path, IfExists::Replace);
}

QString Backups::newestBackupOf(const QString& path) const {
    return m_newest.value(keyOf(path));
}

} // namespace tessarine
