/*
 * Shows the dialogs for editor and project options and carries accepted changes into the running
 * window. Editor options are compared with a copy from before, so that object sets and translation
 * are loaded again only if they changed. Project options work through callbacks, which let the
 * dialog read and save shared data while it is open. The utilities menu is built here as well, and
 * built anew after each accepted editor setup.
 */
#include "levelcomposer/mainwindow/commands/SettingsCommands.h"

#include "common/environment/StoredSettings.h"
#include "common/environment/Translation.h"
#include "levelcomposer/dialogs/options/ProjectOptionsDialog.h"
#include "levelcomposer/dialogs/options/editor/SetupEditorDialog.h"
#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/sceneview/SceneView.h"
#include "project/storage/project/ViewerFiles.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QMainWindow>
#include <QMenuBar>

namespace tessarine::level {

// The menu calls back for its arguments, so they describe the project at that time and not at
// construction.
SettingsCommands::SettingsCommands(const Workbench& bench, ObjectTypeSets& sets)
    : m_bench(bench), m_sets(sets),
      m_utilitiesMenu(bench.prompts, bench.starter, [this] { return utilityArguments(); }) {
    bench.actions.on(Action::SetupEditor, this, &SettingsCommands::showSetupEditorDialog);
    bench.actions.on(Action::ProjectOptions, this, &SettingsCommands::showProjectOptionsDialog);
    createUtilitiesMenu();
}

// Lets a dialog ask how many others use the project and offer to save it. A closed project counts
// as having no other users, and its session is not asked.
WorkModeGuard SettingsCommands::workModeGuard() const {
    return {[this] { return m_bench.storage.isOpen() ? m_bench.storage.session().countOtherUsers() : 0; },
            [this] { return m_bench.session.querySaveProject(); }};
}

void SettingsCommands::showSetupEditorDialog() {
    EditorOptions& options = m_bench.settings.editor;
    // The dialog works on the options themselves, so the old values survive only in this copy.
    const EditorOptions former = options;
    SetupEditorDialog dialog(options, workModeGuard(), m_bench.prompts, &m_bench.window);
    dialog.setPage(m_setupPage);
    const bool accepted = dialog.exec() == QDialog::Accepted;
    // Remembered after a cancel too, so the dialog opens on the same page next time.
    m_setupPage = dialog.page();
    if (!accepted)
        return;
    checkStored(*openSettings(Program::LevelComposer, options.buildSuffix()), m_bench.prompts);
    if (options.currentSets != former.currentSets)
        loadSets();
    if (options.currentLang != former.currentLang)
        loadTranslation(QString("%1/translations/%2").arg(programFolder(), options.currentLang));
    createUtilitiesMenu();
    m_bench.session.updateAutosaveTimer();
    m_bench.session.followWorkMode();
    m_bench.scene.refresh();
    emit settingsChanged();
}

void SettingsCommands::showProjectOptionsDialog() {
    ProjectDataManager& storage = m_bench.storage;
    ProjectResources& resources = storage.resources();
    const ViewerStart start{m_bench.project.currentScreenPosition(), m_bench.document.currentLayoutIndex()};
    // A damaged file stays as it is. The dialog's page says so itself when there is none that it can read.
    if (!QFileInfo::exists(storage.getProjectDir() + "/viewer.xml"))
        static_cast<void>(ensureViewerXml(storage.getProjectDir(), start, m_bench.prompts));

    // Others may have changed the file since it was read, and OK writes all of its options.
    const auto readIcf = [&] {
        // Called before the dialog and again from `takeInOthersWork`.
        m_bench.settings.icf.readEditorOptions(storage.getProjectDir(), storage.getProjectName());
    };
    readIcf();

    // The callbacks below refer to locals of this function, so the context must not outlive it.
    // The dialog that takes it over is a temporary that ends with the `if` below.
    ProjectOptionsContext context{m_bench.document,
                                  m_bench.settings,
                                  m_bench.prompts,
                                  workModeGuard(),
                                  storage.getProjectDir(),
                                  resources.resourceBaseFile(),
                                  resources.textLocation.isSet() ? resources.textBaseFile() : QString()};
    context.packLinks = [&resources] {
        QMap<int, QString> links;
        for (auto pack = resources.base.packs.cbegin(); pack != resources.base.packs.cend(); ++pack)
            links[pack.key()] = pack->url;
        return links;
    };
    for (const auto& [id, name] : m_bench.panelContext.resources.entriesOf(ReferenceKind::Image))
        context.imageNames[id] = name;
    context.takeInOthersWork = [&] {
        readIcf();
        return m_bench.session.takeInOthersWork();
    };
    context.saveDownloadables = [this](const QMap<int, QString>& links) { saveDownloadables(links); };
    context.setTextBaseFile = [&](const QString& path) {
        if (!resources.setTextBaseFile(path, storage.getProjectDir(), m_bench.prompts))
            return;
        // Reached only when the new text base was accepted; the panels then have to drop the
        // entries of the former one.
        m_bench.document.setModified();
        m_bench.panelContext.resources.reloaded();
    };
    if (ProjectOptionsDialog(std::move(context), &m_bench.window).exec() != QDialog::Accepted)
        return;
    m_bench.session.followWorkMode();
    if (!m_bench.session.saveIfShared())
        m_bench.prompts.warn(message(Message::Warning),
                             tr("Not all of your changes have been written, and they may be lost. Look at the options "
                                "again once nobody is editing the scenes that they change."));
    m_bench.properties.updateContent();
}

// `keys()` and `values()` of a QMap both follow ascending keys, so the two lists stay in step:
// links for packs 7 and 3 give the ids `3`, `7` and their links in that same order.
void SettingsCommands::saveDownloadables(const QMap<int, QString>& packLinks) {
    QStringList ids;
    for (const int id : packLinks.keys())
        ids << QString::number(id);
    ResourceBase& base = m_bench.storage.resources().base;
    // Must be copied before `setDownloadables`, as it is what a failed save goes back to.
    const auto formerPacks = base.packs;
    base.setDownloadables(ids, packLinks.values());
    // The options would otherwise list packages that the base does not hold, and never try to write them again.
    if (!m_bench.storage.saveDownloadables())
        base.packs = formerPacks;
}

// The order matters: editors and panel let go of their definitions, then the catalogue is
// replaced, and only then is the selection shown again with the new ones.
void SettingsCommands::loadSets() {
    // The panels hold definitions of the catalogue that is about to go.
    m_bench.objectEditors.closeAll();
    m_bench.properties.setOwner(nullptr);
    m_sets.loadSets(m_bench.prompts, m_bench.settings.editor.currentSets);
    m_bench.properties.setOwners(m_bench.project.selectedItems());
}

void SettingsCommands::createUtilitiesMenu() {
    QList<Utility> utilities;
    for (const EditorUtility& utility : m_bench.settings.editor.utilities)
        utilities << Utility{utility.name, utility.path};
    QMenuBar* bar = m_bench.window.menuBar();
    // Without this, a rebuilt menu could stay in the bar after its last utility was removed. Qt
    // ignores the call when the action is not there yet.
    bar->removeAction(m_utilitiesMenu.menuAction());
    if (m_utilitiesMenu.createMenu(utilities))
        bar->addMenu(&m_utilitiesMenu);
}

// Gives four arguments in a fixed order: project file, layout index, screen position and program
// folder. Without an open project there is one empty argument instead.
QStringList SettingsCommands::utilityArguments() const {
    if (!m_bench.storage.isOpen())
        return {QString()};
    return {m_bench.storage.getProjectFilePath(), QString::number(m_bench.document.currentLayoutIndex()),
            QString::number(m_bench.project.currentScreenPosition()), programFolder()};
}

} // namespace tessarine::level
