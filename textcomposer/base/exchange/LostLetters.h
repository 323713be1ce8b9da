#pragma once

#include "textcomposer/base/exchange/Misreading.h"
#include "textcomposer/base/tree/TTextRecord.h"

namespace tessarine::texts {

/// Tells the texts of an import file whose letters a spreadsheet has lost on their way. An encoding that lacks a letter
/// gets a "?" in its place, or a plain letter for one with a mark; UTF-8 that is taken for such an encoding has several
/// odd letters for each. Only a text that is just what this makes of the one here proves it, and then counts for
/// others.
class LostLetters {
public:
    /// `maybeMarks`: nothing in the file shows that its encoding has letters with marks.
    explicit LostLetters(bool maybeMarks) : m_maybeMarks(maybeMarks) {}

    /// Every text of the file that is not the one here comes first, before any question.
    void compare(int language, const QString& text, const StoredText& stored);

    [[nodiscard]] bool spoiled(int language, const QString& text, const StoredText& stored) const;

private:
    bool m_maybeMarks;
    Misreading m_misreading;
    /// By language.
    std::array<bool, kLanguageCount> m_hasQuestionMarks{};
    std::array<bool, kLanguageCount> m_lacksMarks{};
};

} // namespace tessarine::texts
