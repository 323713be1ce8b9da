/*
 * Loads a whole file of separated values and indexes its lines by record and language, without
 * keeping the texts inside them apart. read() decodes the bytes, lets the constructor find the
 * separator and the columns, then cuts off line after line with firstLineOf and files it with
 * addLine. joinRecords must wait until all lines are in. row() later divides a single line with
 * the same fieldsOf that addLine used. The stored lines are views into m_text, so they last only
 * as long as the CsvFile.
 */
#include "textcomposer/base/exchange/CsvFile.h"

#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/CsvFields.h"

#include <QDebug>
#include <QFileInfo>
#include <QRegularExpression>
#include <QTextCodec>

#include <algorithm>
#include <cstdio>

namespace tessarine::texts {

namespace {

QStringList columnsOf(const QString& header, QChar separator) {
    QStringList names;
    for (const QStringRef& name : csvFieldsOf(QStringRef(&header), separator))
        names << csvValueOf(name.trimmed());
    return names;
}

/// What stands behind the name "id", or before it when that column is the last. Other names may hold an "id" too.
std::optional<QChar> separatorIn(const QString& header) {
    for (const char* place : {R"re(id"?([^"]))re", R"re(([^"])"?id)re"}) {
        // In "width;id;lang" the first match suggests "t", which yields no column "id"; the next
        // suggests ";", which yields both names and is taken.
        for (auto matches = QRegularExpression(place).globalMatch(header); matches.hasNext();) {
            const QChar separator = matches.next().capturedRef(1).front();
            if (const QStringList names = columnsOf(header, separator); names.contains("id") && names.contains("lang"))
                return separator;
        }
    }
    return std::nullopt;
}

bool isBeyondAscii(QChar letter) {
    return letter.unicode() > 0x7F;
}

/// The text of a file, with what its bytes tell of their encoding.
struct Decoded {
    explicit Decoded(const QByteArray& bytes) {
        // Some programs leave out the mark that tells of UTF-16.
        const char* unmarked = bytes.size() < 2 || (bytes[0] != 0 && bytes[1] != 0) ? "UTF-8"
                               : bytes[0] == 0                                      ? "UTF-16BE"
                                                                                    : "UTF-16LE";
        // A byte order mark overrides the guess. In UTF-16 a plain Latin letter has one zero byte:
        // "i" is 69 00 in little endian and 00 69 in big endian.
        const QTextCodec* codec = QTextCodec::codecForUtfText(bytes, QTextCodec::codecForName(unmarked));
        QTextCodec::ConverterState state;
        text = codec->toUnicode(bytes.constData(), bytes.size(), &state);
        const auto beyondAscii = std::ranges::count_if(text, isBeyondAscii);
        hasErrors = state.invalidChars > 0;
        // With 10 characters beyond ASCII, 6 unreadable ones make the file foreign and 5 do not.
        // The replacement characters are themselves among the 10.
        isForeign = 2 * state.invalidChars > beyondAscii;
    }

    /// A file saved in another encoding must not replace good texts with question marks. Some of its letters may also
    /// look like others.
    [[nodiscard]] bool garbles(const QStringRef& line) const {
        return hasErrors &&
               (line.contains(QChar::ReplacementCharacter) || (isForeign && std::ranges::any_of(line, isBeyondAscii)));
    }

