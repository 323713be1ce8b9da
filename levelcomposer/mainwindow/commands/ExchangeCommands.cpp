/*
 * Carries items, screens, hidden configs and fonts into and out of the project, and recalculates
 * hidden object pivots. Both exports meet in exportIntoNewFolder() and both imports in
 * importFile(), which do the asking, the waiting and the reporting. Dialogs let other events run,
 * so what was current before one is held in a guarded pointer or persistent index.
 */
#include "levelcomposer/mainwindow/commands/ExchangeCommands.h"

#include "common/environment/WatchedPrompts.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/Stamps.h"
#include "common/ui/DialogProgress.h"
#include "common/ui/WaitCursor.h"
#include "common/ui/Windows.h"
#include "levelcomposer/dialogs/exchange/ExportScreensDialog.h"
#include "levelcomposer/dialogs/exchange/ImportHiddenDialog.h"
#include "levelcomposer/exchange/BaseImports.h"
#include "levelcomposer/exchange/ItemExporter.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/ItemImporter.h"
#include "levelcomposer/exchange/ResourceBaseUpdater.h"
#include "levelcomposer/tree/core/TreeSearch.h"

#include <QMainWindow>

namespace tessarine::level {

namespace {

// The wait cursor lasts exactly as long as the work, as it is taken away when the local goes out
// of scope, even on an exception.
bool withWaitCursor(const std::function<bool()>& work) {
    const WaitCursor waiting;
    return work();
}

} // namespace

ExchangeCommands::ExchangeCommands(const Workbench& bench) : m_bench(bench) {
    bench.actions.on(Action::ExportItem, this, &ExchangeCommands::exportItem);
    bench.actions.on(Action::ExportScreens, this, &ExchangeCommands::exportScreens);
    bench.actions.on(Action::ImportItem, this, &ExchangeCommands::importItem);
    bench.actions.on(Action::ImportScreens, this, &ExchangeCommands::importScreens);
    bench.actions.on(Action::RecalculateHiddenObjectPivots, this, &ExchangeCommands::recalculateHiddenObjectPivots);
    // The callback holds this object's address, so the destructor has to clear it.
    bench.importHiddenConfig = [this] { return chooseHiddenConfig(); };
    // The fonts go through the hub, which may also refuse the project; so they wait for its answer.
    connect(&bench.session, &ProjectSession::projectOpened, this, [this] { m_fontsDue = true; });
    // Opening sets the flag and the first Register message clears it, so a second Register does
    // nothing until a project is opened again. Other messages leave the flag alone. The queued
    // call lets the message handler return before the fonts are imported.
    connect(&bench.link.connection(), &ProjectLink::messageReceived, this, [this](const LinkMessage& received) {
        if (received.command == Command::Register && std::exchange(m_fontsDue, false))
            QMetaObject::invokeMethod(this, &ExchangeCommands::importFonts, Qt::QueuedConnection);
    });
}

ExchangeCommands::~ExchangeCommands() {
    m_bench.importHiddenConfig = nullptr;
}

void ExchangeCommands::exportItem() {
    // Other users' changes must not replace the item while the user is being asked.
    const Project::Command command(m_bench.project);
    // The pointer turns null if the item is deleted while the dialogs are open, so it is tested
    // again just before writing.
    if (const QPointer<PropertyOwner> item = TreeRows::ownerOf(m_bench.project.currentIndex()))
        exportIntoNewFolder(item->getName(),
                            [&](ItemExporter& exporter) { return item && exporter.exportItem(*item); });
}

void ExchangeCommands::exportScreens() {
    const Layout* layout = m_bench.document.currentLayout();
    if (!layout)
        return;
    const Project::Command command(m_bench.project);
    const QPointer<const Layout> shown = layout;
    // Both the layout and the choice of screens are needed for the export; an accepted dialog with
    // nothing selected ends here quietly.
    ExportScreensDialog dialog(m_bench.document.screensInTreeOrder(*layout), &m_bench.window);
    if (dialog.exec() == QDialog::Accepted && !dialog.selectedScreens().isEmpty())
        exportIntoNewFolder("Screens", [&](ItemExporter& exporter) {
            return shown && exporter.exportScreens(dialog.selectedScreens());
        });
}

void ExchangeCommands::exportIntoNewFolder(QString name, const std::function<bool(ItemExporter&)>& write) {
    if (!m_bench.project.takePendingEdits() || !m_bench.session.queryWorkElsewhere())
        return;
    const QString parent = m_bench.files.folder(message(Message::SelectExportFolder), m_bench.storage.getProjectDir());
    // The time, down to the second, is added to the name: Door becomes Door_ followed by date and
    // time.
    name = portableName(name) + stampOf(m_bench.storage.context().clock.now(), "_yyyy-MM-dd__hh-mm-ss");
    if (parent.isEmpty())
        return;
    const QString folder = parent + '/' + name;
    // mkdir() also fails if the folder exists, so an export never mixes its files with those of an
    // earlier one.
    if (!QDir().mkdir(folder))
        return showError(m_bench.prompts, message(Message::ExportFolderNotCreated).arg(folder));
    ItemExporter exporter(m_bench.storage, folder);
    // The work is finished and the normal cursor is back before the outcome is reported.
    exporter.reportOutcome(withWaitCursor([&] { return write(exporter); }));
}

void ExchangeCommands::importItem() {
    if (m_bench.project.currentItem())
        importFile(Message::ImportItem, Message::ImportItemFailed);
}

// Screens can only be imported with a layout as the current item; for anything else nothing
// happens.
void ExchangeCommands::importScreens() {
    if (const TreeItem* item = m_bench.project.currentItem(); item && item->kind() == ItemKind::Layout)
        importFile(Message::ImportScreens, Message::ImportScreensFailed);
}

void ExchangeCommands::importFile(Message caption, Message failed) {
    // A persistent index follows its row if the tree changes while the file dialog is open.
    const QPersistentModelIndex target = m_bench.project.currentIndex();
    const QString path = m_bench.files.openFile(message(caption), m_bench.storage.getProjectDir(),
                                                tr("Level Composer Files (*.%1)").arg(item_folder::kItemSuffix));
    if (path.isEmpty())
        return;
    // Notes whether the importer has already warned the user, so that the general message below
    // does not follow a more exact one.
    WatchedPrompts prompts(m_bench.prompts);
    const bool imported =
        withWaitCursor([&] { return ItemImporter(m_bench.project, m_editors, path, prompts).importItem(target); });
    // Done after a failed import too, not only after a successful one.
    m_bench.bases.updateTexts();
    if (!imported && !prompts.hasWarned())
        showError(m_bench.prompts, message(failed));
}

QString ExchangeCommands::chooseHiddenConfig() {
    ImportHiddenDialog dialog([this] { return importHiddenConfig(m_bench.files, m_editors, m_bench.prompts); },
                              &m_bench.window);
    dialog.exec();
    // The dialog's result code is not looked at; the id it holds is returned however it was
    // closed.
    return dialog.getImportedConfigId();
}

void ExchangeCommands::importFonts() {
    DialogProgress progress(&m_bench.window, DialogProgress::Cancel::NotOffered);
    // Tested here and not when the call was queued, since the project's state may have changed in
    // between.
    if (m_bench.project.acceptsCommands() && !isUnattended())
        importProjectFonts(m_bench.storage, m_editors, progress);
}

void ExchangeCommands::recalculateHiddenObjectPivots() {
    const Answer answer =
        m_bench.prompts.ask({.text = tr("Do you want to recalculate in all tree(OK) or from selected item(NO)"),
                             .answers = Answer::Ok | Answer::No | Answer::Cancel});
    if (answer == Answer::Cancel)
        return;
    // OK starts at the layout item and covers the whole tree, while No starts at the current item,
    // which may be null.
    const TreeItem* start =
        answer == Answer::Ok ? m_bench.project.treeModel().layoutItem() : m_bench.project.currentItem();
    if (!start)
        return showError(m_bench.prompts, tr("Select current item."));

    ProjectResources& resources = m_bench.storage.resources();
    // Taken before the base is read, so it never describes a later state of the file than the one
    // loaded; saveVova() receives it for the save.
    const KnownFile base = KnownFile::of(resources.resourceBaseFile());
    if (!resources.loadResourceBase(m_bench.prompts, ProjectResources::Reload::Always))
        return;
    // A full copy, put back if the save fails, so that the base in memory does not keep pivots
    // that were not saved.
    const ResourceBase former = resources.base;
    recalculateHiddenObjectPivotsBelow(*start, resources.base);
    if (saveVova(m_bench.storage, base))
        m_bench.bases.updateResources();
    else
        resources.base = former;
}

} // namespace tessarine::level
