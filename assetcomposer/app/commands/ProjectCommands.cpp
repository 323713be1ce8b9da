/*
 * Runs the life of a project from the main window: creating, opening, saving, closing, its
 * options, its platform and the list of recent files. The session does the opening, and its
 * openedForEditing signal leads back here to update the list, start the watch on repainted
 * pictures and warn about missing fonts. When the user returns from another program,
 * readOutsideChanges first lets the session read anew and then looks for pictures changed since
 * the last look. The selection is carried across a reread by a description of the item.
 */
#include "assetcomposer/app/commands/ProjectCommands.h"

#include "assetcomposer/app/UserOptions.h"
#include "assetcomposer/app/dialogs/InputDialogs.h"
#include "assetcomposer/app/dialogs/StartFolder.h"
#include "assetcomposer/app/dialogs/TProjectOptionsDialog.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/ResourceChecks.h"
#include "assetcomposer/views/OwnSettings.h"
#include "common/environment/Questions.h"
#include "common/environment/Translation.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/WaitCursor.h"
#include "common/ui/Windows.h"

#include <QDir>
#include <QMenu>
#include <QMessageBox>

namespace tessarine::assets {

namespace {

constexpr char kOpenCaption[] = "Выберите файл проекта (*.resproj)";
constexpr char kRecentKey[] = "recent_projects";
constexpr int kRecentCount = 9;
constexpr int kNoPlatform = -1;

/// Finds an item again once the project has been read anew: a resource by its id in its base, a folder by its path.
std::function<bool(const TTreeItem*)> recogniser(const TTreeItem& item) {
    // Both tests hold copies of the id, name or path and no pointer to the item, so they still
    // work after the old project is gone.
    if (const auto* resource = dynamic_cast<const TBaseResource*>(&item)) {
        return [id = resource->id(), base = item.rootBase().name()](const TTreeItem* other) {
            const auto* candidate = dynamic_cast<const TBaseResource*>(other);
            return candidate && candidate->id() == id && other->rootBase().name() == base;
        };
    }
    return [path = item.path()](const TTreeItem* other) { return other->isFolder() && other->path() == path; };
}

/// Of the font ids that LevelComposer's objects use by default.
QStringList missingFontIds(TRootBase& base) {
    const QList<int> present = base.fontIds();
    QStringList missing;
    for (int id : {0, 1}) {
        if (!present.contains(id))
            missing << QString::number(id);
    }
    return missing;
}

// Called on opening and after a change of the options, so the program's own setting follows the
// project last opened or edited.
void rememberBorder(TProject& project) {
    OwnSettings().setValue("transparent_border_size", project.options().vBorder);
}

} // namespace

ProjectCommands::ProjectCommands(const Workbench& bench) : CommandGroup(bench) {
    m_actions.bind(Act::NewProject, this, &ProjectCommands::NewProject);
    m_actions.bind(Act::OpenProject, this, &ProjectCommands::OpenProject);
    m_actions.bind(Act::OpenExportedProject, this, &ProjectCommands::OpenExportedProject);
    m_actions.bind(Act::OpenLastExport, &m_session, &ProjectSession::openLastExport);
    m_actions.bind(Act::CloseProject, this, [this] {
        if (m_session.mayLeaveProject())
            m_session.closeProject();
    });
    m_actions.bind(Act::ExportAtlases, &m_session, &ProjectSession::exportAtlases);
    m_actions.bind(Act::ShowLastExportTextures, this,
                   [this](bool on) { on ? m_session.showLastExportTextures() : m_session.setMode(EditMode::Normal); });
    bindToProject(Act::ProjectOptions, [this](TProject& project) { editProjectOptions(project); });
    // Every save also brings the models' frame ids up to date.
    for (Act id : {Act::Save, Act::UpdateModelFids})
        bindToProject(id, [this](TProject&) { m_session.save(); });

    fillPlatforms();
    updateRecentProjects();
    connect(&m_session, &ProjectSession::openedForEditing, this, [this] {
        // Only the game's own file leads to its export.
        const QString& game = m_session.levelComposerProjectFile();
        updateRecentProjects(game.isEmpty() ? project()->projectFile() : game);
        rememberBorder(*project());
        // A null time marks a project not looked at yet: the call below then skips the search for
        // unreadable files and sets the time that the next look starts from. Its result can be
        // dropped, because with nothing unreadable it is true.
        m_picturesSeen = {};
        std::ignore = noteRepaintedPictures();
        alertAboutFonts();
    });
}

void ProjectCommands::openAtStart(const QString& path) {
    if (!path.isEmpty()) {
        m_session.openProjectFile(path);
        return;
    }
    if (!UserOptions::read().openProjectOnStart)
        return;
    const OwnSettings store;
    const QString lastProject = store.value("last_project").toString();
    const QString lastGame = store.value("last_game").toString();
    // The stored project is used only if the stored program folder is the present one and the
    // project's path starts with it, both compared without regard to case; otherwise the user
    // chooses. A stored game file goes before the project file, whose path is built from the
    // project's folder.
    if (store.value("last_dir").toString().compare(programFolder(), Qt::CaseInsensitive) == 0 &&
        lastProject.startsWith(programFolder(), Qt::CaseInsensitive))
        m_session.openProjectFile(isStored(lastGame) ? lastGame : lastProject + '/' + TProject::kFileName);
    else
        OpenProject();
}

void ProjectCommands::NewProject() {
    TCreateNewProjectDialog dialog(m_prompts, m_files, window());
    if (dialog.exec() != QDialog::Accepted)
        return;
    TRootBase* base = m_session.createProject(dialog.projectFolder(), dialog.resourcesDBName());
    if (!base)
        return;
    if (!dialog.resourcesFolder().isEmpty()) {
        const WaitCursor waiting;
        m_adder.addImagesFromFolder(*base, dialog.resourcesFolder());
    }
    m_session.ensureSystemImage();
    project()->saveBases();
    updateRecentProjects(project()->projectFile());
    m_form.tree.expand(m_form.tree.projectModel().indexOf(base));
    m_form.tree.goToItem(base);
}

void ProjectCommands::OpenProject() {
    m_session.openProjectFile(
        m_files.openFile(kOpenCaption, defaultStartFolder(), tr("Project file (*.ridova);;Project file (*.resproj)")));
}

void ProjectCommands::OpenExportedProject() {
    m_session.openExportedProject(m_files.openFile(kOpenCaption, defaultStartFolder(), tr("Project file (*.resproj)")));
}

void ProjectCommands::editProjectOptions(TProject& project) {
    TProjectOptionsDialog dialog(project.options(), m_session.lastExportPath(), window());
    // An export is only to be looked at.
    if (dialog.exec() != QDialog::Accepted || project.isExported())
        return;
    project.options() = dialog.options();
    rememberBorder(project);
    project.saveProjectFile();
}

void ProjectCommands::fillPlatforms() {
    m_form.platforms.addItem("default", kNoPlatform);
    for (const PlatformTypeDef& platform : m_session.platforms().platforms())
        m_form.platforms.addItem(platform.nm, platform.id);
    // Connected after the box is filled, so that adding the entries cannot select a platform.
    connect(&m_form.platforms, kComboBoxChanged, this, &ProjectCommands::choosePlatform);
}

void ProjectCommands::choosePlatform(int entry) {
    keepSelection([&] { m_session.selectPlatform(m_form.platforms.itemData(entry).toInt()); });
    // The box is set to the platform that the session holds now, which may not be the one picked.
    // The blocker keeps this from calling choosePlatform again.
    const QSignalBlocker showing(m_form.platforms);
    m_form.platforms.setCurrentIndex(m_form.platforms.findData(m_session.platformId()));
}

bool ProjectCommands::readOutsideChanges() {
    keepSelection([this] { m_session.readOutsideChanges(); });
    const bool isShownRepainted = m_selection.isOutdated();
    // What the user is moving belongs to the version on show.
    if (isShownRepainted && m_selection.isMovingPivot())
        return false;
    if (isShownRepainted)
        m_selection.settlePivotEdit();
    // Done after the pivot edit is settled and before the refresh, so the view is built on what
    // this has noted. The early return above leaves the time of the last look untouched, so the
    // next call covers the same period.
    const bool areWhole = noteRepaintedPictures();
    if (isShownRepainted)
        m_selection.refresh();
    return areWhole;
}

bool ProjectCommands::noteRepaintedPictures() {
    if (!project() || project()->isExported() || m_session.mode() == EditMode::ReadOnly)
        return true;
    const QDateTime now = QDateTime::currentDateTime();
    const QDateTime since = std::exchange(m_picturesSeen, now);
    assets::noteRepaintedPictures(*project(), since);
    QStringList unreadable = since.isValid() ? unreadablePictures(*project(), since) : QStringList();
    const auto isKnown = [&](const QString& path) { return m_damagedPictures.value(path) == fileStampOf(path); };
    // A file is left out if its stamp is the one the user was already warned about. Once written
    // again it has another stamp, and is reported again if it is still unreadable.
    unreadable.erase(std::remove_if(unreadable.begin(), unreadable.end(), isKnown), unreadable.end());
    const auto isBeingWritten = [&](const QString& path) {
        constexpr qint64 kLongestPauseMs = 3000;
        // The absolute value also covers a file time slightly ahead of the clock. A picture
        // written 2 seconds ago gives 2000, below 3000, and counts as still being written; after 5
        // seconds it is taken as finished.
        return qAbs(QFileInfo(path).lastModified().msecsTo(now)) < kLongestPauseMs;
    };
    if (std::ranges::any_of(unreadable, isBeingWritten)) {
        // Puts the old time back, so that the next look covers this period again and the user is
        // not warned about a half-written file.
        m_picturesSeen = since;
        return false;
    }
    Prompt warning{
        .severity = Severity::Warning, .title = "Asset Composer", .text = "A game cannot use what these files hold:"};
    listNames(warning, unreadable);
    for (const QString& path : std::as_const(unreadable))
        m_damagedPictures.insert(path, fileStampOf(path));
    if (!unreadable.isEmpty())
        m_prompts.ask(warning);
    return true;
}

void ProjectCommands::keepSelection(const std::function<void()>& change) {
    const TTreeItem* current = m_form.tree.currentTreeItem();
    // Made before the change, since that may delete the item that current points to. The old
    // project pointer is only compared, never followed.
    const auto isSame = current ? recogniser(*current) : nullptr;
    const TProject* before = project();
    change();
    if (!isSame || !project() || project() == before)
        return;
    const std::vector<TTreeItem*> items = project()->all<TTreeItem>();
    if (const auto found = std::ranges::find_if(items, isSame); found != items.end())
        m_form.tree.goToItem(*found);
}

void ProjectCommands::alertAboutFonts() {
    TRootBase* base = project()->gameBase();
    const QStringList missing = base && project()->options().showFontAlert ? missingFontIds(*base) : QStringList();
    if (missing.isEmpty() || isUnattended())
        return;
    const QString text =
        localised(
            "В базе ресурсов отсутсвуют шрифты с id %1 ,\n если их не добавить это вызовет показ предупреждения\n о "
            "отсутсвии шрифтов в Level Composer при добавлении\n объектов использующих шрифт!"
            "\nОбъекты с id 1:\nbutton,table,checkbox,edit,barchart.\n Объекты с id 0:\n"
            "text,wheelOfFortune,tapthenew,words,solitaire.")
            .arg(missing.join(localised(" и ")));
    // Not modal: LevelComposer may have started this program for an import, which would wait for the answer.
    auto* box = new QMessageBox(QMessageBox::Information, "Asset Composer", text, QMessageBox::Ok, window());
    box->setAttribute(Qt::WA_DeleteOnClose);
    box->setModal(false);
    box->setCheckBox(checked<QCheckBox>("showAgainCB", localised("Показывать это окно каждый раз?")));
    // The box stays open while work goes on, so the project may be gone by the time it is
    // answered. Only an unticked box is stored, and in the project itself, so other projects still
    // warn.
    connect(box, &QDialog::finished, this, [this, box] {
        if (box->checkBox()->isChecked() || !project())
            return;
        project()->options().showFontAlert = false;
        project()->saveProjectFile();
    });
    // Closes the box with its project, so that a late answer cannot end up in the next one opened.
    connect(&m_session, &ProjectSession::aboutToClose, box, &QDialog::reject);
    box->show();
}

void ProjectCommands::updateRecentProjects(const QString& newest) {
    OwnSettings store;
    QStringList paths;
    // The newest path comes first and a later copy is skipped, so opening a listed project again
    // moves it to the top. Paths are brought to one form before they are compared.
    for (const QString& stored : QStringList{newest} + store.value(kRecentKey).toStringList()) {
        const QString path = QDir::toNativeSeparators(QDir::cleanPath(stored));
        if (paths.size() < kRecentCount && isStored(path) && !paths.contains(path))
            paths << path;
    }
    store.setValue(kRecentKey, paths);

    QMenu& menu = m_form.recentProjects;
    // Not at once: one of them may be the action that has led here.
    for (QAction* old : menu.actions()) {
        menu.removeAction(old);
        old->deleteLater();
    }
    for (const QString& path : std::as_const(paths)) {
        // The old entries have left the menu by now, so the numbering starts at 1 and nine entries
        // get the keys 1 to 9. A doubled & shows as a plain one, and the path goes in last so that
        // a percent sign and digit in it are not taken for a placeholder.
        const QString text = QString("&%1 %2").arg(menu.actions().size() + 1).arg(QString(path).replace('&', "&&"));
        menu.addAction(text, this, [this, path] { m_session.openProjectFile(path); });
    }
    menu.setEnabled(!paths.isEmpty());
}

} // namespace tessarine::assets
