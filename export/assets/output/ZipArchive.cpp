/*
 * Writes a zip archive with JlCompress and turns its yes or no into a Status.
 */
#include "export/assets/output/ZipArchive.h"

#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QFile>
#include <quazip5/JlCompress.h>

namespace tessarine::exporting {

Status writeZip(const QString& archive, const QStringList& files) {
    if (JlCompress::compressFiles(archive, files))
        return {};
    // Whatever a failed run has left must not pass for a finished archive.
    removeFile(archive);
    return failure("Cannot write the archive " + archive);
}

} // namespace tessarine::exporting
