#include "textcomposer/base/exchange/TextChange.h"

#include "textcomposer/base/Errors.h"

#include <QRegularExpression>

namespace tessarine::texts {

namespace {

/// Puts the parts of a date in the order of their weight. Empty for what is no date.
QString sortable(const QString& date) {
    static const QRegularExpression form(R"(^(\d\d)\.(\d\d)\.(?:\d\d)?(\d\d) (\d\d?):(\d\d)(?::(\d\d))?$)");
    const QRegularExpressionMatch parts = form.match(date);
    if (!parts.hasMatch())
        return {};
    const QString seconds = parts.captured(6).isEmpty() ? "59" : parts.captured(6);
    return parts.captured(3) + parts.captured(2) + parts.captured(1) + parts.captured(4).rightJustified(2, '0') +
           parts.captured(5) + seconds;
}

/// Names the texts that are newer here. False when the user gives up.
bool acceptOlderTexts(const std::vector<TextChange>& changes, Prompts& prompts) {
    QStringList newer;
    for (const TextChange& change : changes) {
        if (change.replacesNewer)
            newer << QString("%1 (%2)").arg(change.record->name(), languageCodes()[change.language]);
    }
    const QString flaw =
        QObject::tr("These texts have been changed here since the file was written, and would be replaced:\n%1");
    return newer.isEmpty() || continueImport(prompts, flaw.arg(newer.join('\n')));
}

} // namespace

bool isLater(const QString& date, const QString& other) {
    const QString earliest = sortable(other);
    return !earliest.isEmpty() && sortable(date) > earliest;
}

bool applyChanges(std::vector<TextChange> changes, Prompts& prompts) {
    if (!acceptOlderTexts(changes, prompts))
        return false;
    for (TextChange& change : changes) {
        change.texts.unknown.children.clear();
        change.record->languages[change.language] = std::move(change.texts);
    }
    return true;
}

} // namespace tessarine::texts
