/*
 * Converts Arabic text between typed letters and display forms, handing UTF-32 strings to the
 * shared bidi functions. Both directions pass through `unjoined`, which replaces each display-form
 * character with its NFKC form.
 */
#include "textcomposer/base/ArabicShaping.h"

#include "common/bidi/WritingOrder.h"

namespace tessarine::texts {

namespace {

/// With plain letters in place of joined ones.
QString unjoined(const QString& text) {
    QString plain;
    for (const QChar letter : text)
        plain += isDisplayForm(std::u32string(1, letter.unicode()))
                     ? QString(letter).normalized(QString::NormalizationForm_KC)
                     : letter;
    return plain;
}

} // namespace

QString shapeArabic(const QString& text) {
    return QString::fromStdU32String(displayForm(unjoined(text).toStdU32String()));
}

// The test looks at the whole text at once, and a text that fails it comes back unchanged.
QString typedArabic(const QString& text) {
    const std::u32string letters = text.toStdU32String();
    return isDisplayForm(letters) ? unjoined(QString::fromStdU32String(writtenForm(letters))) : text;
}

} // namespace tessarine::texts
