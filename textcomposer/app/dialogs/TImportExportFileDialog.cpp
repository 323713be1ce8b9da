/*
 * One dialog serves four modes, which differ in title, file dialog, option box and checks. The
 * mode is fixed at construction, and isImport() splits most of the behaviour in two. A path can be
 * browsed for or typed, and accept() lets it through only with at least one language ticked and,
 * for an export, with leave to replace an existing file.
 */
#include "textcomposer/app/dialogs/TImportExportFileDialog.h"

#include "common/ui/Controls.h"
#include "textcomposer/app/dialogs/FileChoice.h"
#include "textcomposer/app/session/FileQuestions.h"
#include "textcomposer/base/Errors.h"

#include <QFileInfo>

namespace tessarine::texts {

TImportExportFileDialog::TImportExportFileDialog(Mode mode, const QStringList& enabledCodes, const Services& services,
                                                 QWidget* parent)
    : QDialog(parent), m_mode(mode), m_services(services),
      m_file(new PathField([this] { return m_browsedFile = browse(); })), m_languages(new LanguageList),
      m_option(new QCheckBox) {
    constexpr QSize kSize(400, 330);
    const QString exportTitle = mode == Mode::ExportCsv ? tr("Choose CSV export file") : tr("Choose text export file");
    setWindowTitle(isImport() ? tr("Choose text import file") : exportTitle);
    setWindowFlag(Qt::WindowStaysOnTopHint, !isImport());
    m_languages->markEnabled(enabledCodes);
    m_option->setText(isImport() ? tr("Import as new record") : tr("Export empty lines"));

    auto* languages = new QLabel(tr("Languages (green: those of this project)"));
    setLayout(column({form({{tr("File"), m_file}}), languages, m_languages, row({m_option, okCancelButtons(*this)})}));
    // Only the CSV modes offer the option. In the XML modes the box stays hidden and unticked, so
    // isOptionChecked() gives false.
    m_option->setVisible(mode == Mode::ImportCsv || mode == Mode::ExportCsv);
    resize(kSize);
}

QString TImportExportFileDialog::browse() const {
    FileChooser& files = m_services.files;
    if (m_mode == Mode::ImportCsv)
        return files.openFile(tr("Open CSV File"), {}, tr("Texts csv files (*.csv)"));
    if (m_mode == Mode::ExportCsv)
        return files.saveFile(tr("Save CSV File"), {}, tr("Texts files (*.csv)"));
    return isImport() ? textsFileToOpen(files) : textsFileToSave(files);
}

void TImportExportFileDialog::accept() {
    // Checked before the languages, so a user who has left out both gets both warnings.
    const bool fileIsFine = checkFileChosen(getFileName(), isImport(), m_services.prompts);
    if (getLanguages().isEmpty())
        warnError(m_services.prompts, tr("No one language is chosen."));
    else if (fileIsFine && (isImport() || mayReplaceFile()))
        QDialog::accept();
}

bool TImportExportFileDialog::mayReplaceFile() {
    const QString path = getFileName();
    // A file picked by browsing and left as it was is not asked about twice. If the user picks
    // a.csv and then types b.csv over it, the paths differ, and an existing b.csv brings up the
    // question, with No as the default.
    return path == m_browsedFile || !QFileInfo::exists(path) ||
           m_services.prompts.confirm(windowTitle(), tr("%1 already exists.\nDo you want to replace it?").arg(path),
                                      Answer::No);
}

} // namespace tessarine::texts
