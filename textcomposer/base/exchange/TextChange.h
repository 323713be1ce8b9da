#pragma once

#include "common/environment/Prompts.h"
#include "textcomposer/base/tree/TTextRecord.h"

#include <vector>

namespace tessarine::texts {

/// What an import makes of a record's texts in one language.
struct TextChange {
    TTextRecord* record;
    int language;
    LanguageTexts texts;
    /// Whether the record's texts were changed after those of the file.
    bool replacesNewer;
};

/// What a user knows the changed texts by.
[[nodiscard]] QString nameOf(const TextChange& change);

/// Whether two dates of a text may be the same, though a spreadsheet has written the other anew.
[[nodiscard]] bool isSameDate(const QString& date, const QString& other);

/// Whether one date of a text is later than another. Spreadsheets may have written it anew; false when one is no date.
[[nodiscard]] bool isLater(const QString& date, const QString& other);

/// Asks first whether newer texts may be replaced. False when the user gives up, and then nothing has changed.
[[nodiscard]] bool applyChanges(std::vector<TextChange> changes, Prompts& prompts);

} // namespace tessarine::texts
