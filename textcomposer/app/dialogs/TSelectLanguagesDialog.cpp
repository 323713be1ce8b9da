#include "textcomposer/app/dialogs/TSelectLanguagesDialog.h"

#include <QVBoxLayout>

namespace tessarine::texts {

TSelectLanguagesDialog::TSelectLanguagesDialog(const QStringList& enabledCodes, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint), m_languages(new LanguageList(this)) {
    setWindowTitle(tr("Select languages"));
    m_languages->check(enabledCodes);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_languages);
    layout->addWidget(okCancelButtons(this));
}

} // namespace tessarine::texts
