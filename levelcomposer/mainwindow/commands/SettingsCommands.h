#pragma once

#include "common/ui/UtilitiesMenu.h"
#include "levelcomposer/dialogs/options/WorkModeChooser.h"
#include "levelcomposer/mainwindow/workbench/Workbench.h"

namespace tessarine::level {

/// The editor's settings and the project's options: shows their dialogs and puts what they say into effect.
class SettingsCommands : public QObject {
    Q_OBJECT

public:
    /// `sets` are those of the document.
    SettingsCommands(const Workbench& bench, ObjectTypeSets& sets);

signals:
    /// The editor's settings were accepted.
    void settingsChanged();

private:
    void showSetupEditorDialog();
    void showProjectOptionsDialog();
    [[nodiscard]] WorkModeGuard workModeGuard() const;
    void saveDownloadables(const QMap<int, QString>& packLinks);
    void loadSets();
    void createUtilitiesMenu();
    [[nodiscard]] QStringList utilityArguments() const;

    const Workbench& m_bench;
    ObjectTypeSets& m_sets;
    UtilitiesMenu m_utilitiesMenu;
    /// Where the dialog of the editor's settings was last left.
    int m_setupPage = 0;
};

} // namespace tessarine::level
