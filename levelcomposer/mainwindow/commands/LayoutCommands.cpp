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
    if (wizard.exec() != QDialog::Accepted)
        return;
    m_bench.session.changeLayouts([&] {
        for (const LayoutChoice& choice : wizard.choices()) {
            if (!hasLayout(choice))
                m_bench.project.addLayout(createLayout(m_bench.document.context(), choice));
        }
    });
}

void LayoutCommands::showDeleteLayoutDialog() {
    DeleteLayoutDialog dialog(m_bench.storage.getLayoutNames(), &m_bench.window);
    if (dialog.exec() != QDialog::Accepted)
        return;
    QStringList chosen;
    for (const int row : dialog.checkedRows())
        chosen << m_bench.document.layoutAt(row)->getName();
    if (!chosen.isEmpty())
        deleteLayouts(chosen);
}

void LayoutCommands::deleteLayouts(const QStringList& names) {
    const auto isChosen = [&](const auto& layout) { return names.contains(layout->getName()); };
    const auto areAllThatIsLeft = [&] { return std::ranges::all_of(m_bench.document.layouts(), isChosen); };
    Prompt question{Severity::Question, message(Message::Deletion),
                    message(names.size() == 1 ? Message::ConfirmDeleteLayout : Message::ConfirmDeleteLayouts),
                    Answer::Yes | Answer::Cancel, Answer::Cancel};
    for (bool isAnswered = false; !isAnswered;) {
        const bool takesAll = areAllThatIsLeft();
        question.informativeText = names.join('\n');
        if (takesAll)
            question.informativeText += '\n' + tr("The project has no other layout. All its screens and scenes are "
                                                  "deleted with it, and cannot be brought back.");
        if (m_bench.prompts.ask(question) != Answer::Yes)
            return;
        isAnswered = true;
        m_bench.session.changeLayouts([&] {
            // Somebody may have deleted the others since the question.
            isAnswered = takesAll || !areAllThatIsLeft();
            for (const QString& name : isAnswered ? names : QStringList()) {
                if (const Layout* layout = m_bench.document.layoutByName(name))
                    m_bench.project.deleteLayout(layout);
            }
        });
    }
}

} // namespace tessarine::level
