#include "textcomposer/base/exchange/TextChange.h"

#include "textcomposer/base/Errors.h"

#include <QRegularExpression>

#include <algorithm>
#include <iterator>

namespace tessarine::texts {

namespace {

/// Puts the parts of a date in the order of their weight. Empty for what is no date. Spreadsheets write it anew as is
/// customary where they are used; of a day and a month between slashes, the smaller number counts as the month, which
/// gives the earlier date.
QString sortable(const QString& date) {
    static const QString time = R"(,? (?<hour>\d\d?):(?<minute>\d\d)(?::(?<second>\d\d))?(?: (?<half>[AP])M)?$)";
    static const QRegularExpression forms[] = {
        QRegularExpression(R"(^(?<day>\d\d?)\.(?<month>\d\d?)\.(?:\d\d)?(?<year>\d\d))" + time),
        QRegularExpression(R"(^(?:\d\d)?(?<year>\d\d)-(?<month>\d\d?)-(?<day>\d\d?))" + time),
        QRegularExpression(R"(^(?<month>\d\d?)/(?<day>\d\d?)/(?:\d\d)?(?<year>\d\d))" + time)};
    for (const QRegularExpression& form : forms) {
        const QRegularExpressionMatch parts = form.match(date);
        if (!parts.hasMatch())
            continue;
        const auto part = [&](const char* name) { return parts.captured(name).toInt(); };
        const bool isOrdered = &form != std::end(forms) - 1;
        const int month = isOrdered ? part("month") : std::min(part("month"), part("day"));
        const int day = isOrdered ? part("day") : std::max(part("month"), part("day"));
        const QString half = parts.captured("half");
        const int hour = half.isEmpty() ? part("hour") : part("hour") % 12 + (half == "P" ? 12 : 0);
        const int second = parts.captured("second").isEmpty() ? 59 : part("second");
        QString text;
        for (const int number : {part("year"), month, day, hour, part("minute"), second})
            text += QString("%1").arg(number, 2, 10, QChar('0'));
        return text;
    }
    return {};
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
