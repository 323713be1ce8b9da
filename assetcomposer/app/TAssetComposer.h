#pragma once

#include "assetcomposer/app/commands/AddCommands.h"
#include "assetcomposer/app/commands/AnimationCommands.h"
#include "assetcomposer/app/commands/CheckCommands.h"
#include "assetcomposer/app/commands/ProjectCommands.h"
#include "assetcomposer/app/commands/PropertyEdits.h"
#include "assetcomposer/app/commands/TreeActions.h"
#include "assetcomposer/app/commands/ViewerCommands.h"
#include "assetcomposer/app/dialogs/AnalyserDialog.h"
#include "assetcomposer/app/dialogs/FindItemDialog.h"
#include "assetcomposer/app/session/CommandLine.h"
#include "common/ui/DialogProgress.h"
#include "common/ui/UtilitiesMenu.h"

#include <QMainWindow>

namespace tessarine::assets {

/// AssetComposer's main window: the owner of the form, the open project and the groups of commands.
class TAssetComposer : public QMainWindow {
    Q_OBJECT

public:
    /// The world outside the window. It outlives the window.
    struct Services {
        Prompts& prompts;
        FileChooser& files;
        Clock& clock;
        ProcessStarter& starter;
        ProjectLink& link;
    };

    explicit TAssetComposer(const Services& services);
    ~TAssetComposer() override;

    /// Opens the project that the program was started for, and does what else the command line asks.
    void start(const CommandLine& commandLine);

    [[nodiscard]] ProjectSession& session() { return m_session; }
    [[nodiscard]] MainForm& form() { return m_form; }

signals:
    /// Another program has asked this one to quit, and nothing is left to save.
    void stopped();

protected:
    bool event(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void bindWindowActions();
    void restoreLayout();
    void UpdateUi();
    /// Brings the project and its files in step, unless some command is at work on them.
    void catchUp();
    void showProjectInStatusBar();
    void loadUtilitiesMenu();
    [[nodiscard]] QStringList utilityArguments() const;
    void ShowOptions();
    void showAbout();

    ProjectSession m_session;
    MainForm m_form;
    SelectionPresenter m_selection{m_form, m_session};
    DialogProgress m_progress{this};
    ResourceAdder m_adder{m_session.context(), m_progress, m_session.lastDir()};
    EditorDataTransfer m_link;
    const Workbench m_bench;

    ProjectCommands m_projectCommands{m_bench};
    AddCommands m_addCommands{m_bench};
    TreeActions m_treeActions{m_bench, m_link};
    CheckCommands m_checkCommands{m_bench, m_link};
    PropertyEdits m_propertyEdits{m_bench};
    AnimationCommands m_animationCommands{m_bench, m_link};
    ViewerCommands m_viewerCommands{m_bench};

    FindItemDialog m_findDialog{m_session, m_form.tree, this};
    AnalyserDialog m_analyser{m_session, m_form.tree, m_bench.files, this};
    UtilitiesMenu m_utilities;
    /// The user has come back to this window, maybe from a program that has changed the project.
    bool m_returned = false;
};

} // namespace tessarine::assets
