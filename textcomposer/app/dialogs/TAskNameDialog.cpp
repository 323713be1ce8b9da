/*
 * Asks for a name in a single line, and its accept() keeps the dialog open with a warning while
 * the line is empty.
 */
#include "textcomposer/app/dialogs/TAskNameDialog.h"

#include <QVBoxLayout>

namespace tessarine::texts {

TAskNameDialog::TAskNameDialog(Prompts& prompts, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint), m_prompts(prompts), m_name(new QLineEdit(this)) {
    constexpr int kWidth = 461;
    setWindowTitle(tr("Enter Name"));
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_name);
    layout->addWidget(okCancelButtons(this));
    // Needs the filled layout, since the fixed height is taken from its size hint.
    setFixedSize(kWidth, layout->sizeHint().height());
}

void TAskNameDialog::accept() {
    if (getName().isEmpty())
        m_prompts.warn(tr("Enter name"), tr("Please enter name"));
    else
        QDialog::accept();
}

} // namespace tessarine::texts
