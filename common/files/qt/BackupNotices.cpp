/*
 * Turns the outcome of each backup into at most one waiting notice per place, which `take` hands
 * over and clears.
 */
#include "common/files/qt/BackupNotices.h"

#include "common/files/qt/QtFiles.h"

#include <QStringList>

namespace tessarine {

void BackupNotices::note(const QString& path, const BackupPolicy& policy, const Result<QString>& backup) {
    QString place = path;
    QString notice;
    if (!backup) {
        notice = "There is no backup of the former version of\n" + path + '\n' + reasonOf(backup);
    } else if (policy.mode == BackupMode::ChosenFolder && !backup->isEmpty()) {
        // The folder becomes the key, so ten files that miss the same folder give one notice.
        place = policy.chosenFolder;
        if (place.isEmpty() || !isWithinFolder(place, *backup)) {
            const Status usable = makeFolder(place);
            notice = "Backups are kept beside their files, as the folder for them cannot be used:\n" + place + '\n' +
                     (usable ? "Its disk is nearly full." : reasonOf(usable));
        }
    }
    if (notice.isEmpty()) {
        // Success forgets the trouble and drops a notice not yet taken, so a later failure is told
        // anew.
        m_known.remove(place);
        m_notices.remove(place);
    } else if (!m_known.contains(place)) {
        m_known << place;
        m_notices.insert(place, notice);
    }
}

QString BackupNotices::take() {
    // `m_known` stays filled, which keeps the same trouble from being told again.
    return QStringList(std::exchange(m_notices, {}).values()).join("\n\n");
}

} // namespace tessarine
