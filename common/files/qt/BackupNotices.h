#pragma once

#include "common/files/qt/Backups.h"

#include <QMap>
#include <QSet>

namespace tessarine {

/// What the user is to know about the backups of a save that went well: that there is none, or not in the folder that
/// he has chosen. He is told once, and again when it has worked in between.
class BackupNotices {
public:
    /// `backup` is what `Backups::createBakFile` has given.
    void note(const QString& path, const BackupPolicy& policy, const Result<QString>& backup);
    /// Empty when there is nothing new to tell.
    [[nodiscard]] QString take();

private:
    /// By the file, or by the folder for backups.
    QMap<QString, QString> m_notices;
    QSet<QString> m_known;
};

} // namespace tessarine
