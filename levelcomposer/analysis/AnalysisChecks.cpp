/*
 * Turns the checks into the flags text of a log and back, and into stored settings and back. Each
 * conversion walks kAnalysisFlags, so a flag added to that table is covered without a change here.
 */
#include "levelcomposer/analysis/AnalysisChecks.h"

#include "common/environment/SettingsKeys.h"

#include <QStringList>

namespace tessarine::level {

QString AnalysisChecks::flagsText() const {
    QStringList parts;
    for (const AnalysisFlag& flag : kAnalysisFlags)
        parts << QString("%1=%2").arg(flag.name, this->*flag.member ? "1" : "0");
    return parts.join(';');
}

AnalysisChecks AnalysisChecks::fromFlagsText(const QString& text) {
    AnalysisChecks checks;
    for (const QString& part : text.split(';')) {
        // "checkBoxMachines=1" gives a name and a value. An empty part matches no name, and a
        // missing value reads as 0, which is off.
        const QStringList pieces = part.split('=', Qt::SkipEmptyParts);
        for (const AnalysisFlag& flag : kAnalysisFlags) {
            if (pieces.value(0) == flag.name)
                checks.*flag.member = pieces.value(1).toInt() == 1;
        }
    }
    return checks;
}

AnalysisChecks AnalysisChecks::readAnalyserOptions(const QSettings& store) {
    // Starting from all() also settles selectedObjectsInfo: it has no key, so it stays off.
    AnalysisChecks checks = all();
    for (const AnalysisFlag& flag : kAnalysisFlags) {
        if (flag.settingsKey)
            ReadSetting{store}(flag.settingsKey, checks.*flag.member);
    }
    return checks;
}

void AnalysisChecks::writeAnalyserOptions(QSettings& store) const {
    for (const AnalysisFlag& flag : kAnalysisFlags) {
        if (flag.settingsKey)
            store.setValue(flag.settingsKey, this->*flag.member);
    }
}

} // namespace tessarine::level
