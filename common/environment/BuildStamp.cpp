/*
 * Formats the commit's time in English whatever the user's locale; the quoted day is padded with a
 * space to two places.
 */
#include "common/environment/BuildStamp.h"

#include <QDateTime>
#include <QLocale>

namespace tessarine {

QString buildStamp() {
    const QDateTime time = QDateTime::fromSecsSinceEpoch(TESSARINE_BUILD_TIME, Qt::UTC);
    const QString day = QString::number(time.date().day()).rightJustified(2);
    return QLocale::c().toString(time, "ddd MMM '" + day + "' hh:mm:ss yyyy");
}

} // namespace tessarine
