#pragma once

#include "common/environment/ProcessStarter.h"
#include "export/app/EditorDataTransfer.h"
#include "export/app/OptionsForExport.h"
#include "export/pipeline/ExportParams.h"
#include "project/storage/ProjectDataManager.h"

#include <QTimer>

namespace tessarine::exporting {

/// The outside world of the Export program.
struct ExportServices {
    Prompts& prompts;
    Progress& progress;
    Clock& clock;
    ProcessStarter& starter;
    ProjectLink& link;
};

/// The life of the Export program: it opens a project, exports it once when the hub has registered it, tells the
/// editors, and ends.
class ExportSession : public QObject {
    Q_OBJECT

public:
    /// `settings` are loaded, and outlive this object like the services.
    ExportSession(const ExportServices& services, level::EditorSettings& settings);

    /// Opens the project that the arguments name and asks for its registration.
    void start(const ExportArguments& arguments);
    /// Cancels a running export, which then ends the program, and gives false. Otherwise closes the project.
    bool requestClose();
    /// Takes in what the other editors may have changed while this program was in the background.
    void reloadBases();

    /// 1 when the arguments asked for an export and there is none.
    [[nodiscard]] int exitCode() const { return m_params.isEmpty() || m_succeeded ? 0 : 1; }
    [[nodiscard]] const level::ProjectDataManager& storage() const { return m_storage; }
    [[nodiscard]] OptionsForExport& options() { return m_options; }

signals:
    /// A project was opened or closed.
    void projectChanged();
    /// No export is going to start. A user may still want to look at the window.
    void idle();
    /// The program has done its work.
    void finished();

private:
    enum class State { Waiting, Exporting, Done };

    bool openProject(const QString& path);
    void closeProject();
    void onRegistrationRefused(const QString& reason);
    void autosaveEntireProject();

    void startExport();
    /// Gives the folder that the editors are told of.
    QString exportProject();
    QString runExport(const ExportParams& params);

    ExportServices m_services;
    level::EditorSettings& m_settings;
    level::ObjectTypeSets m_sets;
    level::ProjectDocument m_document{m_sets, m_services.prompts};
    level::ProjectDataManager m_storage{m_document, m_sets, m_settings, m_services.clock};
    EditorDataTransfer m_transfer{m_services.link};
    OptionsForExport m_options = OptionsForExport::readOptionsForExport();
    QTimer m_autosaveTimer;

    QMap<QString, QString> m_params;
    QStringList m_skippedWarnings;
    State m_state = State::Waiting;
    bool m_succeeded = false;
    bool m_closeRequested = false;
    bool m_resourcesChanged = false;
};

} // namespace tessarine::exporting
