#pragma once

#include "common/environment/Prompts.h"
#include "textcomposer/base/Vocabulary.h"

#include <compare>
#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace tessarine::texts {

/// One record in one language.
struct CsvRow {
    /// When the text was last changed before the export, as the file has it.
    QString date;
    /// By field. Nothing where the file has no such column, as for the voice.
    std::array<std::optional<QString>, kFieldCount> texts;
    /// By field. Whether the quotes around a text, which it does not have here, may have been its own.
    std::array<bool, kFieldCount> maybeOwnQuotes{};
};

enum class CsvUse {
    /// The ids name records of the base, so each must be a number.
    Merge,
    /// The ids only group the lines, and may be missing. A record without a path or a name gets one.
    NewRecords,
};

/// A file of separated values whose header names the columns; the separator is the character beside its "id". A line is
/// taken apart only when its row is asked for.
class CsvFile {
public:
    /// By language code, so in the order of the codes.
    using Lines = std::map<QStringRef, QStringRef>;
    /// What tells the records of a file apart.
    struct Key {
        QString id;
        QString path;
        QString name;
        std::strong_ordering operator<=>(const Key&) const = default;
    };
    using Records = std::map<Key, Lines>;

    /// Nothing when the file is unusable, or has broken lines and the user gives up.
    [[nodiscard]] static std::optional<CsvFile> read(const QString& path, CsvUse use, Prompts& prompts);

    [[nodiscard]] const Records& records() const { return m_records; }
    /// Whether every line could be read.
    [[nodiscard]] bool isWhole() const { return m_isWhole; }
    /// Each one beyond ASCII in its lines.
    [[nodiscard]] const QString& signs() const { return m_signs; }
    /// Whether the program that wrote it puts a blank in place of a line break.
    [[nodiscard]] bool maybeJoinsLines() const { return m_maybeWithoutQuoting && !m_hasLineBreaks; }
    /// A line that ends early has empty values in the columns after it.
    [[nodiscard]] CsvRow row(const QStringRef& line) const;
    /// What one of its lines calls a record.
    [[nodiscard]] Key keyIn(const QStringRef& line) const { return placeOf(fieldsOf(line))->record; }

private:
    CsvFile(QString text, CsvUse use);

    struct Place {
        Key record;
        QStringRef language;
    };
    /// Nothing unless the fields of a line tell whose texts it has.
    [[nodiscard]] std::optional<Place> placeOf(const QVector<QStringRef>& fields) const;
    [[nodiscard]] QVector<QStringRef> fieldsOf(const QStringRef& line) const;
    /// The line at the start of `rest`.
    [[nodiscard]] QStringRef firstLineOf(const QStringRef& rest) const;

    /// False for a broken line.
    bool addLine(const QStringRef& line);
    /// Lines of one id in different languages are one record, though a translator may leave out its path and name, or
    /// translate them. Only a second line in the same language is another: whoever copies a line for a new text may
    /// leave the id as it is.
    void joinRecords();

    /// The lines look into it, so it stays in its place when this object moves.
    std::unique_ptr<const QString> m_text;
    CsvUse m_use;
    bool m_isWhole = true;
    QString m_signs;
    Records m_records;

    QChar m_separator;
    int m_columnCount = 0;
    /// Spreadsheets on the web put no quotes around the texts of a tab-separated file.
    bool m_maybeWithoutQuoting = false;
    bool m_hasLineBreaks = false;
    // Where the columns are; -1 for one that is missing.
    int m_idColumn = -1;
    int m_languageColumn = -1;
    int m_pathColumn = -1;
    int m_nameColumn = -1;
    int m_dateColumn = -1;
    std::array<int, kFieldCount> m_textColumns{};
};

} // namespace tessarine::texts
