#pragma once

#include "common/ui/PathField.h"
#include "textcomposer/app/Settings.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialog>
#include <QSpinBox>

namespace tessarine::texts {

/// Edits the program's own settings. A style is previewed at once, and Cancel puts the stored one back.
class TOptionsDialog : public QDialog {
    Q_OBJECT

public:
    TOptionsDialog(EditorOptions options, QWidget* parent);

    void accept() override;
    void reject() override;

private:
    [[nodiscard]] QLayout* editorPage();
    [[nodiscard]] QLayout* autosavePage();

    EditorOptions m_options;
    QCheckBox* m_levelComposerTheme = new QCheckBox(tr("Load LevelComposer Theme"));
    QComboBox* m_styleSheets = new QComboBox;
    QCheckBox* m_deleteWarning = new QCheckBox(tr("Show Delete record warning dialog"));
    PathField* m_dictionaryPath = new PathField(tr("Select dir config file"), tr("Dir config file (*.ini)"));
    QCheckBox* m_autosaveAlert = new QCheckBox(tr("Show autosave alert"));
    QSpinBox* m_autosaveMinutes = new QSpinBox;
};

} // namespace tessarine::texts
