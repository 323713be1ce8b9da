#include "textcomposer/app/dialogs/TImportOtherBaseDialog.h"

#include <QFormLayout>
#include <QGroupBox>
#include <QRadioButton>

namespace tessarine::texts {

TImportOtherBaseDialog::TImportOtherBaseDialog(const Services& services, QWidget* parent)
    : QDialog(parent), m_prompts(services.prompts),
      m_folderName(new QLineEdit(services.clock.now().toString("yyyyMMddhhmmss"), this)),
      m_file(new PathField([&files = services.files] { return files.textsFileToOpen(); }, this)) {
    constexpr QSize kSize(416, 442);
    setWindowTitle(tr("Import text base"));
    auto* languages = new LanguageList(this);
    languages->setEnabled(false);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(importTypeGroup());
    layout->addWidget(m_file);
    layout->addWidget(languages);
    layout->addWidget(okCancelButtons(this));
    resize(kSize);
}

QWidget* TImportOtherBaseDialog::importTypeGroup() {
    auto* parameters = new QGroupBox(tr("Update && Replace params"));
    auto* byName = new QRadioButton(tr("Name"));
    byName->setChecked(true);
    auto* form = new QFormLayout(parameters);
    form->addRow(tr("Search word:"), new QLineEdit);
    form->addRow(byName, new QRadioButton(tr("Сontent")));

    auto* group = new QGroupBox(tr("Import type"), this);
    auto* add = new QRadioButton(tr("Add to folder:"));
    add->setChecked(true);
    auto* layout = new QVBoxLayout(group);
    layout->addWidget(add);
    layout->addWidget(m_folderName);
    for (QWidget* unoffered :
         QWidgetList{new QRadioButton(tr("Replace")), new QRadioButton(tr("Update")), parameters}) {
        unoffered->setEnabled(false);
        layout->addWidget(unoffered);
    }
    return group;
}

void TImportOtherBaseDialog::accept() {
    if (m_file->namesFile(true, m_prompts))
        QDialog::accept();
}

} // namespace tessarine::texts
