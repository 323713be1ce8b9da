#include "textcomposer/app/table/SpellCheckItem.h"

#include <QRegularExpression>

#include <algorithm>

namespace tessarine::texts {

SpellCheckItem::SpellCheckItem(const QString& text, QString languageCode, SpellCheckDictionaries& dictionaries)
    : m_languageCode(std::move(languageCode)), m_dictionaries(&dictionaries) {
    SpellCheckItem::setData(Qt::DisplayRole, text);
}

QVariant SpellCheckItem::data(int role) const {
    if (role == kVerdictsRole)
        return QVariant::fromValue(m_verdicts);
    return role == kLanguageCodeRole ? m_languageCode : QTableWidgetItem::data(role);
}

void SpellCheckItem::setData(int role, const QVariant& value) {
    if (role == Qt::DisplayRole || role == Qt::EditRole)
        check(value.toString());
    QTableWidgetItem::setData(role, value);
}

void SpellCheckItem::check(const QString& text) {
    const auto isCorrect = [this](const QString& part) { return m_dictionaries->checkWord(part, m_languageCode); };
    // Besides the markup that the editor inserts, an import may bring line breaks, and some languages put a no-break
    // space before their punctuation.
    static const QRegularExpression breaks(R"(\$c0x[0-9A-Fa-f]{8}|\$id\d+|[|#_\s\x{A0}\x{202F}])");
    m_verdicts.clear();
    for (const QString& word : text.split(' '))
        m_verdicts.append({word, std::ranges::all_of(word.split(breaks), isCorrect)});
}

} // namespace tessarine::texts
