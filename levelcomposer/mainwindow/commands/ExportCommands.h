#pragma once

#include "levelcomposer/dialogs/exchange/ExportScaleDialog.h"
#include "levelcomposer/mainwindow/workbench/Workbench.h"

namespace tessarine::level {

/// Turns the project into a build: through the Export program, or in this process when the project is shared.
class ExportCommands : public QObject {
    Q_OBJECT

public:
    explicit ExportCommands(const Workbench& bench);

private:
    void exportProject();
    [[nodiscard]] bool askForSettings();
    void startExportProgram();
    /// Gives the folder of the build, or nothing.
    QString exportHere();

    /// The Export program has ended; the folder is empty when it made no build.
    void endExport(const QString& buildFolder);
    void deploy(const QString& buildFolder, const PlatformTypeDef& platform);
    void play(const QString& folder, const PlatformTypeDef& platform);
    /// Leads to the folder that the build lies in.
    void showEndExportDialog(const QString& buildFolder);

    void readProjectOptions();
    [[nodiscard]] const PlatformTypeDef* chosenPlatform() const;

    const Workbench& m_bench;
    /// Of the last export that was started here.
    ExportChoice m_choice;
    /// Whether the Export program works for this window: scripts start it, too.
    bool m_awaitsBuild = false;
};

} // namespace tessarine::level
