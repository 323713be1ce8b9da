#pragma once

#include "textcomposer/base/exchange/Misreading.h"
#include "textcomposer/base/tree/TTextRecord.h"

namespace tessarine::texts {

/// Tells the texts of an import file whose letters a spreadsheet has lost on their way. An encoding that lacks a letter
/// gets a "?" in its place, or a plain letter for one with a mark; UTF-8 that is taken for such an encoding has several
/// odd letters for each. A text that is just what this makes of the one here proves it for others. So do two that have
/// a "?" where only a letter can have been, since a person may have typed one. Plain letters may be a person's too:
/// they prove it only when an encoding lacks the marked ones that has all the letters which the file still has.
class LostLetters {
public:
    /// `kept`: all signs beyond ASCII in the file. `leavesLines`: some of its lines are as they are here.
    LostLetters(QString kept, bool leavesLines) : m_kept(std::move(kept)), m_leavesLines(leavesLines) {}

    /// Every text of the file that is not the one here comes first, before any question.
    void compare(const TTextRecord& record, int language, const QString& text, const QString& original);

    [[nodiscard]] bool spoiled(const TTextRecord& record, int language, const QString& text,
                               const QString& original) const;

private:
    QString m_kept;
    bool m_leavesLines;
    Misreading m_misreading;
    /// By language.
    std::array<bool, kLanguageCount> m_mayHaveQuestionMarks{};
    std::array<bool, kLanguageCount> m_hasQuestionMarks{};
    int m_withoutMarks = 0;
};

} // namespace tessarine::texts
