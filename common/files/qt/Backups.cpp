#include "common/files/qt/Backups.h"

#include "common/files/Drafts.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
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

/// For less than this, LevelComposer asks before it saves.
constexpr std::uintmax_t kLittleFreeSpace = 50 * 1024 * 1024;

bool isNearlyFull(const std::filesystem::path& folder) {
    std::error_code error;
    const std::filesystem::space_info disk = std::filesystem::space(folder, error);
    return !error && disk.available < kLittleFreeSpace;
}

/// Gives the file a second name, which takes no room. That name keeps the content, since every save makes a new file.
bool linkOver(const std::filesystem::path& file, const std::filesystem::path& name) {
    using std::filesystem::perms;
    const std::filesystem::file_status present = statusAt(name);
    const perms writers = present.permissions() & (perms::owner_write | perms::group_write | perms::others_write);
    // A rename would get past the write protection that somebody put on the file.
    const Result<HeldFolder> held = HeldFolder::of("write", name);
    if (!held || (exists(present) && writers == perms::none))
        return false;
    const std::filesystem::path draft = held->entry().parent_path() / draftBeside(name).filename();
    if (!linkFile(fromPath(resolvedPath(file)), fromPath(draft)))
        return false;
    const std::error_code error = replaceEntry(draft, held->entry());
    // It also stays when both names were already those of one file.
    std::error_code ignored;
    removeEntry(draft, ignored);
    return !error;
}

/// No backup may take the room that the save needs.
Status copyOrLink(const QString& source, const QString& target, Durability durability) {
    const auto copy = [&] { return copyFile(source, target, IfExists::Replace, durability); };
    if (!isNearlyFull(toPath(target).parent_path()) && copy())
        return {};
    return linkOver(toPath(source), toPath(target)) ? Status() : copy();
}

} // namespace

Result<QString> Backups::createBakFile(const QString& path, const BackupPolicy& policy, const QDateTime& now) {
    // A link that leads out of the project is replaced, and what it names is not the project's to copy.
    if (!QFileInfo::exists(path) || isLedOutside(toPath(path)))
        return QString();
    const Result<QString> backup = backupPath(QFileInfo(path), policy, now);
    if (backup && policy.mode == BackupMode::TemporaryFolder)
        tidy(QFileInfo(*backup).path(), now);
    if (policy.mode != BackupMode::BesideFile) {
        // Beside its file there is only one copy. Nobody's save has to wait until there is room for more.
        if (!backup || isNearlyFull(toPath(*backup).parent_path()) ||
            !copyFile(path, *backup, IfExists::Replace, Durability::Derived))
            return createBakFile(path, {}, now);
    } else if (const Status copied = copyOrLink(path, *backup, Durability::Derived); !copied) {
        return copied.failure();
    }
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
    return copyOrLink(backup, path, Durability::Precious);
}

QString Backups::newestBackupOf(const QString& path) const {
    return m_newest.value(keyOf(path));
}

} // namespace tessarine
