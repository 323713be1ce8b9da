/*
 * Builds the main window around one session and turns its actions into calls on that session and
 * on the command objects sharing it. The constructor makes the actions first, then the menus that
 * look them up by name, then the docks, and only then restores the stored layout. From there
 * signals drive it: a state change refreshes title and actions, activation reads outside changes,
 * and timers save. Each command first asks for open edits to be committed. Autosave steps back
 * while somebody types or is busy, and tries again shortly after.
 */
#include "textcomposer/app/TTextComposer.h"

#include "common/environment/StoredSettings.h"
#include "common/ui/FloatingPanels.h"
#include "common/ui/Icons.h"
#include "common/ui/Windows.h"
#include "textcomposer/app/TImageViewer.h"
#include "textcomposer/app/dialogs/TFindItemDialog.h"
#include "textcomposer/app/dialogs/TOptionsDialog.h"
#include "textcomposer/app/table/TTableWidget.h"

#include <QApplication>
#include <QCloseEvent>
#include <QDockWidget>
#include <QLabel>
#include <QMenuBar>
#include <QScrollBar>
#include <QToolBar>
#include <QVBoxLayout>

namespace tessarine::texts {

namespace {

constexpr char kBuildMark[] = "2014.10.08-1";
// The tree is the central widget, so these two limits decide how much of the window's width is
// left to the docks.
constexpr int kWidestTree = 700;
constexpr int kLeastTreeWidth = 200;
/// Longer than a writer rests between two words.
constexpr int kPauseMs = 3000;
constexpr QSize kToolIconSize(32, 32);

QString inTwoLines(QString text) {
    // Only the last blank is replaced, so "Collect Text Objects" becomes "Collect Text" over
    // "Objects", and a single word stays as it is.
    const int lastBlank = text.lastIndexOf(' ');
    return lastBlank < 0 ? text : text.replace(lastBlank, 1, '\n');
}

} // namespace

// The initializers follow the order of the members in the class: the session comes first because
// the others take a reference to it, and the tree comes before the record commands and the find
// dialog, which are given it.
TTextComposer::TTextComposer(const Services& services, EditorOptions options)
    : m_options(std::move(options)), m_session(services), m_transfer(m_session, isUserBusy),
      m_tree(new TTreeView(m_session, this)), m_records(m_session, m_transfer, *m_tree), m_exchange(m_session, this),
      m_findDialog(new TFindItemDialog(m_session, *m_tree)) {
    m_tree->setMinimumWidth(kLeastTreeWidth);
    m_tree->setMaximumWidth(kWidestTree);
    setCentralWidget(m_tree);
    // Actions must exist before the menus, since fill() finds them by object name. The docks must
    // exist before restoreWindowState(), which takes the first one from the list.
    createActions();
    createMenus();
    createDocks();
    m_layout.restoreWindowState();
    keepPanelsInFront(*this);

    connect(m_tree, &QWidget::customContextMenuRequested, this, &TTextComposer::showTreeMenu);
    connect(&m_session, &TextsSession::stateChanged, this, &TTextComposer::updateActions);
    connect(&m_transfer, &EditorDataTransfer::stopEditor, this, &TTextComposer::stopped);
    // With the "always on top" action checked the window is not raised again.
    connect(&m_transfer, &EditorDataTransfer::editorOnTop, this, [this] {
        if (!action("actionAlways_on_Top")->isChecked())
            comeToFront(*this);
    });
    // Both timers fire once per start. Each key press starts m_typing afresh, so it stays active
    // until three seconds after the last key; m_autosaveRetry calls autosave() again after the
    // same pause.
    for (QTimer* timer : {&m_typing, &m_autosaveRetry}) {
        timer->setSingleShot(true);
        timer->setInterval(kPauseMs);
    }
    connect(&m_autosaveRetry, &QTimer::timeout, this, &TTextComposer::autosave);
    // A filter on the application sees the key presses of every widget in it, dialogs included,
    // and not just those that reach this window.
    qApp->installEventFilter(this);
    m_autosaveTimer.callOnTimeout(this, &TTextComposer::autosave);

    connect(qApp, &QApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive)
            readOutsideChanges();
    });

    // No state change has been signalled yet, so the actions get their first enabled state here.
    updateActions();
    m_options.applyTheme();
    updateAutosaveTimer();
}

