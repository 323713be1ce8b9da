/*
 * Collects a texts file and a target folder name for an import that adds records. The form also
 * shows a language list and the replace and update choices, all disabled, and nothing here reads
 * them. Only the folder name and the path reach the caller.
 */
#include "textcomposer/app/dialogs/TImportOtherBaseDialog.h"

#include "common/files/qt/Stamps.h"
#include "common/ui/Controls.h"
#include "textcomposer/app/dialogs/FileChoice.h"
#include "textcomposer/app/session/FileQuestions.h"
#include "textcomposer/base/Errors.h"

namespace tessarine::texts {

TImportOtherBaseDialog::TImportOtherBaseDialog(const Services& services, QWidget* parent)
    : QDialog(parent), m_prompts(services.prompts),
      m_folderName(new QLineEdit(stampOf(services.clock.now(), "yyyyMMddhhmmss"))),
      m_file(new PathField([&files = services.files] { return textsFileToOpen(files); })) {
    constexpr QSize kSize(416, 442);
    setWindowTitle(tr("Import text base"));
    auto* languages = new LanguageList;
    languages->setEnabled(false);
    setLayout(column({importTypeGroup(), form({{tr("File"), m_file}}), languages, okCancelButtons(*this)}));
    resize(kSize);
}

QWidget* TImportOtherBaseDialog::importTypeGroup() {
    auto* parameters = new QGroupBox(tr("Update && Replace params"));
    auto* byName = new QRadioButton(tr("Name"));
    byName->setChecked(true);
    auto* form = new QFormLayout(parameters);
    form->addRow(tr("Search word:"), new QLineEdit);
    form->addRow(byName, new QRadioButton(tr("Сontent")));

    auto* group = new QGroupBox(tr("Import type"));
    auto* add = new QRadioButton(tr("Add to folder:"));
    add->setChecked(true);
    auto* layout = new QVBoxLayout(group);
    layout->addWidget(add);
    layout->addWidget(m_folderName);
    for (QWidget* unoffered :
         QWidgetList{new QRadioButton(tr("Replace")), new QRadioButton(tr("Update")), parameters}) {
        // Disabling the parameter box also disables the fields inside it.
        unoffered->setEnabled(false);
        layout->addWidget(unoffered);
    }
    return group;
}

void TImportOtherBaseDialog::accept() {
    // The file is checked only once the folder name has passed, so one attempt brings up one
    // warning at most.
    if (!isFolderName(folderName()))
        warnError(m_prompts, tr(kFolderNameRule));
    else if (checkFileChosen(getFileName(), true, m_prompts))
        QDialog::accept();
}

} // namespace tessarine::texts
