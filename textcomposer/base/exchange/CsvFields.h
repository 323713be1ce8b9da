#pragma once

// Separated values in the form that spreadsheets write: a field that holds the separator, a quote or a line end stands
// in quotes, and its own quotes are doubled. Any other quote is text.

#include <QString>
#include <QVector>

namespace tessarine::texts {

/// The value as a field of a line. Some programs divide lines at tabs, commas and semicolons alike.
[[nodiscard]] QString toCsvField(const QString& value);

/// The length of the line at the start of `text`. Its quoted fields may hold line breaks.
[[nodiscard]] int csvLineLength(const QStringRef& text, QChar separator);
/// The fields of a line as they are written.
[[nodiscard]] QVector<QStringRef> csvFieldsOf(const QStringRef& line, QChar separator);
/// The value of a field, with the quotes inside it still doubled.
[[nodiscard]] QStringRef withoutCsvQuotes(const QStringRef& field);
[[nodiscard]] QString csvValueOf(const QStringRef& field);

} // namespace tessarine::texts
