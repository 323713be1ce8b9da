/*
 * Lets the user pick a root folder and later shows a text report in the same window. The
 * constructor builds both states at once, with the report field hidden, and showResult() swaps it
 * in for the folder row and the Start button. No records are made here: path() hands out the
 * chosen folder, and showResult() takes text that is already finished.
 */
#include "textcomposer/app/dialogs/ImportTextRecordsFromDir.h"

#include "common/ui/Controls.h"

#include <QFileDialog>
#include <QLineEdit>

namespace tessarine::texts {

ImportTextRecordsFromDir::ImportTextRecordsFromDir(QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint) {
    constexpr QSize kSize(400, 363);
    setWindowTitle(tr("Dialog"));
    auto* explanation =
        new QLabel(tr("Create text records from selcted DIR.\nIf Dir contains img(.png,.jpg,.svg) \n or don't contain "
                      "subdir than it changes to TextRecord\n with dir name as it name."));
    explanation->setAlignment(Qt::AlignCenter);
    explanation->setWordWrap(true);

    const auto browse = [this] {
        return QFileDialog::getExistingDirectory(this, tr("Select Root dir"), {},
                                                 QFileDialog::ShowDirsOnly | QFileDialog::DontResolveSymlinks);
    };
    m_pathLabel = new QLabel(tr("Select Root Dir Path"));
    m_path = new PathField(browse, tr("open..."));
    // The field can't be typed into, so the user sets the folder through the browse button.
    m_path->line().setReadOnly(true);
    m_result = new QPlainTextEdit;
    m_result->setReadOnly(true);
    m_result->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    m_result->hide();

    QDialogButtonBox* buttons = okCancelButtons(*this);
    // Replaces the helper's standard buttons with Close alone. Start has the accept role, so a
    // click on it makes the box emit accepted().
    buttons->setStandardButtons(QDialogButtonBox::Close);
    m_start = buttons->addButton(tr("Start"), QDialogButtonBox::AcceptRole);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(explanation);
    layout->addStretch();
    layout->addWidget(m_pathLabel);
    layout->addWidget(m_path);
    layout->addWidget(m_result, 1);
    layout->addWidget(buttons);
    resize(kSize);
}

// Works one way: nothing here brings the folder row or Start back.
void ImportTextRecordsFromDir::showResult(const QString& report) {
    m_start->hide();
    m_pathLabel->hide();
    m_path->hide();
    m_result->setPlainText(report);
    m_result->show();
}

} // namespace tessarine::texts
