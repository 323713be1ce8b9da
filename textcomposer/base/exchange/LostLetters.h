#pragma once

#include "textcomposer/base/exchange/Misreading.h"
#include "textcomposer/base/tree/TTextRecord.h"

namespace tessarine::texts {

/// Tells the texts of an import file that a spreadsheet has spoilt on their way. An encoding that lacks a letter gets a
/// "?" in its place, or a plain letter for one with a mark; UTF-8 that is taken for such an encoding has several odd
/// letters for each. A text such as "+5 coins" is read as a formula, and "007" as a number.
class LostLetters {
public:
    /// `maybeMarks`: nothing in the file shows that its encoding has letters with marks.
    explicit LostLetters(bool maybeMarks) : m_maybeMarks(maybeMarks) {}

    /// Every text of the file comes here, before the first question.
    void compare(int language, const QString& text, const StoredText& stored);

    [[nodiscard]] bool spoiled(int language, const QString& text, const StoredText& stored) const;

private:
    bool m_maybeMarks;
    Misreading m_misreading;
    /// How many texts of each language have come back with nothing changed but their letters.
    std::array<int, kLanguageCount> m_withQuestionMarks{};
    std::array<int, kLanguageCount> m_withoutMarks{};
};

} // namespace tessarine::texts
