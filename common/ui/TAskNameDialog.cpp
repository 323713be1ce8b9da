/*
 * Shows a single name field and closes with OK only once the name passes: accept() asks faultOf(),
 * and askName() then hands back the text.
 */
#include "common/ui/TAskNameDialog.h"

#include "common/ui/Controls.h"

#include <QLineEdit>

namespace tessarine {

TAskNameDialog::TAskNameDialog(Prompts& prompts, QWidget* parent, Check check)
    : QDialog(parent, Qt::WindowStaysOnTopHint), m_prompts(prompts), m_check(std::move(check)),
      m_name(named<QLineEdit>("edName")) {
    constexpr int kWidth = 461;
    setWindowTitle(tr("Enter Name"));
    setLayout(column({form({{tr("Name"), m_name}}), okCancelButtons(*this)}));
    setFixedSize(kWidth, sizeHint().height());
}

QString TAskNameDialog::askName() {
    return exec() == Accepted ? m_name->text() : QString();
}

// A fault skips QDialog::accept(), so the dialog stays open with the text typed so far.
void TAskNameDialog::accept() {
    if (const QString fault = faultOf(m_name->text()); fault.isEmpty())
        QDialog::accept();
    else
        m_prompts.warn(tr("Enter name"), fault);
}

QString TAskNameDialog::faultOf(const QString& name) const {
    if (name.isEmpty())
        return tr("Please enter name");
    // An empty std::function throws when called, so a missing check counts as no fault.
    return m_check ? m_check(name) : QString();
}

} // namespace tessarine
