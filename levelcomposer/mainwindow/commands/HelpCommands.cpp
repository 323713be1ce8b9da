/*
 * Connects the help actions to their pages and to the two about dialogs. The program's own dialog
 * is filled anew each time it is shown, so it reflects the project that is open at that moment.
 */
#include "levelcomposer/mainwindow/commands/HelpCommands.h"

#include "common/environment/Scripts.h"
#include "common/ui/AboutDialog.h"
#include "common/ui/Windows.h"
#include "levelcomposer/editors/curves/SplineDisplayerWidget.h"
#include "levelcomposer/mainwindow/workbench/ViewerLauncher.h"

#include <QApplication>
#include <QMainWindow>

namespace tessarine::level {

HelpCommands::HelpCommands(const Workbench& bench) : m_bench(bench) {
    const std::pair<Action, const char*> pages[] = {{Action::EditorHelp, "level-composer.md"},
                                                    {Action::ViewerHelp, "viewer.md"},
                                                    {Action::Learning, "first-game.md"}};
    // The lambda keeps a copy of the pointer. The array ends with the constructor, but the string
    // literals it points to last as long as the program.
    for (const auto& [action, page] : pages)
        bench.actions.on(action, this, [this, page = page] { openHelpPage(page, &m_bench.window); });
    bench.actions.on(Action::AboutQt, this, [] { QApplication::aboutQt(); });
    bench.actions.on(Action::About, this, &HelpCommands::showAboutDialog);
}

void HelpCommands::showAboutDialog() {
    AboutDialog dialog(&m_bench.window);
    if (m_bench.storage.isOpen())
        dialog.setProjectPath(m_bench.storage.getProjectFilePath());
    dialog.addField(tr("%1 path").arg(kViewerScript), viewerScriptPath());
    // Left out while no OpenGL information is known.
    if (const QString& openGl = SplineDisplayerWidget::openGlInfo(); !openGl.isEmpty())
        dialog.addField(tr("OpenGl version"), openGl);
    dialog.exec();
}

} // namespace tessarine::level
