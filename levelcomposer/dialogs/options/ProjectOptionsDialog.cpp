/*
 * Gathers the pages of the project's options in one dialog, with a list of titles that switches
 * between them. On OK, accept() first asks each page to check its input, then takes in others'
 * changes, then lets the pages save into the shared settings and finally writes these out. A
 * refusal or a failed take-in keeps the dialog open before any page's saveOptions() has run.
 */
#include "levelcomposer/dialogs/options/ProjectOptionsDialog.h"

#include "common/environment/Log.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "levelcomposer/dialogs/options/AppIcfDebugOptions.h"
#include "levelcomposer/dialogs/options/AppIcfProjectOptions.h"
#include "levelcomposer/dialogs/options/GeneralProjectOptions.h"
#include "levelcomposer/dialogs/options/OptionsDialog.h"
#include "levelcomposer/dialogs/options/ViewerXMLOptions.h"
#include "levelcomposer/dialogs/options/profiles/ProfilesDialog.h"
#include "project/model/Messages.h"

#include <QListWidget>
#include <QStackedWidget>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr QSize kFirstSize(920, 560);
constexpr QSize kIconSize(24, 24);
constexpr int kSpacing = 4;

} // namespace

ProjectOptionsDialog::ProjectOptionsDialog(ProjectOptionsContext context, QWidget* parent)
    : QDialog(parent), m_context(std::move(context)), m_titles(named<QListWidget>("listWidget")),
      m_stack(new QStackedWidget) {
    // Pages get m_context and not the argument, which has been moved from; some keep references
    // into it.
    addPage(new GeneralProjectOptions(m_context), "General Options", "settings");
    addPage(new OptionsDialog(m_context), "Project Options", "checklist");
    addPage(new ProfilesDialog(m_context.document), "Profiles Manager", "package");
    addPage(new AppIcfProjectOptions(m_context.settings.icf, m_context.imageNames, m_context.prompts), "Appicf Options",
            "screen");
    addPage(new AppIcfDebugOptions(m_context.settings), "Debug Options", "debug");
    addPage(new ViewerXMLOptions(m_context.projectFolder + "/viewer.xml", m_context.prompts), "Viewer.xml Options",
            "devices");

    m_titles->setIconSize(kIconSize);
    m_titles->setSpacing(kSpacing);
    // Measured after the titles, icons and spacing are set, as each of them affects the width; the
    // extra 16 pixels leave room for the spacing.
    m_titles->setFixedWidth(m_titles->sizeHintForColumn(0) + 4 * kSpacing);
    connect(m_titles, &QListWidget::currentRowChanged, m_stack, &QStackedWidget::setCurrentIndex);
    m_titles->setCurrentRow(0);

    fillDialog(*this, tr("Project Options..."), {rowWidget({m_titles, m_stack})});
    resize(kFirstSize);
}

// A title's row, the page's index in the stack and its place in m_pages must agree, so pages are
// added only here. The page must already have its layout, whose margins are removed.
void ProjectOptionsDialog::addPage(ProjectOptionsWidget* page, const QString& title, const QString& iconName) {
    page->layout()->setContentsMargins({});
    m_pages.push_back(page);
    m_stack->addWidget(page);
    m_titles->addItem(new QListWidgetItem(icon(iconName), title));
}

void ProjectOptionsDialog::accept() {
    const auto wrong = std::ranges::find_if_not(m_pages, &ProjectOptionsWidget::checkOptions);
    // Checking stops at the first page that refuses, and its position is also its row: if the
    // second page refuses, row 1 is shown.
    if (wrong != m_pages.end())
        return m_titles->setCurrentRow(static_cast<int>(wrong - m_pages.begin()));
    // Comes after the checks and before the first save, so that pages apply their changes to the
    // newly read state.
    if (!m_context.takeInOthersWork())
        return;
    // The first page goes last: a change of the work mode asks to save what the others have changed.
    for (auto page = m_pages.rbegin(); page != m_pages.rend(); ++page)
        (*page)->saveOptions();

    EditorSettings& settings = m_context.settings;
    // Has to wait until the pages have stored their fields in the settings. A failed write is
    // reported, but the dialog still closes and the settings in memory keep the changes.
    settings.icf.writeEditorOptions(m_context.prompts);
    if (const Status written = settings.project.writeEditorOptions(); !written)
        m_context.prompts.warn(message(Message::Error), reasonOf(written));
    setLogLevel(settings.project.editorLogMode);
    QDialog::accept();
}

} // namespace tessarine::level
