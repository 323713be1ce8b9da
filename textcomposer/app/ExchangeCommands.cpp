/*
 * Runs the commands that bring texts in or out. Each asks through a modal dialog, passes the
 * answers to the import and export functions and then tells the session what changed. The ways of
 * telling differ: imported texts, new languages and converted Arabic go through announceChange, a
 * copy from another base goes to saveChanges, and added records only mark the base as unsaved.
 * Opening a resource file replaces the base instead of changing it.
 */
#include "textcomposer/app/ExchangeCommands.h"

#include "textcomposer/app/dialogs/ImportTextRecordsFromDir.h"
#include "textcomposer/app/dialogs/TImportOtherBaseDialog.h"
#include "textcomposer/app/dialogs/TOpenResourceDialog.h"
#include "textcomposer/app/dialogs/TResourceTreeDialog.h"
#include "textcomposer/app/dialogs/TSelectLanguagesDialog.h"
#include "textcomposer/base/exchange/FolderImport.h"
#include "textcomposer/base/exchange/RecordCopy.h"
#include "textcomposer/base/exchange/TextsExport.h"
#include "textcomposer/base/exchange/TextsImport.h"

#include <QFileInfo>

namespace tessarine::texts {

// Marks the base first, so that whoever listens to currentChanged already finds the session
// unsaved.
void ExchangeCommands::announceChange() {
    m_session.setUnsaved();
    emit m_session.currentChanged();
}

void ExchangeCommands::importOrExport(Mode mode) {
    TTextsFile* base = m_session.base();
    if (!base)
        return;
    TImportExportFileDialog dialog(mode, base->enabledLanguages(), m_session.services(), m_window);
    if (dialog.exec() != QDialog::Accepted)
        return;
    const QString path = dialog.getFileName();
    const QStringList codes = dialog.getLanguages();
    switch (mode) {
    case Mode::ExportXml:
        exportXml(*base, path, codes, prompts());
        break;
    case Mode::ExportCsv:
        // The dialog's one option has two uses: here it is handed on to the export, while for a
        // CSV import it picks importCsvAsNew instead of importCsv.
        exportTxt(*base, path, codes, dialog.isOptionChecked(), prompts());
        break;
    case Mode::ImportXml:
        // Only an import that returns true marks the base as unsaved and redraws the current text.
        if (importXml(*base, path, codes, prompts()))
            announceChange();
        break;
    case Mode::ImportCsv:
        if ((dialog.isOptionChecked() ? importCsvAsNew : importCsv)(*base, path, codes, prompts())) {
            announceChange();
            m_session.services().link.send(peer::kLevelComposer, Command::UpdateTextResources);
        }
        break;
    }
}

void ExchangeCommands::importFromOtherBase() {
    TImportOtherBaseDialog dialog(m_session.services(), m_window);
    // The base is tested before exec, so without one the dialog never appears.
    if (!m_session.base() || dialog.exec() != QDialog::Accepted)
        return;
    const std::optional<TextsSource> source = readTextsSource(dialog.getFileName(), prompts());
    if (source && importBaseIntoFolder(*m_session.base(), *source, dialog.folderName(), prompts()))
        m_session.saveChanges();
}

void ExchangeCommands::createTextRecordsFromFolder() {
    ImportTextRecordsFromDir dialog(m_window);
    if (!m_session.base() || dialog.exec() != QDialog::Accepted || dialog.path().isEmpty())
        return;
    FolderImport folders(*m_session.base());
    folders.createRecordsFromFolder(dialog.path());
    // The base becomes unsaved only if the import touched it, but the report is shown either way,
    // in a second run of the same dialog.
    if (folders.changedBase())
        m_session.setUnsaved();
    dialog.showResult(folders.report());
    dialog.exec();
}

QString ExchangeCommands::askResourceFile() {
    TOpenResourceDialog dialog(m_session.services().files, m_window);
    if (dialog.exec() != QDialog::Accepted || dialog.getFileName().isEmpty())
        return {};
    return QFileInfo(dialog.getFileName()).absoluteFilePath();
}

void ExchangeCommands::addTextRecordsFromResource() {
    TTextsFile* base = m_session.base();
    if (!base)
        return;
    // A base that already has a resource file uses that one without asking. Otherwise the user
    // picks a file, and the flag tells addTextRecords which case it is.
    const bool ownResources = !base->resourceFile().isEmpty();
    const QString path = ownResources ? base->resourceFile() : askResourceFile();
    if (path.isEmpty())
        return;
    if (TResourceTreeDialog dialog(path, prompts(), m_window); dialog.exec() == QDialog::Accepted) {
        addTextRecords(*base, m_session.currentOrTopFolder(), dialog.images(), ownResources);
        m_session.setUnsaved();
    }
}

void ExchangeCommands::openResourceFile() {
    // Unsaved texts are settled first, because createTextsFile below opens a new base. If
    // maybeSave returns false, the path stays empty and nothing happens.
    const QString path = m_session.maybeSave() ? askResourceFile() : QString();
    if (path.isEmpty())
        return;
    if (TResourceTreeDialog dialog(path, prompts(), m_window); dialog.exec() == QDialog::Accepted)
        m_session.createTextsFile(path, dialog.images());
}

void ExchangeCommands::selectLanguages() {
    TTextsFile* base = m_session.base();
    if (!base)
        return;
    if (TSelectLanguagesDialog dialog(base->enabledLanguages(), m_window); dialog.exec() == QDialog::Accepted) {
        base->setLanguages(dialog.getLanguages());
        announceChange();
    }
}

void ExchangeCommands::convertArabic() {
    if (!m_session.base())
        return;
    m_session.base()->convertArabic();
    announceChange();
}

} // namespace tessarine::texts