TTextComposer::~TTextComposer() {
    // The views look into the session, which as a member would go before them.
    qDeleteAll(m_layout.docks());
    // The find dialog was made without a parent, so nothing else would delete it.
    delete m_findDialog;
    delete m_tree;
}

void TTextComposer::openAtStart(const QString& file) {
    // The project file may have been renamed since.
    const QString project = settings::kLastProject.get();
    // The last project wins over the last file, but only while it is still stored. A file passed
    // by the caller wins over both.
    const QString last = isStored(project) ? project : settings::kLastFile.get();
    m_session.openTextsOrProject(file.isEmpty() ? last : file);
    setWindowTitle(m_session.title() + "  " + kBuildMark);
}

std::vector<TTextComposer::ActionSpec> TTextComposer::projectActions() {
    using enum Needs;
    using enum ExchangeCommands::Mode;
    // The first string is the object name by which action() and fill() find the action, so
    // renaming one means changing the menu lists as well. An entry that ends after its function
    // has no shortcut.
    return {
        {"actionNew", tr("New"), tr("New file..."), "new", Nothing, [this] { m_session.newFile(); }, tr("Ctrl+N")},
        {"actionOpen", tr("Open"), tr("Open File..."), "open", Nothing, [this] { m_session.openFile(); }, tr("Ctrl+O")},
        {"actionSave", tr("Save"), tr("Save File..."), "save", EditableBase, [this] { m_session.saveFile(); },
         tr("Ctrl+S")},
        {"actionSave_As", tr("Save As..."), tr("Save File as..."), "save-as", EditableBase,
         [this] { m_session.saveFileAs(); }},
        {"actionImportCSV", tr("Import from CSV"), "", "import", EditableBase,
         [this] { m_exchange.importOrExport(ImportCsv); }},
        {"actionImport", tr("Import from XML"), tr("Import text resources"), "import", EditableBase,
         [this] { m_exchange.importOrExport(ImportXml); }},
        {"actionImportFromOtherSource", tr("Import From Other Base XML"), "", "import", EditableBase,
         [this] { m_exchange.importFromOtherBase(); }},
        {"actionExportTxt", tr("Export into csv..."), tr("Export text resources into txt file"), "export", EditableBase,
         [this] { m_exchange.importOrExport(ExportCsv); }},
        {"actionExportXml", tr("Export into xml..."), tr("Export text resources into xml file"), "export", EditableBase,
         [this] { m_exchange.importOrExport(ExportXml); }},
        {"actionSelectLanguages", tr("Select languages..."), tr("Select languages for export"), "language-on", Nothing,
         [this] { m_exchange.selectLanguages(); }},
        {"actionClose_project", tr("Close project"), "", "close", Nothing, [this] { m_session.closeTextsBase(); }},
        {"actionExit", tr("Exit"), "", "quit", Nothing, [this] { close(); }},
    };
}

std::vector<TTextComposer::ActionSpec> TTextComposer::editActions() {
    using enum Needs;
    // Adding a text or url record goes through addRecord(), which then moves the keyboard to the
    // table. Creating a folder or deleting a record calls the record commands directly.
    return {
        {"actionCreateTextRecordsFromFolder", tr("Create Text Records from folder"), "", "folder", Nothing,
         [this] { m_exchange.createTextRecordsFromFolder(); }},
        {"actionCreate_Directory", tr("Add Folder"), tr("Create Empty Directory..."), "folder-add", EditableBase,
         [this] { m_records.createDirectory(); }},
        {"actionAdd_Record", tr("Add Record"), tr("Add new text record..."), "text-add", EditableBase,
         [this] { addRecord(&RecordCommands::addTextRecord); }},
        {"actionAdd_Record_From_Resource", tr("Collect Text Objects"), tr("Add new text records from resource..."),
         "text-collect", EditableBase, [this] { m_exchange.addTextRecordsFromResource(); }},
        {"actionAdd_Url", tr("Add Url"), tr("Add new url record..."), "url-add", EditableBase,
         [this] { addRecord(&RecordCommands::addUrlRecord); }},
        {"actionDelete_Record", tr("Delete Record"), tr("Delete text record"), "remove", EditableBase,
         [this] { m_records.deleteRecord(); }},
        {"actionFindText", tr("Find text"), "", "find", EditableBase, [this] { m_findDialog->prepareFind(); },
         tr("Ctrl+F")},
        {"actionOptions", tr("Options"), tr("Show Options Dialog"), "settings", Nothing, [this] { showOptions(); }},
    };
}

