/*
 * Asks for a name and accepts only one that passes the caller's check. askForName() keeps the
 * check and runs the dialog; OK leads to accept(), which hands the typed text to the check and
 * either ends the dialog or shows the reason for the refusal.
 */
#include "levelcomposer/editors/stat/CreateStatDialog.h"

#include "common/ui/Controls.h"
#include "levelcomposer/editors/stat/TreeModelStat.h"
#include "project/model/Messages.h"

namespace tessarine::level {

CreateStatDialog::CreateStatDialog(Prompts& prompts, QWidget* parent)
    : QDialog(parent), m_prompts(prompts), m_name(named<QLineEdit>("nameLineEdit")) {
    setObjectName("CreateStatDialog");
    QPushButton* ok =
        fillDialog(*this, tr("New item creation"), {form({{tr("Name"), m_name}})}).button(QDialogButtonBox::Ok);
    ok->setEnabled(false);
    connect(m_name, &QLineEdit::textChanged, ok,
            [ok](const QString& text) { ok->setEnabled(!text.trimmed().isEmpty()); });
    constexpr QSize kLeastSize(280, 98);
    setFixedSize(sizeHint().expandedTo(kLeastSize));
}

std::optional<QString> CreateStatDialog::askForName(Check check) {
    m_check = std::move(check);
    // The text of the last question is still there, and selecting it lets the user type over it.
    m_name->selectAll();
    m_name->setFocus();
    return exec() == Accepted ? std::optional(m_name->text()) : std::nullopt;
}

void CreateStatDialog::accept() {
    // A refusal does not reach QDialog::accept(), so the dialog stays open and the text can be
    // mended.
    switch (m_check(m_name->text())) {
    case StatEvents::NameCheck::Fine:
        return QDialog::accept();
    case StatEvents::NameCheck::NotPositive:
        return showError(m_prompts, tr("group name had to be integer that is greater than 0"));
    case StatEvents::NameCheck::Taken:
        return showError(m_prompts, TreeModelStat::nameTakenText());
    case StatEvents::NameCheck::Malformed:
        return showError(m_prompts, tr("A name is made of Latin letters, digits, \"_\", \"-\" and \"+\"."));
    }
}

} // namespace tessarine::level
