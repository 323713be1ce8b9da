#pragma once

#include "levelcomposer/editors/EditorServices.h"
#include "levelcomposer/editors/core/EffectArchive.h"

#include <QDialog>

class QComboBox;
class QLineEdit;

namespace tessarine::level {

/// Lets the user open an effect archive and choose one of its effects. The archive stays open for the next time.
class ObjectEffectImportWizard : public QDialog {
    Q_OBJECT

public:
    ObjectEffectImportWizard(const EditorServices& services, QWidget* parent);

    /// Of the chosen effect, once the wizard was accepted.
    [[nodiscard]] Result<EffectArchive::Package> buildExportRes() const;

private:
    void openArchive();

    EditorServices m_services;
    QLineEdit* m_path;
    QComboBox* m_effects;
    QPushButton* m_ok;
    std::unique_ptr<EffectArchive> m_archive;
};

} // namespace tessarine::level
