#pragma once

#include "common/files/Result.h"

#include <QDateTime>
#include <QHash>
#include <QString>

namespace tessarine {

/// Where backups go. The numbers are those of the editors' settings.
enum class BackupMode { BesideFile = 0, TemporaryFolder = 1, ChosenFolder = 2 };

struct BackupPolicy {
    BackupMode mode = BackupMode::BesideFile;
    /// The folder of `BackupMode::ChosenFolder`.
    QString chosenFolder;
    /// The folder made inside the chosen folder or this account's part of the temporary one, such as the project's
    /// name.
    QString subFolder;
};

/// Copies files before they are overwritten, and remembers the newest copy of each.
class Backups {
public:
    /// Gives the path of the copy: "<path>.bak", or "<name>_yyyyMMddhhmmss.<suffix>.bak" in the backup folder.
    /// A file that does not exist needs no copy and gives an empty path. In the temporary folder, the newest copies of
    /// each file stay, and those of the last days. While that is full, the copy goes beside its file.
    Result<QString> createBakFile(const QString& path, const BackupPolicy& policy,
                                  const QDateTime& now = QDateTime::currentDateTime());

    /// Puts the newest copy of `path` back. Fails when none was made; a copy that is gone leaves the file as it is.
    Status restoreBakFile(const QString& path) const;

    /// Empty when no copy of `path` was made.
    [[nodiscard]] QString newestBackupOf(const QString& path) const;

private:
    /// Removes the old copies, once a day.
    void tidy(const QString& folder, const QDateTime& now);

    QHash<QString, QString> m_newest;
    QHash<QString, QDate> m_tidied;
};

} // namespace tessarine
