#pragma once

#include "levelcomposer/dialogs/project/SessionQuestions.h"
#include "levelcomposer/dialogs/project/wizards/NewProjectWizard.h"
#include "levelcomposer/link/EditorDataTransfer.h"

#include <memory>

namespace tessarine::level {

/// Puts the questions of the project commands to the user as dialogs.
class SessionDialogs : public SessionQuestions {
public:
    /// All of these outlive the dialogs.
    SessionDialogs(QWidget& window, const EditorSettings& settings, Prompts& prompts, FileChooser& files,
                   const EditorDataTransfer& link)
        : m_window(window), m_settings(settings), m_prompts(prompts), m_files(files), m_link(link) {}

    bool askNewProject(const std::function<bool(const NewProject&)>& create) override;
    std::optional<QString> askProjectName() override;
    std::optional<SaveMode> askSaveMode(SaveMode present) override;
    std::optional<ViewerStartOptions> askViewerOptions() override;
    bool awaitResourceSave() override;
    [[nodiscard]] bool isAsking() const override;

    /// The next wizard is built in the language of that moment.
    void retranslate() { m_wizard.reset(); }

private:
    QWidget& m_window;
    const EditorSettings& m_settings;
    Prompts& m_prompts;
    FileChooser& m_files;
    const EditorDataTransfer& m_link;
    std::unique_ptr<NewProjectWizard> m_wizard;
};

} // namespace tessarine::level
