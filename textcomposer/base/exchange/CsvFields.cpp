/*
 * Measures, splits and writes separated values with one notion of a quoted field. Line lengths and
 * field lists both rest on fieldLength, which asks quotedLength for a closed quoted part and
 * otherwise runs to the separator or line end. The fields are views into the caller's text, which
 * must outlive them.
 */
#include "textcomposer/base/exchange/CsvFields.h"

#include <algorithm>

namespace tessarine::texts {

namespace {

constexpr QChar kQuote = '"';

/// The length of the quoted field at the start of `text`. 0 when there is none: a text may begin with a quote of its
/// own.
int quotedLength(const QStringRef& text, QChar separator) {
    if (!text.startsWith(kQuote))
        return 0;
    // In "a""b";c the search first stops at 2, passes over the doubled quote and ends at 5, so the
    // length is 6.
    int end = text.indexOf(kQuote, 1);
    while (end >= 0 && end + 1 < text.size() && text.at(end + 1) == kQuote)
        end = text.indexOf(kQuote, end + 2);
    const bool closed =
        end >= 0 && (end + 1 == text.size() || text.at(end + 1) == separator || text.at(end + 1) == '\n');
    return closed ? end + 1 : 0;
}

int fieldLength(const QStringRef& text, QChar separator) {
    int length = quotedLength(text, separator);
    while (length < text.size() && text.at(length) != separator && text.at(length) != '\n')
        ++length;
    return length;
}

} // namespace

QString toCsvField(const QString& value) {
    const bool plain = std::ranges::none_of(value, [](QChar c) { return QString("\t,;\"\n\r").contains(c); });
    return plain ? value : kQuote + QString(value).replace(kQuote, "\"\"") + kQuote;
}

int csvLineLength(const QStringRef& text, QChar separator) {
    int length = fieldLength(text, separator);
    while (length < text.size() && text.at(length) == separator)
        length += 1 + fieldLength(text.mid(length + 1), separator);
    return length;
}

QVector<QStringRef> csvFieldsOf(const QStringRef& line, QChar separator) {
    QVector<QStringRef> fields;
    for (QStringRef rest = line;;) {
        const int length = fieldLength(rest, separator);
        // A separator at the very end still leaves an empty field: "a;" gives "a" and "".
        fields << rest.left(length);
        if (length == rest.size())
            return fields;
        rest = rest.mid(length + 1);
    }
}

QStringRef withoutCsvQuotes(const QStringRef& field) {
    // With the quote itself as separator, the lengths agree only if the closing quote is the last
    // character. An empty field needs its own test, since both lengths are 0.
    return quotedLength(field, kQuote) == field.size() && !field.isEmpty() ? field.mid(1, field.size() - 2) : field;
}

QString csvValueOf(const QStringRef& field) {
    const QStringRef value = withoutCsvQuotes(field);
    // Equal sizes mean that no quotes were taken off, so doubled ones are plain text and stay.
    return value.size() == field.size() ? value.toString() : value.toString().replace("\"\"", "\"");
}

} // namespace tessarine::texts