std::vector<TTextComposer::ActionSpec> TTextComposer::otherActions() {
    using enum Needs;
    // Qt switches a checkable action before it emits triggered, so isChecked() already gives the
    // new state when the first function runs.
    return {
        {"actionAlways_on_Top", tr("Always on Top"), "", "up", Nothing,
         [this] { setStaysOnTop(*this, action("actionAlways_on_Top")->isChecked()); }},
        {"actionSetDocwidgetsToDefaultPosition", tr("Set docwidgets to default position"), "", "refresh", Nothing,
         [this] { m_layout.resetDocks(); }},
        {"actionOpen_Resource", tr("Open Resource"), "", "open", Nothing, [this] { m_exchange.openResourceFile(); }},
        {"actionSet_Resource_File", tr("Choose Resource File"), "", "image", NoResourceFile,
         [this] { m_session.chooseResourceFile(); }},
        {"actionChoose_Categorys_Config", tr("Choose Categories Config"), "", "checklist", NoCategoriesFile,
         [this] { m_session.chooseCategoriesFile(); }},
        {"actionConvert_Arabian", tr("Process Arabian"), "", "font", EditableBase,
         [this] { m_exchange.convertArabic(); }},
        {"actionDelete_unused_resources", tr("Delete unused resources"), "", "delete", Nothing,
         [this] { m_transfer.deleteUnusedTexts(); }},
        {"actionHelp", tr("Online help"), "", "help", Nothing, [this] { openHelpPage("text-composer.md", this); }},
        {"actionStartAssetComposer", tr("Start Asset Composer"), "", "asset-composer", Project,
         [this] { m_session.startAssetComposer(); }},
    };
}

void TTextComposer::createActions() {
    for (const std::vector<ActionSpec>& group : {projectActions(), editActions(), otherActions()}) {
        for (const ActionSpec& spec : group) {
            auto* made = new QAction(icon(spec.icon), spec.text, this);
            made->setObjectName(spec.name);
            made->setToolTip(spec.toolTip);
            made->setShortcut(spec.shortcut);
            // The signal goes out before the command, so that a name still being edited in the
            // tree is committed and the command works on the current data. The function is copied
            // into the connection, because the specs are gone after the loop.
            connect(made, &QAction::triggered, this, [this, run = spec.run] {
                emit m_session.editsWanted();
                run();
            });
            // updateActions() walks this list, so an action that is not entered here would never
            // be enabled or disabled.
            m_conditions.append({made, spec.needs});
        }
    }
    action("actionAlways_on_Top")->setCheckable(true);
}

void TTextComposer::fill(QWidget* menuOrBar, const QStringList& actionNames) {
    for (const QString& name : actionNames) {
        // A named action is shared between menus and tool bar, so disabling it once disables it
        // everywhere. A separator is made anew and belongs to the menu or bar. Each name must be
        // that of an existing action, as the result is used unchecked.
        QAction* entry = name.isEmpty() ? new QAction(menuOrBar) : action(name);
        entry->setSeparator(name.isEmpty());
        menuOrBar->addAction(entry);
    }
}

