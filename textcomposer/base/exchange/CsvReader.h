#pragma once

#include "common/environment/Prompts.h"
#include "textcomposer/base/Vocabulary.h"

#include <map>

namespace tessarine::texts {

/// One record in one language.
struct CsvRow {
    QString path;
    QString name;
    /// By field; the voice stays empty.
    std::array<QString, kFieldCount> texts;
};

/// Rows by id and language code, both as the file writes them. Of two rows for the same, the later.
using CsvRows = std::map<QString, std::map<QString, CsvRow>>;

enum class CsvUse {
    /// The ids name records of the base, so each must be a number. Paths and names are not read.
    Merge,
    /// The ids only group the lines.
    NewRecords,
};

/// Reads a file of separated values without quoting, whose header names the columns; the separator is the character
/// after its "id". Nothing when the file is unusable, or has broken lines and the user gives up.
[[nodiscard]] std::optional<CsvRows> readCsv(const QString& path, CsvUse use, Prompts& prompts);

} // namespace tessarine::texts
