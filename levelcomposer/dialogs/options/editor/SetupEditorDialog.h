#pragma once

#include "levelcomposer/dialogs/forms/FormFields.h"
#include "levelcomposer/dialogs/options/WorkModeChooser.h"
#include "project/settings/EditorOptions.h"

#include <QDialog>

class QTabWidget;

namespace tessarine::level {

/// Edits LevelComposer's own preferences. OK stores them and puts the style and the folders into effect; the caller
/// sees to the catalogue, the language, the autosave timer, the tool bar, the Utilities menu and the guides.
class SetupEditorDialog : public QDialog {
    Q_OBJECT

public:
    SetupEditorDialog(EditorOptions& options, const WorkModeGuard& guard, Prompts& prompts, QWidget* parent);

    [[nodiscard]] int page() const;
    void setPage(int index);

    void accept() override;
    void reject() override;

private:
    QWidget* createGeneralPage();
    QWidget* createInterfacePage();
    QWidget* createScenePage();
    QWidget* createExportPage();
    QWidget* createDeployPage();
    QWidget* createBackupPage();
    QWidget* createScriptsPage();
    /// Shows the folder in effect, which becomes the custom one only when the user changes it.
    PathField* customFolder(const char* name, const QString& caption, const QString& inEffect, QString& value);
    QWidget* colorRow(const QString& caption, GuideColor& value);

    EditorOptions& m_options;
    FormFields m_fields;
    QTabWidget* m_tabs = nullptr;
    WorkModeChooser* m_workMode;
};

} // namespace tessarine::level
