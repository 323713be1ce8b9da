#pragma once

#include "assetcomposer/app/MainForm.h"
#include "assetcomposer/app/SelectionPresenter.h"
#include "assetcomposer/base/commands/ResourceAdder.h"
#include "common/environment/FileChooser.h"

namespace tessarine::assets {

/// What the commands of the main window work with.
struct Workbench {
    MainForm& form;
    ProjectSession& session;
    SelectionPresenter& selection;
    ResourceAdder& adder;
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
    /// Hands the value of a panel's signal to a setter of the shown resource, when that is of the setter's kind.
    template <typename Panel, typename Value, typename Resource, typename Outcome>
    void connectToShown(Panel* panel, void (Panel::*signal)(Value), Outcome (Resource::*setter)(Value)) {
        connect(panel, signal, this, [this, setter](Value value) {
            if (auto* resource = m_selection.shown<Resource>()) {
                (resource->*setter)(value);
                m_selection.refreshMarks();
            }
        });
    }

    MainForm& m_form;
    const Actions& m_actions;
    ProjectSession& m_session;
    SelectionPresenter& m_selection;
    ResourceAdder& m_adder;
    Prompts& m_prompts;
    FileChooser& m_files;
};

} // namespace tessarine::assets
