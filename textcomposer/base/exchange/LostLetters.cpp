#include "textcomposer/base/exchange/LostLetters.h"

#include <algorithm>

namespace tessarine::texts {

namespace {

/// What an encoding lacks that has made one text of another.
struct Loss {
    QString letters;
    bool hasQuestionMarks = false;
};

/// Empty when the texts differ in more.
Loss lossIn(const QString& text, const QString& original) {
    Loss loss;
    const auto isLeft = [&](char32_t sign, char32_t read) {
        if (sign <= 0x7F || sign == read)
            return sign == read;
        // Somebody may well type a question mark for a blank, a dash or another end of a sentence.
        const QChar::Category category = QChar::category(sign);
        if (sign == U'\u00BF' || sign == U'\u00A1' ||
            (!QChar::isSpace(sign) && category != QChar::Punctuation_Other && category != QChar::Punctuation_Dash)) {
            loss.letters += QString::fromUcs4(&sign, 1);
            loss.hasQuestionMarks = loss.hasQuestionMarks || read == '?';
        }
        return read == '?' || (QChar::script(sign) == QChar::Script_Latin && read <= 0x7F && QChar::isLetter(read));
    };
    // A character of two code units becomes one question mark or two.
    const std::u32string read = text.toStdU32String();
    const bool isOriginal = std::ranges::equal(original.toStdU16String(), read, isLeft) ||
                            std::ranges::equal(original.toStdU32String(), read, isLeft);
    return isOriginal ? loss : Loss();
}

} // namespace

void LostLetters::compare(int language, const QString& text, const QString& original) {
    m_misreading.compare(text, original);
    const Loss loss = lossIn(text, original);
    if (loss.letters.isEmpty() || !isEncodingWithout(loss.letters, m_kept))
        return;
    if (loss.hasQuestionMarks)
        m_hasQuestionMarks[language] = true;
    else
        ++m_withoutMarks;
}

bool LostLetters::spoiled(int language, const QString& text, const QString& original) const {
    const Loss loss = lossIn(text, original);
    // A person may take the marks out of one text, or send only texts without them.
    const bool hasLostMarks = m_withoutMarks > 1 && m_leavesLines && !loss.letters.isEmpty();
    // Once other texts have lost letters, nobody can tell where a new one had a question mark.
    return hasLostMarks || loss.hasQuestionMarks || (m_hasQuestionMarks[language] && text.contains('?')) ||
           m_misreading.spoiled(text, original);
}

} // namespace tessarine::texts
