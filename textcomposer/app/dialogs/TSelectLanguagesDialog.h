#pragma once

#include "textcomposer/app/dialogs/LanguageList.h"

#include <QDialog>

namespace tessarine::texts {

/// Chooses the languages that a base uses.
class TSelectLanguagesDialog : public QDialog {
    Q_OBJECT

public:
    TSelectLanguagesDialog(const QStringList& enabledCodes, QWidget* parent);

    [[nodiscard]] QStringList getLanguages() const { return m_languages->checkedCodes(); }

private:
    LanguageList* m_languages;
};

} // namespace tessarine::texts
