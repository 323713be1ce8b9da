/*
 * Puts questions to the user as modal dialogs and returns the outcome as a plain value, where an
 * empty optional or false means that the user did not accept. The small dialogs are built anew for
 * every question, while the wizard for new projects is kept between calls.
 */
#include "levelcomposer/dialogs/project/SessionDialogs.h"

#include "common/ui/Windows.h"
#include "levelcomposer/dialogs/project/ProjectWorningDialog.h"
#include "levelcomposer/dialogs/project/ResourceSaveOngoingDialog.h"
#include "levelcomposer/dialogs/project/StartViewerWithDiffTime.h"
#include "project/model/Messages.h"
#include "project/settings/ScreenSettings.h"
#include "project/storage/ProjectDataManager.h"

#include <QApplication>
#include <QInputDialog>

namespace tessarine::level {

bool SessionDialogs::askNewProject(const std::function<bool(const NewProject&)>& create) {
    // Built on first use and kept until `retranslate` drops it, so `reset` has to run before every
    // showing.
    if (!m_wizard)
        m_wizard = std::make_unique<NewProjectWizard>(m_settings, m_prompts, m_files, &m_window);
    m_wizard->reset(create);
    return m_wizard->exec() == QDialog::Accepted;
}

std::optional<QString> SessionDialogs::askProjectName() {
    ProjectWorningDialog dialog(windowInUse(&m_window));
    return dialog.exec() == QDialog::Accepted ? std::optional(dialog.getProjectName()) : std::nullopt;
}

std::optional<SaveMode> SessionDialogs::askSaveMode(SaveMode present) {
    const QStringList modes{ProjectDataManager::saveModeText(SaveMode::OneFile),
                            ProjectDataManager::saveModeText(SaveMode::Split)};
    bool accepted = false;
    // `getItem` returns a text even when the user cancels, so `accepted` decides. The chosen mode
    // is then recognised by comparing its text with the first entry.
    const QString chosen =
        QInputDialog::getItem(windowInUse(&m_window), message(Message::SaveProject), QObject::tr("Save mode:"), modes,
                              modes.indexOf(ProjectDataManager::saveModeText(present)), false, &accepted);
    if (!accepted)
        return std::nullopt;
    return chosen == modes.first() ? SaveMode::OneFile : SaveMode::Split;
}

std::optional<ViewerStartOptions> SessionDialogs::askViewerOptions() {
    StartViewerWithDiffTime dialog(loadScreenSettings(), windowInUse(&m_window));
    return dialog.exec() == QDialog::Accepted ? std::optional(dialog.options()) : std::nullopt;
}

bool SessionDialogs::awaitResourceSave() {
    return ResourceSaveOngoingDialog(m_link, windowInUse(&m_window)).exec() == QDialog::Accepted;
}

bool SessionDialogs::isAsking() const {
    // Takes in any modal window or open popup of the application, such as a menu, and not just the
    // dialogs opened here.
    return QApplication::activeModalWidget() || QApplication::activePopupWidget();
}

} // namespace tessarine::level
