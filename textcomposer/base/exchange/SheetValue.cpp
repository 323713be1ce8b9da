#include "textcomposer/base/exchange/SheetValue.h"

#include "textcomposer/base/Vocabulary.h"

#include <QLocale>
#include <QRegularExpression>
#include <QSet>
#include <QStringList>
#include <QTime>

#include <algorithm>
#include <cmath>
#include <optional>

namespace tessarine::texts {

namespace {

bool isFailedFormula(const QString& text, const QString& original) {
    static const QRegularExpression error(R"(^(#[\p{Lu}\d/]+[?!]?|\p{L}+\s?:\d{3})$)");
    static const QRegularExpression errorOfCalc(R"(^Err:\d{3}$)");
    const bool isFormula = !original.isEmpty() && QString("=+-@").contains(original.front());
    return text.contains(errorOfCalc) || (isFormula && text.contains(error));
}

/// The number that a text is where `decimalSign` is customary. Others may stand between the thousands.
std::optional<double> numberIn(const QString& text, QChar decimalSign) {
    static const QRegularExpression thousands(R"((?<=\d)[ .,'\x{A0}\x{202F}](?=\d{3}(?!\d)))");
    static const QRegularExpression number(R"(^\s*[=+]?\s*(-?\d*\.?\d*(?:[eE][+-]?\d+)?)\s*$)");
    if (text.count(decimalSign) > 1)
        return std::nullopt;
    const int fraction = text.indexOf(decimalSign);
    QString whole = text.left(fraction);
    whole.remove(thousands);
    if (whole.contains('.'))
        return std::nullopt;
    if (fraction >= 0)
        whole += '.' + text.mid(fraction + 1);
    bool isNumber = false;
    const double value = number.match(whole).captured(1).toDouble(&isNumber);
    return isNumber ? std::optional(value) : std::nullopt;
}

bool isSameNumber(const QString& text, const QString& original) {
    if (text.endsWith('%') && original.endsWith('%'))
        return isSameNumber(text.chopped(1).trimmed(), original.chopped(1).trimmed());
    static const QRegularExpression written(R"(^-?(0|[1-9]\d*)([.,]\d+)?(E[+-]?\d+)?$)");
    // Only a person changes nothing but the decimal sign, or puts zeros before a number or after it.
    if (QString(text).replace(',', '.').startsWith(QString(original).replace(',', '.')) || !text.contains(written))
        return false;
    const std::optional<double> after = numberIn(text, text.contains(',') ? ',' : '.');
    // Long numbers are rounded.
    const double precision = text.contains('E') ? 1e-5 : 1e-14;
    return std::ranges::any_of(QString(".,"), [&](QChar decimalSign) {
        const std::optional<double> before = numberIn(original, decimalSign);
        return before && after && std::abs(*after - *before) <= precision * std::abs(*before);
    });
}

/// Spreadsheets write truth values in capitals, and know them in the language of their user.
bool isSameTruth(const QString& text, const QString& original) {
    static const QStringList words[] = {
        QString("TRUE WAHR VRAI VERDADERO VERDADEIRO VERO ИСТИНА ІСТИНА PRAWDA DOĞRU PRAVDA").split(' '),
        QString("FALSE FALSCH FAUX FALSO ЛОЖЬ ХИБНІСТЬ FAŁSZ YANLIŞ NEPRAVDA").split(' ')};
    return std::ranges::any_of(
        words, [&](const QStringList& truth) { return truth.contains(text) && truth.contains(original.toUpper()); });
}

/// Whether a word is short for the month in any language, as "Jan", "févr" and "Mrz" are.
bool isMonth(const QString& word, int month) {
    static const QRegularExpression letters(R"(^\p{L}{3,}$)");
    if (!word.contains(letters))
        return false;
    const QRegularExpression abbreviation('^' + word.split("", Qt::SkipEmptyParts).join(".*"),
                                          QRegularExpression::CaseInsensitiveOption);
    return std::ranges::any_of(
        languageCodes(), [&](const QString& code) { return QLocale(code).monthName(month).contains(abbreviation); });
}

/// Spreadsheets add the year to what may be a day and a month, in either order, or write the month as a word or sign.
bool isSameDay(const QString& text, const QString& original) {
    static const QRegularExpression typed(R"(^(\d\d?)[-/.](\d\d?)\.?$)");
    static const QRegularExpression withYear(
        R"(^(?=.*\d{4}|.*/.*/)(?:\d{4}[-/.])?(\d\d)[-/.](\d\d)(?:[-/.]\d{4}|/\d\d)?$)");
    static const QRegularExpression withSigns(R"(^(\d\d?)[月월] ?(\d\d?)[日일]$)");
    const QRegularExpressionMatch before = typed.match(original);
    if (!before.hasMatch())
        return false;
    const QSet<int> numbers{before.captured(1).toInt(), before.captured(2).toInt()};
    for (const QRegularExpression& form : {withYear, withSigns}) {
        if (const auto after = form.match(text); after.hasMatch())
            return numbers == QSet<int>{after.captured(1).toInt(), after.captured(2).toInt()};
    }
    QStringList parts = text.split(QRegularExpression("[-. ]+"), Qt::SkipEmptyParts);
    // The number comes before the word.
    parts.sort();
    return parts.size() == 2 && std::ranges::any_of(numbers, [&](int month) {
               return numbers == QSet<int>{parts[0].toInt(), month} && isMonth(parts[1], month);
           });
}

QTime timeIn(const QString& text) {
    for (const char* form : {"h:mm", "h:mm:ss", "h:mm AP", "h:mm:ss AP"}) {
        if (const QTime time = QLocale::c().toTime(text, form); time.isValid())
            return time;
    }
    return {};
}

/// Spreadsheets add the seconds to a time. Only a person adds no more than a zero before it.
bool isSameTime(const QString& text, const QString& original) {
    static const QRegularExpression written(R"(^\d\d:\d\d:\d\d( [AP]M)?$)");
    return text.contains(written) && !text.endsWith(original) && timeIn(original).isValid() &&
           timeIn(text) == timeIn(original);
}

} // namespace

bool isSheetValue(const QString& text, const QString& original) {
    return isFailedFormula(text, original) || isSameNumber(text, original) || isSameTruth(text, original) ||
           isSameDay(text, original) || isSameTime(text, original);
}

} // namespace tessarine::texts
