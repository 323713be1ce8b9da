#include "textcomposer/app/dialogs/TImportExportFileDialog.h"

#include "textcomposer/base/Errors.h"

#include <QVBoxLayout>

namespace tessarine::texts {

TImportExportFileDialog::TImportExportFileDialog(Mode mode, const QStringList& enabledCodes, const Services& services,
                                                 QWidget* parent)
    : QDialog(parent), m_mode(mode), m_services(services), m_file(new PathField([this] { return browse(); }, this)),
      m_languages(new LanguageList(this)), m_option(new QCheckBox(this)) {
    constexpr QSize kSize(400, 300);
    const QString exportTitle = mode == Mode::ExportCsv ? tr("Choose CSV export file") : tr("Choose text export file");
    setWindowTitle(isImport() ? tr("Choose text import file") : exportTitle);
    setWindowFlag(Qt::WindowStaysOnTopHint, !isImport());
    m_languages->markEnabled(enabledCodes);
    m_option->setText(isImport() ? tr("Import as new record") : tr("Export empty lines"));
    m_option->setVisible(mode == Mode::ImportCsv || mode == Mode::ExportCsv);

    auto* layout = new QVBoxLayout(this);
    auto* lastRow = new QHBoxLayout;
    layout->addWidget(m_file);
    layout->addWidget(m_languages);
    layout->addLayout(lastRow);
    lastRow->addWidget(m_option);
    lastRow->addWidget(okCancelButtons(this));
    resize(kSize);
}

QString TImportExportFileDialog::browse() const {
    FileChooser& files = m_services.files;
    if (m_mode == Mode::ImportCsv)
        return files.fileToOpen(tr("Open CSV File"), tr("Texts csv files (*.csv)"));
    if (m_mode == Mode::ExportCsv)
        return files.fileToSave(tr("Save CSV File"), tr("Texts files (*.csv)"));
    return isImport() ? files.textsFileToOpen() : files.textsFileToSave();
}

void TImportExportFileDialog::accept() {
    const bool fileIsFine = m_file->namesFile(isImport(), m_services.prompts);
    if (getLanguages().isEmpty())
        warnError(m_services.prompts, tr("No one language is chosen."));
    else if (fileIsFine)
        QDialog::accept();
}

} // namespace tessarine::texts
