/*
 * Shows the language list with the given codes already ticked; getLanguages() reads the boxes anew
 * at every call.
 */
#include "textcomposer/app/dialogs/TSelectLanguagesDialog.h"

#include "common/ui/Controls.h"

namespace tessarine::texts {

TSelectLanguagesDialog::TSelectLanguagesDialog(const QStringList& enabledCodes, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint), m_languages(new LanguageList(this)) {
    setWindowTitle(tr("Select languages"));
    m_languages->check(enabledCodes);
    setLayout(column({m_languages, okCancelButtons(*this)}));
}

} // namespace tessarine::texts
