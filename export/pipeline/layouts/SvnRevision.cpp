/*
 * Reads a file's last changed revision from the SQLite records at the root of its Subversion
 * working copy. It climbs from the file's folder to the nearest one with records and looks up the
 * file's path relative to that. Whatever goes wrong on the way gives an empty text.
 */
#include "export/pipeline/layouts/SvnRevision.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/sqlite/Database.h"

#include <QDir>

namespace tessarine::exporting {

namespace {

constexpr char kRecords[] = "/.svn/wc.db";

/// Empty when there is none.
QString workingCopyOf(const QString& file) {
    QDir folder = QFileInfo(file).dir();
    while (!QFileInfo(folder.path() + kRecords).isFile()) {
        // Fails at the root of the disk, which ends the climb.
        if (!folder.cdUp())
            return {};
    }
    return folder.path();
}

} // namespace

QString svnRevisionOf(const QString& file) {
    const QString path = QFileInfo(file).canonicalFilePath();
    const QString folder = path.isEmpty() ? QString() : workingCopyOf(path);
    const QString records = folder + kRecords;
    // The folder is already canonical, so the two paths differ when ".svn" or "wc.db" is itself a
    // link, and such records are not read.
    if (folder.isEmpty() || QFileInfo(records).canonicalFilePath() != records)
        return {};
    auto database = sql::Database::open(toPath(records), sql::Database::Mode::ReadOnly);
    auto query = database ? database->prepare("SELECT changed_revision FROM nodes WHERE local_relpath = ? AND "
                                              "op_depth = 0 AND changed_revision IS NOT NULL")
                          : Result<sql::Statement>(database.failure());
    if (!query || !query->bind(QDir(folder).relativeFilePath(path).toStdString()).next())
        return {};
    return QString::number(query->integer(0));
}

} // namespace tessarine::exporting
