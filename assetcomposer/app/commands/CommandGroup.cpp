/*
 * Keeps the shared parts of the main window for the command groups and wraps their commands, so
 * that each runs only while a project is open.
 */
#include "assetcomposer/app/commands/CommandGroup.h"

namespace tessarine::assets {

CommandGroup::CommandGroup(const Workbench& bench)
    : m_form(bench.form), m_actions(bench.form.actions), m_session(bench.session), m_selection(bench.selection),
      m_adder(bench.adder), m_progress(bench.progress), m_prompts(bench.prompts), m_files(bench.files) {}

void CommandGroup::bindToProject(Act id, std::function<void(TProject&)> command) {
    m_actions.bind(id, this, [this, command = std::move(command)] {
        if (project())
            command(*project());
    });
}

void CommandGroup::bindProjectChange(Act id, std::function<void(TProject&)> command) {
    bindToProject(id, [this, command = std::move(command)](TProject& project) {
        // An unfinished pivot edit is settled before the command, which may change or remove the
        // resource it belongs to.
        m_selection.settlePivotEdit();
        command(project);
        m_selection.refresh();
    });
}

} // namespace tessarine::assets
