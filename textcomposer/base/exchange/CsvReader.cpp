/*
 * Reads separated values without quoting into rows that own their strings. readCsv decodes and
 * splits the text, Columns finds the separator and the columns in the first line, and addRow files
 * each later line or rejects it. Rejected lines are gathered and put to the user once, after the
 * last line; a refusal discards all the rows.
 */
#include "textcomposer/base/exchange/CsvReader.h"

#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/Errors.h"

#include <QDebug>
#include <QFileInfo>
#include <QTextCodec>

#include <cstdio>

namespace tessarine::texts {

namespace {

/// More would make the box taller than the screen; its details list them all.
constexpr int kBrokenLinesShown = 20;

/// A separator at the start stays, since it ends an empty first field.
QStringRef trimmed(QStringRef line, QChar separator) {
    // With tabs as separators this also drops empty last fields, which addRow then treats as
    // missing.
    while (!line.isEmpty() && line.back().isSpace())
        line.chop(1);
    while (!line.isEmpty() && line.front().isSpace() && line.front() != separator)
        line = line.mid(1);
    return line;
}

/// Where the columns are; -1 for one that is missing.
struct Columns {
    explicit Columns(const QStringRef& header) {
        // after is 1 when there is no "id", and reaches the size when nothing follows it. Either
        // way id stays -1, and readCsv stops before a zero in texts can pass for a column.
        const int after = header.indexOf("id") + 2;
        if (after < 2 || after >= header.size())
            return;
        separator = header.at(after);
        // Trimming takes a carriage return off the last name, so that "lang\r" is still found.
        const QStringList names = trimmed(header, separator).toString().split(separator);
        id = names.lastIndexOf("id");
        language = names.lastIndexOf("lang");
        path = names.lastIndexOf("path");
        name = names.lastIndexOf("name");
        for (const int field : kWrittenFields)
            texts[field] = names.lastIndexOf(textFieldNames()[field]);
    }

    QChar separator;
    int id = -1;
    int language = -1;
    int path = -1;
    int name = -1;
    std::array<int, kFieldCount> texts{};
};

/// False for a broken line.
bool addRow(const QStringRef& line, const Columns& columns, CsvUse use, CsvRows& rows) {
    const QVector<QStringRef> values = line.split(columns.separator);
    // With "id" at 0 and "lang" at 2 a line needs at least three values; the other columns may be
    // missing.
    if (values.size() <= std::max(columns.id, columns.language))
        return false;
    bool isNumber = false;
    values[columns.id].toInt(&isNumber);
    if (use == CsvUse::Merge && !isNumber)
        return false;

    const auto value = [&](int column, const QString& fallback = {}) {
        // A value that is present but empty stays empty; the fallback is for absent ones.
        return column >= 0 && column < values.size() ? values[column].toString() : fallback;
    };
    CsvRow row;
    if (use == CsvUse::NewRecords) {
        row.path = value(columns.path, QStringLiteral("root/"));
        row.name = value(columns.name, QStringLiteral("!!NONAME!!"));
    }
    for (const int field : kWrittenFields)
        row.texts[field] = value(columns.texts[field]);
    rows[value(columns.id)][value(columns.language)] = std::move(row);
    return true;
}

bool acceptBrokenLines(const QStringList& lines, Prompts& prompts) {
    // Of 25 lines, 20 and the dots are shown, and all 25 go into the details. Up to 20 lines leave
    // the details empty.
    const bool many = lines.size() > kBrokenLinesShown;
    const QString shown = lines.mid(0, kBrokenLinesShown).join("") + (many ? "...\n" : "");
    return continueImport(prompts, QObject::tr("CSV file is broken with strings:\n %1").arg(shown),
                          many ? lines.join("") : QString());
}

} // namespace

std::optional<CsvRows> readCsv(const QString& path, CsvUse use, Prompts& prompts) {
    if (!QFileInfo::exists(path))
        return std::nullopt;
    Result<QByteArray> bytes = readFile(path);
    if (!bytes || bytes->isEmpty()) {
        std::fputs(bytes ? "ERR_FILE_LEN" : "ERR_FILE_OPEN", stdout);
        return std::nullopt;
    }
    QTextCodec::ConverterState decoding;
    QString text = QTextCodec::codecForUtfText(*bytes, QTextCodec::codecForName("UTF-8"))
                       ->toUnicode(bytes->constData(), bytes->size(), &decoding);
    bytes->clear();
    // Otherwise the line end of the last line would add an empty line, which counts as broken.
    if (text.endsWith('\n'))
        text.chop(1);

    // These are views into text, which must not change from here on. Even an empty text gives one
    // line, so front() has something to return.
    const QVector<QStringRef> lines = text.splitRef('\n');
    const Columns columns(lines.front());
    if (columns.id < 0 || columns.language < 0)
        return std::nullopt;

    CsvRows rows;
    QStringList broken;
    for (int number = 1; number < lines.size(); ++number) {
        const QStringRef line = trimmed(lines[number], columns.separator);
        // A file saved in another encoding must not replace good texts with question marks.
        const bool garbled = decoding.invalidChars > 0 && line.contains(QChar::ReplacementCharacter);
        if (garbled || !addRow(line, columns, use, rows)) {
            qDebug() << "wrongTextLine" << line;
            broken << QObject::tr("sting number %1 with text: %2\n").arg(QString::number(number), line.toString());
        }
    }
    if (!broken.isEmpty() && !acceptBrokenLines(broken, prompts))
        return std::nullopt;
    return rows;
}

} // namespace tessarine::texts
