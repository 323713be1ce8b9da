#include "levelcomposer/mainwindow/commands/LayoutCommands.h"

#include "levelcomposer/dialogs/project/DeleteLayoutDialog.h"
#include "levelcomposer/dialogs/project/wizards/NewLayoutWizard.h"
#include "project/model/Messages.h"

#include <QMainWindow>

#include <algorithm>

namespace tessarine::level {

LayoutCommands::LayoutCommands(const Workbench& bench) : m_bench(bench) {
    bench.actions.on(Action::AddNewLayout, this, &LayoutCommands::showAddNewLayoutDialog);
    bench.actions.on(Action::DeleteLayout, this, &LayoutCommands::showDeleteLayoutDialog);
}

bool LayoutCommands::hasLayout(const LayoutChoice& choice) const {
    return std::ranges::any_of(m_bench.document.layouts(), [&](const auto& layout) {
        const LayoutVariant& variant = layout->variant();
        return variant.layoutTypeId == choice.layoutType.id && variant.marketTypeId == choice.marketType.id &&
               variant.distributionTypeId == choice.distributionType.id;
    });
}

void LayoutCommands::showAddNewLayoutDialog() {
    NewLayoutWizard wizard(m_bench.settings.layouts, &m_bench.window);
    // A new layout is copied from what this editor holds, and the save that follows needs the latest project file.
    if (wizard.exec() != QDialog::Accepted || !m_bench.session.takeInOthersWork())
        return;
    for (const LayoutChoice& choice : wizard.choices()) {
        if (!hasLayout(choice))
            m_bench.project.addLayout(createLayout(m_bench.document.context(), choice));
    }
    m_bench.session.saveIfShared();
}

void LayoutCommands::showDeleteLayoutDialog() {
    DeleteLayoutDialog dialog(m_bench.storage.getLayoutNames(), &m_bench.window);
    if (dialog.exec() != QDialog::Accepted)
        return;
    QList<const Layout*> chosen;
    for (const int row : dialog.checkedRows())
        chosen << m_bench.document.layoutAt(row);
    const Prompt question{Severity::Question, message(Message::Deletion),
                          message(chosen.size() == 1 ? Message::ConfirmDeleteLayout : Message::ConfirmDeleteLayouts),
                          Answer::Yes | Answer::Cancel, Answer::Cancel};
    if (chosen.isEmpty() || m_bench.prompts.ask(question) != Answer::Yes || !m_bench.session.takeInOthersWork())
        return;
    for (const Layout* layout : chosen)
        m_bench.project.deleteLayout(layout);
    m_bench.session.saveIfShared();
}

} // namespace tessarine::level
