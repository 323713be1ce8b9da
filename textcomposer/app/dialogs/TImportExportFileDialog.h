#pragma once

#include "common/ui/PathField.h"
#include "textcomposer/app/dialogs/LanguageList.h"
#include "textcomposer/app/session/TextsSession.h"

#include <QCheckBox>
#include <QDialog>

namespace tessarine::texts {

/// Asks for the file and the languages of an import or an export.
class TImportExportFileDialog : public QDialog {
    Q_OBJECT

public:
    enum class Mode { ImportXml, ExportXml, ImportCsv, ExportCsv };

    TImportExportFileDialog(Mode mode, const QStringList& enabledCodes, const Services& services, QWidget* parent);

    [[nodiscard]] QString getFileName() const { return m_file->path().trimmed(); }
    [[nodiscard]] QStringList getLanguages() const { return m_languages->checkedCodes(); }
    /// "Import as new record" or "Export empty lines".
    [[nodiscard]] bool isOptionChecked() const { return m_option->isChecked(); }

    void accept() override;

private:
    [[nodiscard]] bool isImport() const { return m_mode == Mode::ImportXml || m_mode == Mode::ImportCsv; }
    [[nodiscard]] QString browse() const;
    [[nodiscard]] bool mayReplaceFile();

    Mode m_mode;
    Services m_services;
    PathField* m_file;
    /// The last choice in the file dialog, which has asked about a file that it replaces.
    QString m_browsedFile;
    LanguageList* m_languages;
    QCheckBox* m_option;
};

} // namespace tessarine::texts