    QString text;
    bool hasErrors = false;
    /// It is none of Unicode.
    bool isForeign = false;
};

} // namespace

CsvFile::CsvFile(QString text, CsvUse use) : m_text(std::make_unique<QString>(std::move(text))), m_use(use) {
    const QString header = m_text->left(m_text->indexOf('\n'));
    const std::optional<QChar> separator = separatorIn(header);
    // The columns stay at -1, by which read() knows an unusable file.
    if (!separator)
        return;
    m_separator = *separator;
    const QStringList names = columnsOf(header, m_separator);
    m_columnCount = names.size();
    // A doubled quote anywhere shows that the writer does quote, so quotes around a text are then
    // not suspected of being its own.
    m_maybeWithoutQuoting = m_separator == '\t' && !m_text->contains("\"\"");
    m_idColumn = names.lastIndexOf("id");
    m_languageColumn = names.lastIndexOf("lang");
    m_pathColumn = names.lastIndexOf("path");
    m_nameColumn = names.lastIndexOf("name");
    m_dateColumn = names.lastIndexOf("date");
    for (const int field : kWrittenFields)
        m_textColumns[field] = names.lastIndexOf(textFieldNames()[field]);
}

std::optional<CsvFile> CsvFile::read(const QString& path, CsvUse use, Prompts& prompts) {
    if (!QFileInfo::exists(path))
        return std::nullopt;
    Result<QByteArray> bytes = readFile(path);
    if (!bytes) {
        std::fputs("ERR_FILE_OPEN", stdout);
        warnError(prompts, QObject::tr("Cannot open import file.") + '\n' + reasonOf(bytes));
        return std::nullopt;
    }
    if (bytes->isEmpty())
        std::fputs("ERR_FILE_LEN", stdout);
    Decoded decoded(*bytes);
    bytes->clear();
    // In the other order "\r\n" would become two line ends, and the blank lines between would
    // count as broken.
    decoded.text.replace("\r\n", "\n").replace('\r', '\n');
    if (decoded.text.endsWith('\n'))
        decoded.text.chop(1);

    CsvFile file(std::move(decoded.text), use);
    if (file.m_idColumn < 0 || file.m_languageColumn < 0) {
        // A spreadsheet's own file is no text.
        const QString flaw =
            file.m_text->contains(QChar::Null)
                ? QObject::tr("%1 is not a CSV file. Save the spreadsheet as \"CSV UTF-8\" first.")
                : QObject::tr("The first line of %1 must name the columns, \"id\" and \"lang\" among them.");
        warnError(prompts, flaw.arg(QFileInfo(path).fileName()));
        return std::nullopt;
    }

    QStringList broken;
    int number = 1;
    // start is the place of the line end before the next line, and equals the size after the last
    // one. With only a header it is -1 and the loop does not run.
    for (int start = file.m_text->indexOf('\n'); start >= 0 && start < file.m_text->size();) {
        const QStringRef line = file.firstLineOf(file.m_text->midRef(start + 1));
        // The test for garbled letters comes first, so that such a line never enters the records,
        // even if the user goes on with the rest.
        if (decoded.garbles(line) || !file.addLine(line)) {
            qDebug() << "wrongTextLine" << line;
            broken << QObject::tr("sting number %1 with text: %2\n")
                          .arg(QString::number(number), line.trimmed().toString());
        }
        const int breaks = line.count('\n');
        file.m_hasLineBreaks = file.m_hasLineBreaks || breaks > 0;
        // Counts line ends in the text, not records: after a line at 3 with two breaks inside, the
        // next is 6.
        number += 1 + breaks;
        start += 1 + line.size();
    }
    file.joinRecords();
    file.m_isWhole = broken.isEmpty();
    QString flaw = QObject::tr("CSV file is broken with strings:\n %1").arg(broken.join(""));
    if (decoded.hasErrors)
        flaw += QObject::tr("Save the file as \"CSV UTF-8\" to keep every letter.");
    if (!file.m_isWhole && !continueImport(prompts, flaw))
        return std::nullopt;
    return file;
}

std::optional<CsvFile::Place> CsvFile::placeOf(const QVector<QStringRef>& fields) const {
    if (fields.size() <= std::max(m_idColumn, m_languageColumn))
        return std::nullopt;
    static const QString newFolder = "root/";
    // Used when the path column is missing or the line ends before it; a path that is there but
    // empty stays empty.
    const QStringRef noPath(m_use == CsvUse::NewRecords ? &newFolder : nullptr);
    const Place place{{csvValueOf(fields[m_idColumn].trimmed()), csvValueOf(fields.value(m_pathColumn, noPath)),
                       csvValueOf(fields.value(m_nameColumn))},
                      withoutCsvQuotes(fields[m_languageColumn].trimmed())};
    const auto& [id, path, name] = place.record;
    bool isNumber = false;
    id.toInt(&isNumber);
    // For a new record a name will do in place of an id, but a path alone will not.
    const bool hasRecord = m_use == CsvUse::Merge ? isNumber : !(id.isEmpty() && name.isEmpty());
    return hasRecord && languageOf(place.language.toString()) ? std::optional(place) : std::nullopt;
}

QVector<QStringRef> CsvFile::fieldsOf(const QStringRef& line) const {
    // A speech that begins in one text and ends in the next may look like a single text in quotes, with a tab.
    if (m_separator == '\t') {
        // Dividing at every tab is tried first; quotes count only when that misses the header's
        // number of columns.
        if (QVector<QStringRef> fields = line.split(m_separator); fields.size() == m_columnCount)
            return fields;
    }
    return csvFieldsOf(line, m_separator);
}

QStringRef CsvFile::firstLineOf(const QStringRef& rest) const {
    const QStringRef line = rest.left(csvLineLength(rest, m_separator));
    const int end = line.indexOf('\n');
    if (end < 0)
        return line;
    // A quote that closes only beyond the beginning of another record's line is text.
    int records = 0;
    // With 7;en;"Wait and below it 8;en;no" both parts name a record, so only the first of them is
    // returned.
    for (const QStringRef& part : line.split('\n')) {
        if (placeOf(part.split(m_separator)) && ++records > 1)
            return line.left(end);
    }
    return line;
}

bool CsvFile::addLine(const QStringRef& line) {
    const std::optional<Place> place = placeOf(fieldsOf(line));
    if (!place)
        return false;
    // Of two lines with the same key and language, the later one stays.
    m_records[place->record][place->language] = line;
    for (const QChar sign : line) {
        if (isBeyondAscii(sign) && !m_signs.contains(sign))
            m_signs += sign;
    }
    return true;
}

void CsvFile::joinRecords() {
    // The map sorts by id first, so lines to be joined are neighbours, and they move into the
    // later key. Id 7 with only "de" and id 7 named A with only "en" become the record named A
    // with both; if each had "en", they would stay two.
    for (auto record = m_records.begin(); record != m_records.end();) {
        const auto& [key, lines] = *record;
        // One without a path and a name comes first.
        const auto next = std::next(record);
        const bool isSame =
            next != m_records.end() && !key.id.isEmpty() && next->first.id == key.id &&
            std::ranges::none_of(lines, [&](const auto& line) { return next->second.contains(line.first); });
        if (isSame) {
            next->second.insert(lines.begin(), lines.end());
            // Other iterators of a map outlive an erasure, so next still holds; key and lines do
            // not.
            m_records.erase(record);
        }
        record = next;
    }
}

CsvRow CsvFile::row(const QStringRef& line) const {
    const QVector<QStringRef> values = fieldsOf(line);
    CsvRow row;
    row.date = csvValueOf(values.value(m_dateColumn));
    for (const int field : kWrittenFields) {
        const int column = m_textColumns[field];
        if (column < 0)
            continue;
        row.texts[field] = csvValueOf(values.value(column));
        // Such a file has no doubled quotes, so a text that got shorter has lost just its outer
        // ones: "Yes" takes 5 characters in the file and 3 here.
        row.maybeOwnQuotes[field] =
            m_maybeWithoutQuoting && column < values.size() && values[column].size() != row.texts[field]->size();
    }
    return row;
}

} // namespace tessarine::texts
