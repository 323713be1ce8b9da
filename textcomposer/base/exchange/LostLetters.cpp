#include "textcomposer/base/exchange/LostLetters.h"

#include "textcomposer/base/exchange/SheetValue.h"

#include <QRegularExpression>

#include <algorithm>

namespace tessarine::texts {

namespace {

bool isPlain(QChar sign) {
    return sign.unicode() <= 0x7F;
}

bool isLetterWithMark(QChar sign) {
    return sign.isLetter() && !isPlain(sign);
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

bool hasQuestionMarks(const QString& text, const QString& original) {
    return isOriginalButFor(text, original, [](char32_t, char32_t read) { return read == '?'; });
}

/// Quotes and dashes are in every such encoding: who changes those means it.
bool lacksMarks(const QString& text, const QString& original) {
    return isOriginalButFor(text, original, [](char32_t sign, char32_t read) {
        return QChar::isLetter(sign) && read <= 0x7F && QChar::isLetter(read);
    });
}

/// Whether a text that was changed, or is new, has lost letters: a "?" begins its words or lies inside them.
bool isNewWithQuestionMarks(const QString& text, const QString& original) {
    static const QRegularExpression lostLetter(R"((^|\s)\?\?|\?\p{L})");
    const auto isLetter = [](QChar sign) { return sign.isLetter(); };
    // Western encodings lack it.
    const auto isForeign = [](QChar sign) { return sign.isLetter() && sign.unicode() > 0xFF; };
    if (!text.contains(lostLetter) || original.contains(lostLetter) || std::ranges::any_of(text, isForeign))
        return false;
    // A "???" may well be meant.
    return original.isEmpty() ? text.count('?') > 3 && std::ranges::none_of(text, isLetter)
                              : std::ranges::any_of(original, isForeign);
}

} // namespace

void LostLetters::compare(int language, const QString& text, const StoredText& stored) {
    if (text == stored.text() || text == stored.shown)
        return;
    m_misreading.compare(text, stored.text());
    if (hasQuestionMarks(text, stored.text()) || hasQuestionMarks(text, stored.shown))
        ++m_withQuestionMarks[language];
    else if (m_maybeMarks && lacksMarks(text, stored.text()))
        ++m_withoutMarks[language];
}

bool LostLetters::spoiled(int language, const QString& text, const StoredText& stored) const {
    const QString& original = stored.text();
    // Once other texts have lost letters, nobody can tell what stood in a new one. A translator may take a single mark
    // away.
    const bool hasLostMarks = m_withoutMarks[language] > 1 && std::ranges::all_of(text, isPlain) &&
                              std::ranges::any_of(original, isLetterWithMark);
    return hasLostMarks || (m_withQuestionMarks[language] > 0 && text.contains('?')) ||
           m_misreading.spoiled(text, original) || isSheetValue(text, original) ||
           isNewWithQuestionMarks(text, original);
}

} // namespace tessarine::texts
