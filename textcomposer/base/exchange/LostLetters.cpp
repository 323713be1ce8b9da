#include "textcomposer/base/exchange/LostLetters.h"

#include <algorithm>

namespace tessarine::texts {

namespace {

bool isPlain(QChar sign) {
    return sign.unicode() <= 0x7F;
}

bool isLetterWithMark(char32_t sign) {
    return sign > 0x7F && QChar::script(sign) == QChar::Script_Latin;
}

/// Whether `text` is `original` but for signs beyond ASCII. `becomes` tells what a program may have put in their place.
template <typename Becomes>
bool isOriginalButFor(const QString& text, const QString& original, Becomes becomes) {
    const auto same = [&](char32_t sign, char32_t read) {
        return sign == read || (sign > 0x7F && becomes(sign, read));
    };
    // A character of two code units becomes one question mark or two.
    const std::u32string read = text.toStdU32String();
    return std::ranges::equal(original.toStdU16String(), read, same) ||
           std::ranges::equal(original.toStdU32String(), read, same);
}

/// Somebody may well type a question mark for another end of a sentence, but not for a letter or a quote.
bool hasQuestionMarks(const QString& text, const QString& original) {
    bool hasLostLetters = false;
    const auto becomes = [&](char32_t sign, char32_t read) {
        const QChar::Category category = QChar::category(sign);
        hasLostLetters = hasLostLetters || QChar::isLetter(sign) || category == QChar::Punctuation_InitialQuote ||
                         category == QChar::Punctuation_FinalQuote;
        return read == '?';
    };
    return text.contains('?') && isOriginalButFor(text, original, becomes) && hasLostLetters;
}

/// Quotes and dashes are in every such encoding: who changes those means it. So does who takes a single mark away.
bool lacksMarks(const QString& text, const QString& original) {
    return std::ranges::count_if(original.toStdU32String(), isLetterWithMark) > 1 &&
           isOriginalButFor(text, original, [](char32_t sign, char32_t read) {
               return isLetterWithMark(sign) && read <= 0x7F && QChar::isLetter(read);
           });
}

} // namespace

void LostLetters::compare(int language, const QString& text, const StoredText& stored) {
    m_misreading.compare(text, stored.text());
    if (hasQuestionMarks(text, stored.text()) || hasQuestionMarks(text, stored.shown))
        m_hasQuestionMarks[language] = true;
    else if (m_maybeMarks && lacksMarks(text, stored.text()))
        m_lacksMarks[language] = true;
}

bool LostLetters::spoiled(int language, const QString& text, const StoredText& stored) const {
    // Once other texts have lost letters, nobody can tell what stood in a new one.
    const bool hasLostMarks = m_lacksMarks[language] && std::ranges::all_of(text, isPlain) &&
                              std::ranges::any_of(stored.text().toStdU32String(), isLetterWithMark);
    return hasLostMarks || (m_hasQuestionMarks[language] && text.contains('?')) ||
           m_misreading.spoiled(text, stored.text());
}

} // namespace tessarine::texts
