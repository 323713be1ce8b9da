#include "textcomposer/base/exchange/TextChange.h"

#include "textcomposer/base/Errors.h"

#include <QDateTime>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace tessarine::texts {

namespace {

/// The parts of a date in the order of their weight. Empty when there is no such day.
QString sortable(int year, int month, int day, const QTime& time) {
    const QDate date(2000 + year % 100, month, day);
    return date.isValid() ? date.toString("yyMMdd") + time.toString("hhmmss") : QString();
}

/// What a date may mean, as `sortable` writes it. Spreadsheets write it anew as is customary where they are used, or as
/// the number of days since the end of 1899. What it leaves out counts as late.
QStringList readingsOf(const QString& date) {
    static const QRegularExpression number(R"(^(\d{5})(?:[.,](\d+))?$)");
    static const QRegularExpression form(
        R"(^(\d\d?|\d{4})([-/.]) ?(\d\d?)\2 ?(\d\d?|\d{4})\.?)"
        R"((?:(?:,? |T)(?<hour>\d\d?)[:.](?<minute>\d\d)(?:[:.](?<second>\d\d))?(?: (?<half>[AP])M)?)?$)");
    if (const QRegularExpressionMatch days = number.match(date); days.hasMatch()) {
        const QString digits = days.captured(2);
        const double end = ("0." + digits).toDouble() + 0.5 * std::pow(10, -digits.size());
        const int second = digits.isEmpty() ? 86399 : std::min(static_cast<int>(end * 86400 + 0.001), 86399);
        const QDate day = QDate(1899, 12, 30).addDays(days.captured(1).toInt());
        return {sortable(day.year(), day.month(), day.day(), QTime(0, 0).addSecs(second))};
    }
    const QRegularExpressionMatch parts = form.match(date);
    if (!parts.hasMatch())
        return {};
    const auto part = [&](const char* name, int missing) {
        return parts.captured(name).isEmpty() ? missing : parts.captured(name).toInt();
    };
    const QString half = parts.captured("half");
    const int hour = part("hour", 23);
    const QTime time(half.isEmpty() ? hour : hour % 12 + (half == "P" ? 12 : 0), part("minute", 59),
                     part("second", 59));
    const int first = parts.captured(1).toInt();
    const int second = parts.captured(3).toInt();
    const int third = parts.captured(4).toInt();
    const QString sign = parts.captured(2);
    QStringList readings;
    if (first > 99 || (sign == "-" && third <= 99))
        readings << sortable(first, second, third, time);
    if (first <= 99)
        readings << sortable(third, second, first, time);
    if (first <= 99 && sign != ".")
        readings << sortable(third, first, second, time);
    readings.removeAll({});
    return readings;
}

/// Names the texts that are newer here. False when the user gives up.
bool acceptOlderTexts(const std::vector<TextChange>& changes, Prompts& prompts) {
    QStringList newer;
    for (const TextChange& change : changes) {
        if (change.replacesNewer)
            newer << nameOf(change);
    }
    const QString flaw =
        QObject::tr("These texts have been changed or imported here since the file was written, and would be "
                    "replaced:\n%1");
    return newer.isEmpty() || continueImport(prompts, flaw.arg(newer.join('\n')));
}

} // namespace

QString nameOf(const TextChange& change) {
    return QString("%1 (%2)").arg(change.record->name(), languageCodes()[change.language]);
}

bool isSameDate(const QString& date, const QString& other) {
    const QString here = readingsOf(date).value(0);
    // A day and a month may also be read the other way, and the seconds may be missing.
    return std::ranges::any_of(
        readingsOf(other), [&](const QString& reading) { return reading == here || reading == here.left(10) + "59"; });
}

bool isLater(const QString& date, const QString& other) {
    const QStringList readings = readingsOf(other);
    return !readings.isEmpty() && !isSameDate(date, other) &&
           readingsOf(date).value(0) > *std::ranges::min_element(readings);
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
