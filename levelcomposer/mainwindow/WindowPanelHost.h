/*
 * Turns the requests of the project panels into calls on the session, the launchers, the base
 * reloader and the link, so that the panels need not know any of them.
 */
#pragma once

#include "levelcomposer/mainwindow/workbench/BaseReloader.h"
#include "levelcomposer/mainwindow/workbench/EditorLauncher.h"
#include "levelcomposer/mainwindow/workbench/ViewerLauncher.h"
#include "levelcomposer/tree/ProjectPanelHost.h"

namespace tessarine::level {

/// Passes what the panels ask of the window on to those who do it.
class WindowPanelHost : public ProjectPanelHost {
public:
    WindowPanelHost(Project& project, ProjectSession& session, ViewerLauncher& viewer, EditorLauncher& editors,
                    BaseReloader& bases, EditorDataTransfer& link)
        : ProjectPanelHost(project), m_session(session), m_viewer(viewer), m_editors(editors), m_bases(bases),
          m_link(link) {}

    void saveProject() override { m_session.saveOrExplain(); }
    void runViewer() override { m_viewer.runViewer(); }
    void runAssetComposer(int resourceId) override { m_editors.callAssetComposer(resourceId); }
    void runTextComposer(int textId) override { m_editors.callTextComposer(textId); }
    void updateResources() override { m_bases.updateResources(); }
    void updateTexts() override { m_bases.updateTexts(); }
    void sendUpdateAlwaysOneFlag(const QString& animationId) override { m_link.updateAlwaysOneFlag(animationId); }
    // With no importer set the answer is an empty string; calling an empty std::function would
    // throw instead.
    QString importHiddenConfig() override { return hiddenConfigImporter ? hiddenConfigImporter() : QString(); }

    // May be set or cleared at any time after construction, as it is looked at afresh on each
    // call.
    std::function<QString()> hiddenConfigImporter;

private:
    // These are references and nothing here owns them, so all five must outlive the host.
    ProjectSession& m_session;
    ViewerLauncher& m_viewer;
    EditorLauncher& m_editors;
    BaseReloader& m_bases;
    EditorDataTransfer& m_link;
};

} // namespace tessarine::level
