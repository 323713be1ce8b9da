/*
 * Adds and deletes layouts through dialogs, with the changes themselves made inside
 * `changeLayouts` of the session. What was true while a dialog was open may no longer hold there,
 * so both paths look at the document again inside that call: adding skips variants that exist by
 * then, and deleting repeats its check for objections.
 */
#include "levelcomposer/mainwindow/commands/LayoutCommands.h"

#include "common/environment/Questions.h"
#include "levelcomposer/dialogs/project/DeleteLayoutDialog.h"
#include "levelcomposer/dialogs/project/wizards/NewLayoutWizard.h"
#include "levelcomposer/tree/core/TreeItem.h"
#include "project/model/Messages.h"

#include <QMainWindow>

#include <algorithm>

namespace tessarine::level {

LayoutCommands::LayoutCommands(const Workbench& bench) : m_bench(bench) {
    bench.actions.on(Action::AddNewLayout, this, &LayoutCommands::showAddNewLayoutDialog);
    bench.actions.on(Action::DeleteLayout, this, &LayoutCommands::showDeleteLayoutDialog);
}

// Two layouts are the same variant when layout type, market and distribution all agree; one
// differing id is enough for a new layout.
bool LayoutCommands::hasLayout(const LayoutChoice& choice) const {
    return std::ranges::any_of(m_bench.document.layouts(), [&](const auto& layout) {
        const LayoutVariant& variant = layout->variant();
        return variant.layoutTypeId == choice.layoutType.id && variant.marketTypeId == choice.marketType.id &&
               variant.distributionTypeId == choice.distributionType.id;
    });
}

void LayoutCommands::showAddNewLayoutDialog() {
    NewLayoutWizard wizard(m_bench.settings.layouts, m_bench.prompts, &m_bench.window);
    if (wizard.exec() != QDialog::Accepted)
        return;
    m_bench.session.changeLayouts([&] {
        for (const LayoutChoice& choice : wizard.choices()) {
            // Asked anew for every choice, so layouts that have appeared since the wizard opened
            // are not added a second time.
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
    // Row numbers are turned into names at once, which relies on the dialog listing the layouts in
    // document order. A name can still be looked up if the layouts change later, while a row could
    // then mean another one.
    for (const int row : dialog.checkedRows())
        chosen << m_bench.document.layoutAt(row)->getName();
    if (!chosen.isEmpty())
        deleteLayouts(chosen);
}

// Checks for objections before asking, so that the user does not confirm something that cannot be
// done, and again inside `changeLayouts`. With layouts A and B, deleting A meets no objection at
// first; if B vanishes during the question, A is the last one and the second check may refuse.
void LayoutCommands::deleteLayouts(const QStringList& names) {
    Prompt question{Severity::Question, message(Message::Deletion),
                    message(names.size() == 1 ? Message::ConfirmDeleteLayout : Message::ConfirmDeleteLayouts),
                    Answer::Yes | Answer::Cancel, Answer::Cancel};
    listNames(question, names);
    if (takesAll(names) && !m_bench.document.folderTree().getScreenIDs().isEmpty())
        question.informativeText += '\n' + tr("The project has no other layout. All its screens and scenes are deleted "
                                              "with it, and cannot be brought back.");
    QString objection = objectionTo(names);
    if (objection.isEmpty()) {
        if (m_bench.prompts.ask(question) != Answer::Yes)
            return;
        m_bench.session.changeLayouts([&] {
            // Somebody may have deleted the others since the question.
            objection = objectionTo(names);
            // An objection empties the list, so either no layout is touched or all named ones that
            // still exist are deleted.
            for (const QString& name : objection.isEmpty() ? names : QStringList()) {
                if (const Layout* layout = m_bench.document.layoutByName(name))
                    m_bench.project.deleteLayout(layout);
            }
        });
    }
    if (!objection.isEmpty())
        m_bench.prompts.warn(message(Message::Warning), objection);
}

// Also true for a document without layouts, which is why `objectionTo` tests the current layout
// first.
bool LayoutCommands::takesAll(const QStringList& names) const {
    return std::ranges::all_of(m_bench.document.layouts(),
                               [&](const auto& layout) { return names.contains(layout->getName()); });
}

// Deleting some of the layouts never meets an objection, since the content stays with the others.
// For the last ones, a shared project must have no screens, and no screen or scene may be locked;
// the first locked one found is named.
QString LayoutCommands::objectionTo(const QStringList& deletedNames) const {
    const Layout* layout = m_bench.document.currentLayout();
    if (!layout || !takesAll(deletedNames))
        return {};
    // One by one they are locked and re-read, and their deletion names what a colleague has added.
    if (m_bench.storage.isShared() && !layout->getScreens().isEmpty())
        return tr("The project has no other layout. If its screens are to go, please delete them first.");
    const QList<Screen*> screens = layout->getScreens();
    const QList<Scene*> scenes = layout->getScenes();
    if (const auto locked = std::ranges::find_if(screens, &Screen::isLocked); locked != screens.end())
        return lockedText((*locked)->getName());
    const auto locked = std::ranges::find_if(scenes, &Scene::isLocked);
    return locked == scenes.end() ? QString() : lockedText((*locked)->getName());
}

} // namespace tessarine::level
