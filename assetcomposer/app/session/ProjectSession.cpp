/*
 * Owns the one open project and takes it through opening, saving, reopening and closing. A new
 * project is loaded beside the present one and swapped in by adopt or reopen, with projectChanged
 * emitted while the old object still lives, so listeners can drop their pointers. Leaving a
 * project goes through mayLeaveProject, whose consent to lose edits reaches replaceProject in
 * m_givenUp. Exports run in another program: exportAtlases starts one and endExport judges its
 * result by the index file.
 */
#include "assetcomposer/app/session/ProjectSession.h"

#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/environment/SharedBackupPolicy.h"
#include "common/formats/xml/BaseLocation.h"

#include <QCoreApplication>
#include <QDir>

namespace tessarine::assets {

namespace {

constexpr char kExportIndex[] = "imgs/imgs.vova";

/// Empty when the file names none.
QString baseNameOf(const QString& levelComposerFile) {
    return findBase(levelComposerFile, Base::Resources).valueOr({}).baseName;
}

/// A resource project that was opened by itself belongs to the game in its folder, if there is one.
QString gameBaseNameOf(const TProject& project, const QString& levelComposerFile) {
    if (!levelComposerFile.isEmpty())
        return baseNameOf(levelComposerFile);
    // "project.ridova" is mostly the Viewer's copy, which may name exported atlases.
    QStringList games = storedNames(project.folder(), "*.ridova");
    // The partition keeps the order within both groups: "a", "project", "z" becomes "a", "z",
    // "project". So "project" is taken only when there is no other game.
    std::stable_partition(games.begin(), games.end(),
                          [](const QString& game) { return QFileInfo(game).completeBaseName() != "project"; });
    return games.isEmpty() ? QString() : baseNameOf(project.folder() + '/' + games.first());
}

/// The resource project of a LevelComposer project file. Fails when that file is unreadable or names none.
Result<QString> resourceProjectOf(const QFileInfo& levelComposerFile) {
    const Result<BaseLocation> base = findBase(levelComposerFile.absoluteFilePath(), Base::Resources);
    if (!base)
        return base.failure();
    const bool isBeside = base->folder == QDir::cleanPath(levelComposerFile.absolutePath());
    // The project file lies in the base's folder when the game does too, and one level above it
    // otherwise. A base in "/g/res/main" with its game in "/g" leads to the file in "/g/res".
    return QDir::cleanPath(base->folder + (isBeside ? "/" : "/../") + TProject::kFileName);
}

} // namespace

ProjectSession::ProjectSession(Prompts& prompts, Clock& clock, ProjectLink& link)
    : m_link(link), m_context{prompts, clock} {
    // The order matters: the options hold the system path, and the platforms are loaded from the
    // system folder. m_projectOptions is then built anew, as its initializer ran while m_platforms
    // was still empty.
    m_options.readEditorOptions();
    setSystemDir(m_options.customSysPath);
    setToolsDir(m_options.customToolsPath);
    m_platforms = PlatformSets::load(systemDir(), prompts, PlatformSets::Reader::AssetComposer);
    m_projectOptions = EditorProjectOptions(m_platforms);

    m_context.openingBase = [this](const QString& folder) { readProjectOptions(folder); };
    m_context.sendSavingState = [this](bool saving) {
        m_link.send(peer::kLevelComposer, Command::AssetComposerSave, saving);
    };
    m_context.backupPolicy = [] { return sharedBackupPolicy(); };
}

ProjectSession::~ProjectSession() {
    // This still saves and emits signals, so the link, the prompts and the clock must outlive the
    // session.
    closeProject();
}

bool ProjectSession::openProjectFile(const QString& path) {
    const QFileInfo file(path);
    if (file.suffix() != "ridova")
        return open(path, false, {});
    const Result<QString> resources = resourceProjectOf(file);
    if (resources && isStored(*resources))
        return open(*resources, false, QDir::cleanPath(file.absoluteFilePath()));
    m_context.prompts.warn("Asset Composer",
                           resources ? tr("The resource project of this game is missing:\n%1").arg(*resources)
                                     : reasonOf(resources));
    return false;
}

bool ProjectSession::openExportedProject(const QString& path) {
    return open(path, true, {});
}

void ProjectSession::followGame(const QString& levelComposerFile) {
    const QFileInfo game(levelComposerFile);
    // A game that cannot be read, or names no base, gives an empty path, which does not match the
    // open project's file. On a match the project stays loaded, and only the game's file and the
    // link change.
    if (!m_project || QFileInfo(resourceProjectOf(game).valueOr({})) != QFileInfo(m_project->projectFile()))
        return;
    m_levelComposerProjectFile = QDir::cleanPath(game.absoluteFilePath());
    m_link.connectToNewProject(game.absolutePath(), game.completeBaseName());
    emit stateChanged();
}

TRootBase* ProjectSession::createProject(const QString& folder, const QString& baseName) {
    if (!mayLeaveProject())
        return nullptr;
    auto project = std::make_unique<TProject>(m_context);
    if (!project->createProject(QDir(folder).absolutePath())) {
        m_context.prompts.warn("Asset Composer", "Папка для нового проекта не пустая.");
        return nullptr;
    }
    // From here on the project lives in m_project and the local pointer is null. addBase works on
    // m_project too, so it must come after adopt.
    adopt(std::move(project), {});
    m_project->saveProjectFile();
    return addBase(baseName);
}

TRootBase* ProjectSession::addBase(const QString& name) {
    const std::vector<TRootBase*> bases = m_project->bases();
    // On Windows, names that differ only in case mean one directory.
    const auto hasName = [&](const TRootBase* base) { return base->name().compare(name, Qt::CaseInsensitive) == 0; };
    // With a base "Main" present, "main" is refused as well.
    if (std::ranges::any_of(bases, hasName)) {
        m_context.prompts.warn("Ошибка", "База с таким именем уже существует!");
        return nullptr;
    }
    TRootBase* base = m_project->addBase(name);
    if (base)
        m_project->saveProjectFile();
    emit stateChanged();
    return base;
}

bool ProjectSession::save() {
    // An earlier consent to lose edits ends with each new attempt to save. Left standing, it would
    // make replaceProject skip its save later on. An open project is required here.
    m_givenUp = false;
    emit editsWanted();
    emit aboutToSave();
    return m_project->saveBases();
}

// Closes nothing itself. If the save fails and the user agrees, m_givenUp stays set so that
// replaceProject does not try the same save again.
bool ProjectSession::mayLeaveProject() {
    if (!m_project)
        return true;
    emit aboutToClose();
    if (save())
        return true;
    m_givenUp = m_context.prompts.confirm("Asset Composer",
                                          tr("The project could not be saved. Close it all the same?"), Answer::No);
    return m_givenUp;
}

void ProjectSession::closeProject() {
    if (!m_project)
        return;
    // These are reset before replaceProject emits projectChanged, so its listeners do not meet the
    // old game or mode. The link is cut last, because the save in replaceProject may still report
    // its state to LevelComposer over it.
    m_levelComposerProjectFile.clear();
    m_indexTimeBeforeExport.reset();
    m_mode = EditMode::Normal;
    replaceProject(nullptr);
    m_link.disconnectFromProject();
}

void ProjectSession::selectPlatform(int platformId) {
    const PlatformTypeDef* platform = m_platforms.platformById(platformId);
    const QString tag = platform ? platform->tag() : QString();
    // Without a project the choice is only kept; load hands m_context to the next project that is
    // opened.
    if (!m_project) {
        m_context.platformTag = tag;
        m_platformId = platformId;
        return;
    }
    emit aboutToClose();
    // Reading the project anew would lose the edits that could not be written.
    if (!save())
        return;
    // The tag must be in place before reopen, whose load builds the new project from m_context. If
    // that fails the old project stays open, so its tag and id are put back to match it.
    const QString oldTag = std::exchange(m_context.platformTag, tag);
    const int oldId = std::exchange(m_platformId, platformId);
    if (!reopen()) {
        m_context.platformTag = oldTag;
        m_platformId = oldId;
    }
}

void ProjectSession::readOutsideChanges() {
    if (!m_project || m_project->isExported() || !m_project->isOutdated())
        return;
    emit aboutToClose();
    // A save asks whose version is to stay when both sides have edits.
    for (TRootBase* base : m_project->bases()) {
        // saveOwed runs first and owesSave then tells whether anything is left. If a base fails or
        // still owes a save, the project is not read anew, as that would drop the edits in memory.
        if (!base->saveOwed() || base->owesSave())
            return;
    }
    // Asked again, because the saves above may have settled the difference.
    if (m_project->isOutdated())
        reopen();
}

// Does not save, so callers write the edits first: selectPlatform through save, readOutsideChanges
// through saveOwed.
bool ProjectSession::reopen() {
    // Done through setMode and before the swap, so that the last export is unlinked from the old
    // project.
    if (m_mode == EditMode::Limited)
        setMode(EditMode::Normal);
    // The old project's own lock would keep the new one from opening. After a failed load
    // claimFolder takes it back.
    m_project->releaseLock();
    std::unique_ptr<TProject> reopened = load(m_project->projectFile(), m_project->isExported());
    if (!reopened) {
        m_project->claimFolder();
        return false;
    }
    undoUnsavedMoves();
    // load does not set this name, only adopt does, so it is carried over by hand.
    reopened->setGameBaseName(m_project->gameBaseName());
    const std::unique_ptr<TProject> old = std::exchange(m_project, std::move(reopened));
    emit projectChanged();
    return true;
}

void ProjectSession::ensureSystemImage() {
    // The qualifier is needed: the bare name would find this member function and not the free one.
    if (m_project && !m_project->isExported() && m_project->firstBase())
        assets::ensureSystemImage(*m_project, systemDir() + "sysmessages/systemImg.png");
}

EditMode ProjectSession::mode() const {
    return m_project && m_project->isExported() ? EditMode::ReadOnly : m_mode;
}

void ProjectSession::setMode(EditMode mode) {
    // Runs also when Limited is set again, so showLastExportTextures drops the earlier link before
    // it makes a new one.
    if (m_mode == EditMode::Limited && m_project && m_project->gameBase())
        m_project->gameBase()->unlinkLastExport();
    m_mode = mode;
    emit stateChanged();
}

void ProjectSession::catchUpOnSaves() {
    // Not under the feet of Export or the Viewer.
    if (!m_project || mode() == EditMode::ReadOnly)
        return;
    for (TRootBase* base : m_project->bases()) {
        if (base->isSaveDue())
            base->autoSave();
    }
}

void ProjectSession::saveOwedChanges() {
    if (!m_project || mode() == EditMode::ReadOnly)
        return;
    // Typed text must reach the bases before they are asked to save. Unlike save, this does not
    // emit aboutToSave, so edits that wait for a button of their own stay where they are.
    emit editsWanted();
    for (TRootBase* base : m_project->bases())
        base->saveOwed();
}

bool ProjectSession::hasUnsavedWork() {
    if (!m_project)
        return false;
    bool unsaved = std::ranges::any_of(m_project->bases(), &TRootBase::owesSave);
    // Listeners get the address of a local, so they must be connected directly; a queued slot
    // would run after it is gone. They may set it to true but must not clear it, or the bases' own
    // answer would be lost.
    emit unsavedWorkAsked(&unsaved);
    return unsaved;
}

QString ProjectSession::lastExportPath() const {
    if (!m_project)
        return m_projectOptions.lastResourceExportProjectPath;
    // Export files it under the game's folder, which need not be that of the resources.
    const QString game = m_levelComposerProjectFile.isEmpty() ? m_project->projectFile() : m_levelComposerProjectFile;
    // Read from the store at each call and not taken from m_projectOptions, since Export may have
    // written a newer path in the meantime.
    EditorProjectOptions stored(m_platforms);
    stored.readEditorOptions(m_options.projectOptionsDir, game, false);
    return stored.lastResourceExportProjectPath;
}

void ProjectSession::openLastExport() {
    // A copy, since opening replaces it.
    if (checkLastExport())
        open(lastExportPath(), true, QString(m_levelComposerProjectFile));
}

void ProjectSession::showLastExportTextures() {
    if (!m_project || !m_project->gameBase() || !checkLastExport()) {
        // Nothing has changed, but the signal lets listeners show the actual mode again after a
        // refused switch.
        emit stateChanged();
        return;
    }
    // Must precede linkLastExport, since setMode unlinks the export if the mode was Limited
    // already.
    setMode(EditMode::Limited);
    m_context.prompts.warn("Last export", "You are switching to limited edit mode(can't add or delete'),\n to switch "
                                          "it off press the button again. ");
    m_project->gameBase()->linkLastExport(lastExportPath());
}

void ProjectSession::exportAtlases() {
    // Export reads the bases from disk, where the latest edits may not have arrived yet.
    if (!m_project || !save())
        return;
    // Taken before Export starts, as the state that endExport compares with. It is stored only
    // once the start has succeeded, so a failed start leaves nothing to judge.
    const QDateTime indexTime = QFileInfo(atlasExportFolder() + kExportIndex).lastModified();
    const QStringList arguments{"project_path",      m_levelComposerProjectFile, "path",
                                atlasExportFolder(), "exportFromAssetComposer",  "true"};
    m_link.whenRegistered([this, indexTime, arguments](bool registered) {
        if (registered && m_link.startEditor(peer::kExport, programFolder(), arguments))
            m_indexTimeBeforeExport = indexTime;
        else
            reportNoHub();
    });
}

void ProjectSession::reportNoHub() {
    m_context.prompts.warn("Asset Composer", tr("The project is not connected to EditorHub."));
}

void ProjectSession::endExport() {
    // Emptied at once, so one export is judged once. It has no value for an export that was not
    // started here, and the base's validity is then left alone.
    const std::optional<QDateTime> before = std::exchange(m_indexTimeBeforeExport, std::nullopt);
    TRootBase* base = m_project ? m_project->gameBase() : nullptr;
    // Export reports its end in the same words when it has failed or was cancelled.
    const QFileInfo index(atlasExportFolder() + kExportIndex);
    // An index written at 10:00 that still says 10:00 means no new result, so nothing is recorded.
    // A later time marks the export valid, and an index that has vanished marks it invalid.
    if (before && base && index.lastModified() != *before) {
        base->setValidExport(index.exists());
        base->save();
    }
    setMode(EditMode::Normal);
}

// Builds a separate object and leaves m_project alone, so a failure does not cost the open
// project.
std::unique_ptr<TProject> ProjectSession::load(const QString& file, bool exported) {
    const QFileInfo info(file);
    auto project = std::make_unique<TProject>(m_context);
    // No name means that the user has chosen none. Of a file that is missing the project tells.
    if (file.isEmpty() || !project->open(QDir::cleanPath(info.absolutePath()), info.fileName(), exported))
        return nullptr;
    return project;
}

// The order depends on whether the same file is opened again. If so, the edits are saved before
// load reads the files, and the lock is released for it. For another file load comes first, so
// when that fails the user is not asked about leaving and the present project stays.
bool ProjectSession::open(const QString& file, bool exported, const QString& levelComposerFile) {
    // The open project must not keep itself from being opened again.
    const bool again = m_project && QFileInfo(file) == QFileInfo(m_project->projectFile());
    if (again) {
        if (!mayLeaveProject())
            return false;
        m_project->releaseLock();
    }
    std::unique_ptr<TProject> project = load(file, exported);
    if (again && !project)
        m_project->claimFolder();
    // When the same project is opened again, the question was already asked above and is not put
    // twice.
    if (!project || (!again && !mayLeaveProject()))
        return false;
    adopt(std::move(project), levelComposerFile);
    if (!exported)
        emit openedForEditing();
    ensureSystemImage();
    emit stateChanged();
    return true;
}

void ProjectSession::adopt(std::unique_ptr<TProject> project, const QString& levelComposerFile) {
    // Must come first, since it clears the game file and cuts the link that are set below. It
    // returns early when no project is open, so the mode is reset here as well.
    closeProject();
    m_mode = EditMode::Normal;
    m_levelComposerProjectFile = levelComposerFile;
    m_lastDir = project->folder();
    // Set before replaceProject, so that listeners of projectChanged already find the game's base.
    if (!project->isExported())
        project->setGameBaseName(gameBaseNameOf(*project, levelComposerFile));
    replaceProject(std::move(project));

    // "/games/quest/Main.ridova" connects as folder "/games/quest" and name "Main"; without a
    // game, the resource folder is used with an empty name.
    if (const QFileInfo game(levelComposerFile); levelComposerFile.isEmpty())
        m_link.connectToNewProject(m_project->folder(), {});
    else
        m_link.connectToNewProject(game.absolutePath(), game.completeBaseName());
}

// Null means closing. The old project is saved unless m_givenUp says otherwise, and reading that
// flag also clears it, so the consent covers this one project and not the next.
void ProjectSession::replaceProject(std::unique_ptr<TProject> project) {
    if (m_project) {
        emit aboutToClose();
        if (!std::exchange(m_givenUp, false))
            m_project->saveBases();
        undoUnsavedMoves();
    }
    // The old one lives until everybody has let go of its items.
    const std::unique_ptr<TProject> old = std::exchange(m_project, std::move(project));
    emit projectChanged();
}

void ProjectSession::undoUnsavedMoves() {
    std::ranges::for_each(m_project->bases(), &TRootBase::undoUnsavedMoves);
}

void ProjectSession::readProjectOptions(const QString& folder) {
    // Called through m_context.openingBase with the folder in question. What it reads also serves
    // lastExportPath when no project is open.
    if (m_projectOptions.readEditorOptions(m_options.projectOptionsDir, folder + "/proj.ridova",
                                           !getAppNameSuffix().isEmpty()))
        m_options.writeEditorOptions();
    m_context.logMode = m_projectOptions.assetComposerLogMode;
    setLogLevel(m_projectOptions.editorLogMode);
    initLogFile(QCoreApplication::applicationFilePath());
}

bool ProjectSession::checkLastExport() {
    // It may have been deleted since.
    const bool exists = isStored(lastExportPath());
    if (!exists)
        m_context.prompts.warn("Last export", "There is no last export ");
    return exists;
}

QString ProjectSession::atlasExportFolder() const {
    const QFileInfo game(m_levelComposerProjectFile);
    // "/games/quest/Main.ridova" gives "/games/quest/../Main_quest_exported_atlasses/", a folder
    // beside the game's own. The closing slash is needed, as callers append kExportIndex directly.
    return game.path() + QString("/../%1_%2_exported_atlasses/").arg(game.baseName(), game.dir().dirName());
}

} // namespace tessarine::assets
