#pragma once

#include "common/ui/PathField.h"
#include "textcomposer/app/dialogs/LanguageList.h"
#include "textcomposer/app/session/TextsSession.h"

#include <QDialog>
#include <QLineEdit>

namespace tessarine::texts {

/// Asks for a texts file and the folder to copy its records into. Adding is the one kind of import on offer.
class TImportOtherBaseDialog : public QDialog {
    Q_OBJECT

public:
    TImportOtherBaseDialog(const Services& services, QWidget* parent);

    [[nodiscard]] QString folderName() const { return m_folderName->text(); }
    [[nodiscard]] QString getFileName() const { return m_file->path().trimmed(); }

    void accept() override;

private:
    [[nodiscard]] QWidget* importTypeGroup();

    Prompts& m_prompts;
    QLineEdit* m_folderName;
    PathField* m_file;
};

} // namespace tessarine::texts
