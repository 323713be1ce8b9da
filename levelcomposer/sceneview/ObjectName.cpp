/*
 * Builds an object name from a resource name one character at a time, so that each character is
 * kept, spelled out or replaced by "_".
 */
#include "levelcomposer/sceneview/ObjectName.h"

#include <QStringList>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr QStringView kCyrillic = u"абвгдежзийклмнопрстуфхцчшщъыьэюяёєіїґ";
// Entries match kCyrillic by position and are split at each space. The double spaces leave ъ and ь
// an empty entry, so they vanish; closing them up would shift each later letter.
constexpr char kTransliteration[] =
    "a b v g d e zh z i y k l m n o p r s t u f kh ts ch sh shch  y  e yu ya yo ye i yi g";

bool isLatinOrDigit(QChar letter) {
    return letter.unicode() < 0x80 && letter.isLetterOrNumber();
}

QString latin(QChar letter) {
    static const QStringList transliteration = QString(kTransliteration).split(' ');
    if (isLatinOrDigit(letter) || QStringView(u"_+-").contains(letter))
        return letter;
    if (const auto index = kCyrillic.indexOf(letter.toLower()); index >= 0) {
        const QString& text = transliteration[static_cast<int>(index)];
        return letter.isUpper() ? text.left(1).toUpper() + text.mid(1) : text;
    }
    // An accented letter such as é decomposes into e and its accent, and the e is kept.
    const QString parts = letter.decomposition();
    return !parts.isEmpty() && isLatinOrDigit(parts[0]) ? QString(parts[0]) : QString('_');
}

} // namespace

QString objectNameAfter(const QString& resourceName) {
    QString name;
    for (const QChar letter : resourceName)
        name += latin(letter);
    // A name of bare signs, such as "___", counts as unreadable.
    return std::any_of(name.cbegin(), name.cend(), isLatinOrDigit) ? name : QString();
}

} // namespace tessarine::level
