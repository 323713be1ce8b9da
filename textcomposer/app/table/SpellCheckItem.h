#pragma once

#include "textcomposer/app/table/SpellCheckDictionaries.h"

#include <QTableWidgetItem>

namespace tessarine::texts {

/// The words of a text, each with whether it is spelt right.
using WordAndFlagList = QList<QPair<QString, bool>>;

inline constexpr int kVerdictsRole = Qt::UserRole;
inline constexpr int kLanguageCodeRole = Qt::UserRole + 1;

/// A table cell that checks the spelling of its text whenever that is set.
class SpellCheckItem : public QTableWidgetItem {
public:
    SpellCheckItem(const QString& text, QString languageCode, SpellCheckDictionaries& dictionaries);

    [[nodiscard]] QTableWidgetItem* clone() const override { return new SpellCheckItem(*this); }
    [[nodiscard]] QVariant data(int role) const override;
    void setData(int role, const QVariant& value) override;

private:
    void check(const QString& text);

    QString m_languageCode;
    SpellCheckDictionaries* m_dictionaries;
    WordAndFlagList m_verdicts;
};

} // namespace tessarine::texts
