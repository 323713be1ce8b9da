#include "textcomposer/base/exchange/LostLetters.h"

#include <QRegularExpression>
#include <QTextCodec>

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

/// Whether Windows, which alone puts plain letters for those with marks, has an encoding with all that is kept and none
/// of the letters. Its Arabic and Vietnamese ones have so few marks that a person may well take away just the others.
bool isEncodingWithout(const QString& letters, const QString& kept) {
    const auto names = {"windows-1250", "windows-1251", "windows-1252", "windows-1253",
                        "windows-1254", "windows-1255", "windows-1257"};
    return std::ranges::any_of(names, [&](const char* name) {
        const QTextCodec* codec = QTextCodec::codecForName(name);
        return codec->canEncode(kept) &&
               std::ranges::none_of(letters, [&](QChar letter) { return codec->canEncode(letter); });
    });
}

/// Whether a text has a question mark right before a letter, or two in a row before the first one. Chinese may go on
/// right behind one, a riddle or an address has such a place in any language, and English has no letters to lose.
bool hasQuestionMarkForLetter(const TTextRecord& record, int language, const QString& text) {
    static const QRegularExpression place(R"(\?[\p{Lu}\p{Ll}]|^\P{L}*\?\?)");
    const auto hasPlace = [](const StoredText& stored) { return stored.text().contains(place); };
    return language != kEnglish && text.contains(place) &&
           std::ranges::none_of(record.languages,
                                [&](const auto& here) { return std::ranges::any_of(here.second.fields, hasPlace); });
}

} // namespace

void LostLetters::compare(const TTextRecord& record, int language, const QString& text, const QString& original) {
    m_misreading.compare(text, original);
    const Loss loss = lossIn(text, original);
    if (loss.hasQuestionMarks ||
        (hasQuestionMarkForLetter(record, language, text) && std::exchange(m_mayHaveQuestionMarks[language], true)))
        m_hasQuestionMarks[language] = true;
    else if (!loss.letters.isEmpty() && isEncodingWithout(loss.letters, m_kept))
        ++m_withoutMarks;
}

bool LostLetters::spoiled(const TTextRecord& record, int language, const QString& text, const QString& original) const {
    const Loss loss = lossIn(text, original);
    // A person may take the marks out of one text, or send only texts without them.
    const bool hasLostMarks = m_withoutMarks > 1 && m_leavesLines && !loss.letters.isEmpty();
    // Once other texts have lost letters, nobody can tell where a new one had a question mark.
    return hasLostMarks || loss.hasQuestionMarks || hasQuestionMarkForLetter(record, language, text) ||
           (m_hasQuestionMarks[language] && text.contains('?')) || m_misreading.spoiled(text, original);
}

} // namespace tessarine::texts
