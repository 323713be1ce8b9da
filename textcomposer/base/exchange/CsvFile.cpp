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

/// What stands behind the name "id", or before it when that column is the last.
std::optional<QChar> separatorIn(const QString& header) {
    for (const char* place : {R"re(id"?([^"]))re", R"re(([^"])"?id)re"}) {
        if (const QRegularExpressionMatch match = QRegularExpression(place).match(header); match.hasMatch())
            return match.capturedRef(1).front();
    }
    return std::nullopt;
}

} // namespace

CsvFile::CsvFile(QString text, CsvUse use) : m_text(std::make_unique<QString>(std::move(text))), m_use(use) {
    const QStringRef header = m_text->leftRef(m_text->indexOf('\n'));
    const std::optional<QChar> separator = separatorIn(header.toString());
    if (!separator)
        return;
    m_separator = *separator;
    QStringList names;
    for (const QStringRef& name : csvFieldsOf(header, m_separator))
        names << csvValueOf(name.trimmed());
    m_idColumn = names.lastIndexOf("id");
    m_languageColumn = names.lastIndexOf("lang");
    m_pathColumn = names.lastIndexOf("path");
    m_nameColumn = names.lastIndexOf("name");
    for (const int field : kWrittenFields)
        m_textColumns[field] = names.lastIndexOf(textFieldNames()[field]);
}

std::optional<CsvFile> CsvFile::read(const QString& path, CsvUse use, Prompts& prompts) {
    if (!QFileInfo::exists(path))
        return std::nullopt;
    Result<QByteArray> bytes = readFile(path);
    if (!bytes) {
        std::fputs("ERR_FILE_OPEN", stdout);
        warnError(prompts, QObject::tr("Cannot open import file."));
        return std::nullopt;
    }
    if (bytes->isEmpty())
        std::fputs("ERR_FILE_LEN", stdout);
    QTextCodec::ConverterState decoding;
    QString text = QTextCodec::codecForUtfText(*bytes, QTextCodec::codecForName("UTF-8"))
                       ->toUnicode(bytes->constData(), bytes->size(), &decoding);
    bytes->clear();
    text.replace("\r\n", "\n").replace('\r', '\n');
    if (text.endsWith('\n'))
        text.chop(1);

    CsvFile file(std::move(text), use);
    if (file.m_idColumn < 0 || file.m_languageColumn < 0) {
        warnError(prompts, QObject::tr("The first line of %1 must name the columns, \"id\" and \"lang\" among them.")
                               .arg(QFileInfo(path).fileName()));
        return std::nullopt;
    }

    QStringList broken;
    int number = 1;
    for (int start = file.m_text->indexOf('\n'); start >= 0 && start < file.m_text->size();) {
        const QStringRef rest = file.m_text->midRef(start + 1);
        const QStringRef line = rest.left(csvLineLength(rest, file.m_separator));
        // A file saved in another encoding must not replace good texts with question marks.
        const bool garbled = decoding.invalidChars > 0 && line.contains(QChar::ReplacementCharacter);
        if (garbled || !file.addLine(line)) {
            qDebug() << "wrongTextLine" << line;
            broken << QObject::tr("sting number %1 with text: %2\n")
                          .arg(QString::number(number), line.trimmed().toString());
        }
        number += 1 + line.count('\n');
        start += 1 + line.size();
    }
    file.m_isWhole = broken.isEmpty();
    if (!file.m_isWhole &&
        !continueImport(prompts, QObject::tr("CSV file is broken with strings:\n %1").arg(broken.join(""))))
        return std::nullopt;
    return file;
}

bool CsvFile::addLine(const QStringRef& line) {
    const QVector<QStringRef> values = csvFieldsOf(line, m_separator);
    if (values.size() <= std::max(m_idColumn, m_languageColumn))
        return false;
    const QStringRef id = withoutCsvQuotes(values[m_idColumn].trimmed());
    bool isNumber = false;
    id.toInt(&isNumber);
    if (m_use == CsvUse::Merge && !isNumber)
        return false;

    const QStringRef language = withoutCsvQuotes(values[m_languageColumn].trimmed());
    std::vector<Line>& lines = m_records[id.toString()];
    const auto place = std::ranges::lower_bound(lines, language, std::less(), &Line::language);
    if (place != lines.end() && place->language == language)
        place->text = line;
    else
        lines.insert(place, {language, line});
    return true;
}

CsvRow CsvFile::row(const Line& line) const {
    const QVector<QStringRef> values = csvFieldsOf(line.text, m_separator);
    const auto value = [&](int column, const QString& fallback = {}) {
        return column >= 0 && column < values.size() ? csvValueOf(values[column]) : fallback;
    };
    CsvRow row;
    if (m_use == CsvUse::NewRecords) {
        row.path = value(m_pathColumn, QStringLiteral("root/"));
        row.name = value(m_nameColumn, QStringLiteral("!!NONAME!!"));
    }
    for (const int field : kWrittenFields) {
        if (m_textColumns[field] >= 0)
            row.texts[field] = value(m_textColumns[field]);
    }
    return row;
}

} // namespace tessarine::texts
