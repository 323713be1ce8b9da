#pragma once

#include "assetcomposer/app/MainForm.h"
#include "assetcomposer/app/SelectionPresenter.h"
#include "assetcomposer/base/Refusals.h"
#include "assetcomposer/base/commands/ResourceAdder.h"
#include "common/environment/FileChooser.h"

namespace tessarine::assets {

/// What the commands of the main window work with.
struct Workbench {
    MainForm& form;
    ProjectSession& session;
    SelectionPresenter& selection;
    ResourceAdder& adder;
    Progress& progress;
    Prompts& prompts;
    FileChooser& files;
};

/// Commands of the main window that belong together. A group binds its actions when it is made.
class CommandGroup : public QObject {
    Q_OBJECT

protected:
    explicit CommandGroup(const Workbench& bench);

    static constexpr char kImageFilter[] = "Image files (*.png *.jpg *.jpeg)";

    [[nodiscard]] TProject* project() const { return m_session.project(); }
    [[nodiscard]] QWidget* window() const { return &m_form.window; }

    /// Has an action run `command` on the open project.
    void bindToProject(Act id, std::function<void(TProject&)> command);
    /// The same, and then shows the selection anew, since the command may have changed any resource.
    void bindProjectChange(Act id, std::function<void(TProject&)> command);
    /// Runs `edit` on every selected resource of that kind, unless the user cancels, then requests a save.
    template <typename Resource, typename Edit>
    void editSelected(Edit edit) {
        const std::vector<Resource*> resources = m_selection.edited<Resource>();
        if (resources.empty())
            return;
        {
            const Refusals refusals(m_session.context(), "Asset Composer");
            const TProject::Batch batch(*project());
            m_progress.start(tr("Changing the selected resources..."), static_cast<int>(resources.size()));
            for (Resource* resource : resources) {
                if (m_progress.cancelled())
                    break;
                edit(*resource);
                m_progress.advance();
            }
            m_progress.finish();
        }
        m_selection.refreshMarks();
    }
    /// Hands the value of a panel's signal to a setter of the selected resources of the setter's kind.
    template <typename Panel, typename Value, typename Resource, typename Outcome>
    void connectToSelected(Panel* panel, void (Panel::*signal)(Value), Outcome (Resource::*setter)(Value)) {
        connect(panel, signal, this, [this, setter](Value value) {
            editSelected<Resource>([=](Resource& resource) { (resource.*setter)(value); });
        });
    }

    MainForm& m_form;
    const Actions& m_actions;
    ProjectSession& m_session;
    SelectionPresenter& m_selection;
    ResourceAdder& m_adder;
    Progress& m_progress;
    Prompts& m_prompts;
    FileChooser& m_files;
};

} // namespace tessarine::assets