void TTextComposer::createMenus() {
    QMenu* project = menuBar()->addMenu(tr("Project"));
    fill(project, {"actionNew", "actionOpen", "actionSave", "actionSave_As"});
    fill(project->addMenu(icon("import"), tr("Import")),
         {"actionImportCSV", "actionImport", "actionImportFromOtherSource"});
    QMenu* exports = project->addMenu(icon("export"), tr("Export"));
    fill(exports, {"actionExportTxt", "actionExportXml"});
    // The submenu's own entry gets a condition too, so the whole Export menu is greyed out along
    // with its actions.
    m_conditions.append({exports->menuAction(), Needs::EditableBase});
    project->addSeparator();
    fill(project->addMenu(icon("settings"), tr("Properties")), {"actionSelectLanguages"});
    fill(project, {"", "actionClose_project", "actionExit"});

    // The empty names at both ends become separators, which set this group off from its neighbours
    // in the Edit menu and on the tool bar.
    const QStringList records{"",
                              "actionCreate_Directory",
                              "actionAdd_Record",
                              "actionAdd_Record_From_Resource",
                              "actionAdd_Url",
                              "actionDelete_Record",
                              "actionFindText",
                              ""};
    fill(menuBar()->addMenu(tr("Edit")), QStringList{"actionCreateTextRecordsFromFolder"} + records << "actionOptions");
    fill(menuBar()->addMenu(tr("View")), {"actionAlways_on_Top", "", "actionSetDocwidgetsToDefaultPosition"});
    fill(menuBar()->addMenu(tr("Resource")), {"actionOpen_Resource", "actionSet_Resource_File",
                                              "actionChoose_Categorys_Config", "", "actionConvert_Arabian"});
    fill(menuBar()->addMenu(tr("Resource update")), {"actionDelete_unused_resources"});
    fill(menuBar()->addMenu(tr("Help")), {"actionHelp"});

    QToolBar* tools = addToolBar(tr("Toolbar"));
    tools->setIconSize(kToolIconSize);
    tools->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    fill(tools, QStringList{"actionNew", "actionOpen", "actionSave", "", "actionStartAssetComposer"} + records);
    // With a large font, not all of them fit a small screen in one line each.
    constexpr int kWidthOfSmallScreen = 1012;
    // Only the icon text is changed, which the tool buttons show; the menus keep the text in one
    // line.
    if (tools->sizeHint().width() > kWidthOfSmallScreen) {
        for (QAction* entry : tools->actions())
            entry->setIconText(inTwoLines(entry->text()));
    }
}

void TTextComposer::createDocks() {
    auto* page = new QWidget;
    auto* recordId = new QLabel(page);
    auto* layout = new QVBoxLayout(page);
    layout->addWidget(recordId);
    // The page has no parent yet; the dock takes it over in addDock(), and with it the label and
    // the table.
    layout->addWidget(new TTableWidget(m_session, dictionaryConfigPath(), page));
    // The label is the context of the connection, so the connection ends when the label is
    // deleted. Without a current record the text is cleared.
    connect(&m_session, &TextsSession::currentChanged, recordId, [this, recordId] {
        const TRecord* record = m_session.currentRecord();
        recordId->setText(record ? tr("Record Id: %1").arg(record->id) : QString());
    });

    // The order matters: the first dock added gets the first of the default heights in
    // WindowLayout. The names are part of the settings keys, so changing one loses the stored
    // place.
    m_layout.addDock("project_dock", tr("Texts Table"), page);
    m_layout.addDock("properties_dock", tr("Image viewer"), new TImageViewerScrollArea(m_session, this));
}

bool TTextComposer::isAvailable(Needs needs) const {
    const TTextsFile* base = m_session.base();
    switch (needs) {
    case Needs::Nothing:
        break;
    case Needs::EditableBase:
        return m_session.isEditable();
    case Needs::NoResourceFile:
        return m_session.lacksResourceFile();
    case Needs::NoCategoriesFile:
        // Without a base there is nothing to choose a file for, so the action is off then as well.
        return base && base->categoriesFile().isEmpty();
    case Needs::Project:
        return m_session.canStartAssetComposer();
    }
    return true;
}

void TTextComposer::updateActions() {
    setWindowTitle(m_session.title());
    for (const auto& [entry, needs] : std::as_const(m_conditions))
        entry->setEnabled(isAvailable(needs));
}

void TTextComposer::closeEvent(QCloseEvent* event) {
    // When maybeSave() answers false the window stays open, and neither the layout nor the last
    // file is stored.
    if (!m_session.maybeSave())
        return event->ignore();
    m_layout.saveWindowState();
    // With no base open, the file and project stored earlier are kept, and the next start can
    // still offer them.
    if (const TTextsFile* base = m_session.base()) {
        settings::kLastFile.set(base->fileName());
        settings::kLastProject.set(m_session.openedProject());
    }
    event->accept();
}

