/*
 * Connects the search, analysis and check actions to dialogs and error tables that are built once
 * and reused. Control also runs back: an id or name chosen in a result list leads either to the
 * row in the project tree or to a tab of the find dialog. Commands that look at the current item
 * first emit pendingEditsNeeded, so that directly connected slots have finished before the item is
 * read. Opening a project refreshes the analyser and the tables and runs the checks that may alter
 * the project.
 */
#include "levelcomposer/mainwindow/commands/AnalysisCommands.h"

#include "common/ui/Windows.h"
#include "levelcomposer/analysis/ui/CommonObjectInfoDialog.h"
#include "levelcomposer/sceneview/ToolButtonAcceptingDrop.h"
#include "levelcomposer/tree/ProjectTreeView.h"
#include "project/model/Messages.h"

#include <QBoxLayout>
#include <QMainWindow>

namespace tessarine::level {
namespace {

using Tab = FindAllDialog::Tab;

// True for a screen and for anything that has a scene or object. linkedIds() asks for the property
// owner only after this test.
bool liesOnScreen(const TreeItem& item) {
    return item.screen() || item.sceneOrObject();
}

/// The item's own id, or those of the resources or texts that its object uses.
QList<int> linkedIds(const TreeItem& item, UsageKind kind) {
    // An item outside the screens gives an empty list, not an error.
    if (kind == UsageKind::Object)
        return liesOnScreen(item) ? QList<int>{item.getPropertyOwner()->id()} : QList<int>();
    ResIds ids;
    if (item.sceneObject())
        getResIds(*item.sceneObject(), ids);
    // A resource search covers images, sounds, videos and configs together. An object with images
    // 4 and 9, sound 12 and text 30 gives 4, 9 and 12 for Resource, and only 30 for Text. An item
    // without a scene object gives an empty list.
    return kind == UsageKind::Text ? ids.texts.list()
                                   : ids.images.list() + ids.sounds.list() + ids.videos.list() + ids.configs.list();
}

} // namespace

AnalysisCommands::AnalysisCommands(const Workbench& bench)
    : m_bench(bench), m_findDialog(bench.project, &bench.window), m_analyser(bench.project, bench.files, &bench.window),
      m_dependences(bench.document, bench.storage.resources(), &bench.window), m_errors(bench.project) {
    connectFinding();
    connectAnalyser();
    connectChecks();
    bench.actions.on(Action::ObjectInfo, this, &AnalysisCommands::showObjectInfoDialog);
    bench.actions.on(Action::FindObjectDependences, this, &AnalysisCommands::findObjectDependences);
    connect(&m_dependences, &ObjectDependenceDialog::navigateToObject, this,
            [this](int id) { m_bench.panelContext.host.navigateToObject(id); });
}

void AnalysisCommands::connectFinding() {
    const std::pair<Action, Tab> tabs[] = {{Action::FindObject, Tab::Item},
                                           {Action::FindResIDInfo, Tab::Resource},
                                           {Action::FindTextResource, Tab::Text},
                                           {Action::FindAndReplaceObject, Tab::Edit}};
    // The tab is copied into the lambda, which is called long after this array is gone.
    for (const auto& [action, tab] : tabs)
        m_bench.actions.on(action, this, [this, tab = tab] { m_findDialog.showTab(tab); });
    connect(&m_bench.findTextButton, &ToolButtonAcceptingDrop::textDropped, this,
            [this](int id) { m_findDialog.showTab(Tab::Text, id); });
    connect(&m_findDialog, &FindAllDialog::rowFound, this, [this] {
        // The window must become active first, or the focus given to the tree would not bring it
        // the keyboard while the dialog is in front.
        m_bench.window.activateWindow();
        focusTree();
    });
}

void AnalysisCommands::connectAnalyser() {
    // Opens the analyser without starting a check, hence the empty filler.
    m_bench.actions.on(Action::AnalyseResources, this, [this] { showAnalyser([] {}); });
    // Each action is paired with a pointer to one member of AnalysisChecks, so a new single check
    // needs only a new row here.
    const std::pair<Action, bool AnalysisChecks::*> checks[] = {
        {Action::AnalyzeStateMachines, &AnalysisChecks::machines},
        {Action::AnalyzeObjects, &AnalysisChecks::objects},
        {Action::AnalyzeScreensImgs, &AnalysisChecks::screens},
        {Action::AnalyzeSharedResources, &AnalysisChecks::shared}};
    for (const auto& [action, check] : checks)
        m_bench.actions.on(action, this, [this, check = check] { showAnalyser([&] { m_analyser.analyse(check); }); });
    m_bench.actions.on(Action::FindResIDLinks, this, [this] { findLinks(UsageKind::Resource); });
    m_bench.actions.on(Action::FindTextIDLinks, this, [this] { findLinks(UsageKind::Text); });
    m_bench.actions.on(Action::FindObjectIDLinks, this, [this] { findLinks(UsageKind::Object); });

    connect(&m_analyser, &AnalyserDialog::objectChosen, this, &AnalysisCommands::showItemWithId);
    connect(&m_analyser, &AnalyserDialog::idChosen, this, [this](UsageKind kind, int id) {
        m_findDialog.showTab(kind == UsageKind::Resource ? Tab::Resource
                             : kind == UsageKind::Text   ? Tab::Text
                                                         : Tab::Item,
                             id);
    });
}

void AnalysisCommands::connectChecks() {
    m_bench.centralLayout.addWidget(&m_errors);
    m_bench.actions.on(Action::CheckTextObjects, this, &AnalysisCommands::checkTextObjects);
    connect(&m_bench.session, &ProjectSession::projectOpened, this, &AnalysisCommands::checkOpenedProject);
    // Closing only refreshes the tables; the checks run for an opened project alone.
    connect(&m_bench.session, &ProjectSession::projectClosed, &m_errors, &ErrorTables::updateTables);
    connect(&m_errors, &ErrorTables::idChosen, this, &AnalysisCommands::showItemWithId);
    connect(&m_errors, &ErrorTables::nameChosen, this, [this](const QString& name) {
        m_findDialog.showTab(Tab::Item);
        m_findDialog.setFindName(name);
    });
}

void AnalysisCommands::focusTree() {
    m_bench.tree.scrollTo(m_bench.project.currentIndex());
    m_bench.tree.setFocus();
}

// Looks through the whole tree. A list may still show an id whose object has since gone, so a miss
// gives a warning that names the id and leaves the selection as it was.
void AnalysisCommands::showItemWithId(const QString& id) {
    ItemSearchCriteria search{.mode = SearchMode::Id, .text = id};
    const QModelIndex row = findItem(m_bench.project.treeModel(), search);
    if (!row.isValid()) {
        m_bench.prompts.warn(message(Message::Warning), message(Message::NoObjectWithId).arg(id));
        return;
    }
    m_bench.project.select(row);
    focusTree();
}

// The filler runs after the analyser has been brought up to date and before it is shown. It is
// called before this returns and is not kept, so callers may capture locals by reference.
void AnalysisCommands::showAnalyser(const std::function<void()>& fill) {
    m_analyser.updateForProject();
    fill();
    m_analyser.showDialog();
}

void AnalysisCommands::findLinks(UsageKind kind) {
    emit m_bench.project.pendingEditsNeeded();
    // The ids are gathered as the lambda is created, before the analyser is updated. Without a
    // current item no dialog opens; an item without ids still opens it.
    if (const TreeItem* item = m_bench.project.currentItem())
        showAnalyser([this, kind, ids = linkedIds(*item, kind)] { m_analyser.findUsages(kind, ids); });
}

void AnalysisCommands::findObjectDependences() {
    emit m_bench.project.pendingEditsNeeded();
    SceneObject* selected = m_bench.project.selectedObject();
    // With no object selected the current scene is taken, and with neither nothing happens.
    if (SceneObject* item = selected ? selected : m_bench.document.currentScene()) {
        m_dependences.showDependences(*item);
        bringToFront(m_dependences);
    }
}

// The dialog gets the current screen only for an item that lies on one; for other items it gets
// null.
void AnalysisCommands::showObjectInfoDialog() {
    emit m_bench.project.pendingEditsNeeded();
    if (const TreeItem* item = m_bench.project.currentItem())
        CommonObjectInfoDialog(liesOnScreen(*item) ? m_bench.document.currentScreen() : nullptr, &m_bench.window)
            .exec();
}

void AnalysisCommands::checkOpenedProject() {
    m_analyser.updateForProject();
    m_errors.updateTables();
    // The text check may save the project, and on opening it is run only for projects kept in one
    // file.
    if (m_bench.storage.saveMode() == SaveMode::OneFile)
        checkTextObjects();
    askLostScenes(m_bench.project);
    // Filled a second time so that the tables show the project as the two steps above have left
    // it.
    m_errors.updateTables();
}

void AnalysisCommands::checkTextObjects() {
    // The order matters: colours are touched only while the project accepts commands, and a save
    // follows only if restoreTextColours() returns true.
    if (m_bench.project.acceptsCommands() && restoreTextColours(m_bench.project))
        m_bench.session.saveProject();
}

} // namespace tessarine::level
