/*
 * Turns lists of file names into warnings on the reporter, with a sentence of explanation first
 * and then one name to a line. An empty list gives no warning, so a caller can pass on whatever it
 * has gathered. Nothing is returned, and the lists are neither sorted nor freed of duplicates.
 */
#include "export/assets/state/MissingFiles.h"

#include <QObject>

namespace tessarine::exporting {

void warnOfMissing(ExportReporter& reporter, const QStringList& files) {
    if (!files.isEmpty())
        reporter.warn(QObject::tr("The project names files that it does not hold. The build lacks them, too:") + '\n' +
                      files.join('\n'));
}

void warnOfDamaged(ExportReporter& reporter, const QStringList& files) {
    if (!files.isEmpty())
        reporter.warn(QObject::tr("The game cannot use these files of the project. The build has them as they are:") +
                      '\n' + files.join('\n'));
}

void warnOfNewSizes(ExportReporter& reporter, const QStringList& files) {
    if (!files.isEmpty())
        reporter.warn(QObject::tr("These pictures have another size than AssetComposer has noted. The game may show "
                                  "them cut or out of place until the project is opened there:") +
                      '\n' + files.join('\n'));
}

} // namespace tessarine::exporting