/// Gives the keys to a new record's text.
void TTextComposer::addRecord(void (RecordCommands::*add)()) {
    // The commands return nothing, so success is read from the current record: if it is the same
    // as before, no record was added and the focus stays where it is.
    const TRecord* former = m_session.currentRecord();
    (m_records.*add)();
    if (m_session.currentRecord() == former)
        return;
    auto& table = *findChild<TTableWidget*>();
    table.setCurrentCell(0, 0);
    table.setFocus();
}

void TTextComposer::readOutsideChanges() {
    // Nothing is lost by leaving here, as the next activation of the window or application calls
    // this again.
    if (isUserBusy())
        return;
    // Reading again can replace the records, so the current one is remembered by its id and not by
    // its pointer. With a folder or nothing current the id is -1, and the tree restores a folder
    // by its path.
    const TRecord* record = m_session.currentRecord();
    const int id = record ? record->id : -1;
    const int scrolled = m_tree->verticalScrollBar()->value();
    // An index has a widget while its name editor is open, and the new model would close that
    // editor.
    const bool wasNaming = m_tree->indexWidget(m_tree->currentIndex()) != nullptr;
    if (!m_session.readOutsideChanges())
        return;
    TTextsFile& base = *m_session.base();
    if (id >= 0)
        m_tree->setCurrentIndex(base.model().indexForItem(base.recordsById().value(id)));
    // This comes after the current item is set, because setting it can scroll the tree.
    m_tree->verticalScrollBar()->setValue(scrolled);
    // Else the table would get the keys, and the name would become a text.
    if (wasNaming)
        m_tree->edit(m_tree->currentIndex());
}

void TTextComposer::showTreeMenu(const QPoint& position) {
    if (!m_session.currentFolder() || m_session.isReadOnly())
        return;
    QMenu menu(this);
    fill(&menu, {"actionAdd_Record", "actionDelete_Record", "", "actionCreate_Directory"});
    // The position is relative to the viewport of the tree and not to the tree itself, so it is
    // mapped from there.
    menu.exec(m_tree->viewport()->mapToGlobal(position));
}

void TTextComposer::showOptions() {
    if (TOptionsDialog(m_options, this).exec() != QDialog::Accepted)
        return;
    Settings own;
    checkStored(own, m_session.services().prompts);
    // The interval is read from the settings again, so a change takes effect without a restart.
    updateAutosaveTimer();
}

bool TTextComposer::event(QEvent* event) {
    // Also for what a dialog has held up.
    if (event->type() == QEvent::WindowActivate) {
        // The zero timer puts the reading off until this event has been handled and control is
        // back in the event loop.
        QTimer::singleShot(0, this, &TTextComposer::readOutsideChanges);
        // Activation counts as typing, which keeps autosave away for the first three seconds after
        // someone returns to the window.
        m_typing.start();
    }
    return QMainWindow::event(event);
}

bool TTextComposer::eventFilter(QObject* target, QEvent* event) {
    if (event->type() == QEvent::KeyPress)
        m_typing.start();
    // The key is only noticed here, and the event goes on to its target.
    return QMainWindow::eventFilter(target, event);
}

void TTextComposer::autosave() {
    // Its question would take the next letters, also from another program, and a blank would answer it.
    const bool isElsewhere = QGuiApplication::applicationState() != Qt::ApplicationActive;
    // A save asks when the user wants a warning before it, or when the file on disk has changed
    // meanwhile. Without a question it may run while another program is in front.
    const bool asks = settings::kAutosaveWarning.get() || (m_session.base() && m_session.base()->hasChangedOnDisk());
    // The retry ends in this method again, so it repeats until nothing stands in the way. If the
    // last key came one second before autosave was due, m_typing has two seconds left, and the
    // retry after three finds it stopped and saves.
    if (m_typing.isActive() || isUserBusy() || (isElsewhere && asks))
        m_autosaveRetry.start();
    else
        m_session.autosaveFile();
}

void TTextComposer::updateAutosaveTimer() {
    constexpr int kLongestMinutes = 24 * 60;
    // The limit keeps the interval within the milliseconds an int can hold: 5000 minutes are cut
    // to 1440, which is 86,400,000 ms. Zero or less turns autosave off.
    if (const int minutes = settings::kAutosaveMinutes.get(); minutes > 0)
        m_autosaveTimer.start(std::chrono::minutes(std::min(minutes, kLongestMinutes)));
    else
        m_autosaveTimer.stop();
}

} // namespace tessarine::texts
