#include "export/assets/state/MissingFiles.h"

#include "project/model/Messages.h"

#include <QDebug>

namespace tessarine::exporting {

QString missingFilesText(const QStringList& files) {
    return QObject::tr("The project names files that it does not hold. The build lacks them, too:") + '\n' +
           files.join('\n');
}

void warnOfMissing(ExportReporter& reporter, const QStringList& files) {
    if (files.isEmpty())
        return;
    const QString text = missingFilesText(files);
    reporter.logReport(ReportLevel::Warning, text);
    if (reporter.host().skipsErrors())
        qWarning().noquote() << text;
    else
        reporter.host().prompts().warn(level::message(level::Message::Warning), text);
}

} // namespace tessarine::exporting
