/*
 * Opens, saves and closes the project that the document holds, alone or shared with other users.
 * Opening reads everything into a LoadedProject first and then replaces the content, so a refusal
 * leaves the former project in place. Saving settles its questions and, where all is written from
 * memory, fetches what others have saved before ProjectWriter runs; followSave then takes session
 * and settings along. m_joined tells whether this object takes part in the shared session,
 * setJoined sets it together with the document's source of ids, and m_context.stored describes the
 * files of the open project.
 */
#include "project/storage/ProjectDataManager.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/LockHolder.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/NameOnDisk.h"
#include "common/files/qt/Places.h"
#include "common/files/qt/VanishedFolder.h"
#include "common/formats/xml/XmlText.h"
#include "project/model/items/RepeatedIds.h"
#include "project/storage/DuplicateIds.h"
#include "project/storage/Warnings.h"
#include "project/storage/multiuser/PatientReading.h"
#include "project/storage/multiuser/UnfinishedMoves.h"
#include "project/storage/project/OtherProjects.h"
#include "project/storage/project/SaveElsewhere.h"

#include <QDir>

namespace tessarine::level {

namespace {

WorkMode workModeFor(SaveMode mode) {
    return mode == SaveMode::Split ? WorkMode::MultiUser : WorkMode::SingleUser;
}

/// Whether several users may have the project open.
bool isSplit(const QString& projectFile) {
    const auto root = readXmlFile(projectFile);
    // A file that cannot be read counts as not split.
    return root && (*root)->ensureChild("settings").intAttribute("type") == static_cast<int>(SaveMode::Split);
}

} // namespace

ProjectDataManager::ProjectDataManager(ProjectDocument& document, ObjectTypeSets& sets, EditorSettings& settings,
                                       Clock& clock)
    : m_context(document, settings, clock), m_sets(sets) {
    // The document is only referred to here and may live longer, so the destructor takes this
    // pointer back.
    document.context().setResources(&resources());
}

ProjectDataManager::~ProjectDataManager() {
    if (m_joined)
        m_session.leave();
    // Also takes the session away as the document's source of ids, which would otherwise point
    // into a destroyed object.
    setJoined(false);
    m_context.document.context().setResources(nullptr);
}

bool ProjectDataManager::openProject(const QString& path, const OpenOptions& options) {
    writeLog(kStepLogLevel, "ProjectDataManager::openProject start");
    const bool opened = open(asNamedOnDisk(path), options, false);
    writeLog(kStepLogLevel, "ProjectDataManager::openProject end");
    return opened;
}

bool ProjectDataManager::createProject(const NewProject& project) {
    const std::optional<QString> path = createProjectFiles(m_context, project);
    // Ends here in two cases: no files were created, which gives false, or the new project opened,
    // which gives true. Otherwise the files just made are removed again.
    if (!path || open(*path, {.projectName = portableName(project.name)}, true))
        return path.has_value();
    removeNewProject(QFileInfo(*path).path());
    return false;
}

std::optional<LoadedProject> ProjectDataManager::readProject(const QString& path, const OpenOptions& options,
                                                             bool isNew) {
    const std::optional<ProjectFile> file = ProjectFile::read(path, m_context.prompts);
    // A new project and an export are let through without the question about the work mode.
    if (!file || !(isNew || options.forExportProgram || checkWorkMode(*file)))
        return std::nullopt;
    if (file->saveMode == SaveMode::Split && isLockHeld(toPath(file->paths.file(kExportLockName)))) {
        reportError(m_context.prompts, message(Message::OtherUserExports), file->paths.file(kExportLockName));
        return std::nullopt;
    }
    if (!chooseSets(*file, options))
        return std::nullopt;
    SilentProgress silent;
    Progress& progress = options.progress ? *options.progress : silent;
    std::optional<LoadedProject> project;
    // True when nothing is missing or reading was cancelled. readPatiently gets this answer for a
    // shared project, whose files others may be replacing just then.
    const auto readAll = [&](Prompts& prompts) {
        // Others may have saved while the user thought about the questions above.
        if (const std::optional<ProjectFile> latest = ProjectFile::read(path, prompts))
            project = ProjectReader(m_context.document.context(), progress, prompts)
                          .read(*latest, m_context.settings.editor.languageCode());
        return (project && project->missingFiles.empty()) || progress.cancelled();
    };
    if (file->saveMode == SaveMode::OneFile)
        readAll(m_context.prompts);
    else
        readPatiently(m_context.prompts, m_context.clock, readAll);
    // What is still missing now is put to the user; a refusal drops the whole project.
    if (project && !project->missingFiles.empty() && !mayDoWithoutMissing(*project))
        project.reset();
    return project;
}

/// A merge by git leaves it so when somebody has deleted what another one has moved or linked. A copy that is not
/// complete looks the same.
bool ProjectDataManager::mayDoWithoutMissing(const LoadedProject& project) {
    QStringList files;
    for (const auto& [path, screenIds] : project.missingFiles) {
        QStringList users;
        for (const int id : screenIds) {
            // The name of a screen has gone with its file.
            if (const Screen* screen = project.layouts.front()->getScreenById(id))
                users << screen->getName();
        }
        // A file with known users reads like "a.xml (used by: Menu, Shop)"; without them the path
        // stands alone.
        files << (users.isEmpty() ? path : QObject::tr("%1 (used by: %2)").arg(path, users.join(", ")));
    }
    const QString question = QObject::tr(
        "Has somebody deleted all this on purpose? With \"Yes\" it also goes from where it is still used. With "
        "\"No\" the project stays closed, and you can bring the files back first.");
    return m_context.prompts.ask({.severity = Severity::Warning,
                                  .title = message(Message::Error),
                                  .text = message(Message::FileNotFound) + '\n' + files.join('\n'),
                                  .answers = Answer::Yes | Answer::No,
                                  .preferred = Answer::No,
                                  .informativeText = question}) == Answer::Yes;
}

bool ProjectDataManager::open(const QString& path, const OpenOptions& options, bool isNew) {
    // chooseSets may load other object types during the reading, so the present ones are kept for
    // the way back.
    const ObjectTypeSets formerSets = m_sets;
    std::optional<LoadedProject> project = readProject(path, options, isNew);
    const bool shared = project && project->stored.saveMode == SaveMode::Split;
    // Export must not end the session of this user's own editor when it leaves.
    const bool joins =
        shared && !(options.forExportProgram && !m_joined && m_session.isUserIn(project->stored.paths.folder()));
    // Joining comes before closeProject, so a refused session leaves the former project open.
    if (!project || (joins && !m_session.join(project->stored.paths, project->neededNextId))) {
        // What was read goes before the types it was read with are replaced.
        project.reset();
        if (m_sets.loadedSetsVersion() != formerSets.loadedSetsVersion())
            m_sets = formerSets;
        return false;
    }
    // Reopening a shared project does not leave it.
    if (shared && isOpen() && isSamePlace(project->stored.paths.folder(), getProjectDir()))
        m_joined = false;
    closeProject();

    m_context.stored = std::move(project->stored);
    m_context.stored.name = options.projectName.isEmpty() ? paths().baseName() : options.projectName;
    resources().onBaseRead = [this, marksProject = !options.forExportProgram] { followImages(marksProject); };
    setJoined(joins);
    EditorSettings& settings = m_context.settings;
    settings.readProjectOptions(getProjectFilePath());
    // Set after the options are read, so that the form of the files has the last word on the work
    // mode.
    settings.setWorkMode(workModeFor(saveMode()));
    settings.icf.readEditorOptions(getProjectDir(), getProjectName());

    ProjectDocument& document = m_context.document;
    document.replaceContent(std::move(project->layouts), std::move(project->folderTree), project->currentLayoutIndex,
                            project->neededNextId);
    // Loading is no edit. Steps further down mark the document again where their changes have to
    // be saved.
    document.resetModified();
    QSet<int> beingWritten;
    if (shared) {
        if (joins && !options.forExportProgram) {
            // The ids kept here make reportAdded leave out the items of those holders.
            beingWritten = m_splitFiles.saveUnited(*project->united);
            forgetMissing(project->missingFiles);
        }
        // Abandoned locks go first, or checkScenesLock might still meet them.
        m_locks.removeAbandoned();
        for (const auto& layout : document.layouts())
            m_locks.checkScenesLock(*layout);
        // What has been read holds the moved items twice. If it is not read again, the project is open all the same.
        const auto hasUnfinishedMoves = [this] { return !UnfinishedMoves::formerHolders(paths()).isEmpty(); };
        // Once the moves are finished, open calls itself to read the files again. The second test
        // keeps this from going round, as the call is made only when no former holder is left. If
        // that call fails, the project already in memory is used.
        if (hasUnfinishedMoves() && m_splitFiles.finishMoves() && !hasUnfinishedMoves() && open(path, options, isNew))
            return true;
    }
    // In a joined project, repeated ids are left to tellApart. Otherwise they are renumbered in
    // memory; a one-file project is then marked as modified so that the new ids get saved, while
    // an export or a shared project that was not joined stays unmarked.
    if (joins && !options.forExportProgram)
        tellApart();
    else if ((RepeatedIds(document).renumber() || !m_context.stored.duplicateIds.isEmpty()) && !shared &&
             !options.forExportProgram)
        document.setModified();
    if (!options.forExportProgram) {
        reportIds(project->storedNextId);
        reportAdded(*project->united, beingWritten);
        // In a project of one file, the scenes added by the union exist only in memory so far, and
        // marking the document gets them saved.
        if (!shared && !project->united->scenes().isEmpty())
            document.setModified();
    }
    return true;
}

/// A project that this machine knows in one work mode, and whose files are now in the other form, needs a decision.
bool ProjectDataManager::checkWorkMode(const ProjectFile& file) {
    const EditorSettings& settings = m_context.settings;
    const std::optional<WorkMode> known =
        EditorProjectOptions(settings.platforms)
            .readEditorOptions(settings.editor.projectOptionsDir, file.paths.projectFile(), false);
    // A project for which this machine knows no work mode is accepted without a question.
    if (!known || *known == workModeFor(file.saveMode))
        return true;
    const Message mismatch = file.saveMode == SaveMode::Split ? Message::MultiUserProjectInSingleUserMode
                                                              : Message::SingleUserProjectInMultiUserMode;
    // After a yes, open sets the new work mode from the form of the files.
    return m_context.prompts.confirm(message(Message::Warning),
                                     message(mismatch) + '\n' + QObject::tr("Switch the work mode and open it?"));
}

bool ProjectDataManager::chooseSets(const ProjectFile& file, const OpenOptions& options) {
    Prompts& prompts = m_context.prompts;
    const int own = editorSetsVersion();
    const int version = file.settings().intAttribute("setsVer");
    // The higher of the two numbers decides: with own 12, setsVer 10 and editorVer 13, newest is
    // 13 and the project is refused. An export goes on all the same.
    if (const int newest = std::max(version, file.settings().intAttribute("editorVer"));
        newest > own && !options.forExportProgram) {
        const QString text =
            QObject::tr("The project was saved by a newer Level Composer (version %1; this is version %2).\n%3");
        return reportError(prompts, text.arg(QString::number(newest), QString::number(own), file.paths.projectFile()));
    }

    const QString name = m_sets.currentSetsName();
    // With own 12 and setsVer 10 the user is asked. "Yes" loads version 10, "Cancel" ends the
    // opening, and "No" falls through to the present version below. A version of 0 asks nothing.
    if (version > 0 && version < own) {
        const QString question = QObject::tr("The project was made with version %1 of the object types. Keep to that "
                                             "version?\nWith \"No\" it moves to version %2 when it is saved.");
        const Answer answer =
            options.forExportProgram
                ? Answer::Yes
                : prompts.ask({Severity::Question, message(Message::Warning), question.arg(version).arg(own),
                               Answer::Yes | Answer::No | Answer::Cancel, Answer::No});
        // Without the older types, of which loadSets tells, a build is made with the present ones.
        if (answer != Answer::No)
            return answer == Answer::Yes &&
                   (m_sets.loadSets(prompts, name, QString::number(version)) || options.forExportProgram);
    }
    // The project before may have kept to an older version.
    return name.isEmpty() || m_sets.loadedSetsVersion().toInt() == own ||
           m_sets.loadSets(prompts, name, QString::number(own));
}

/// Or the next one to open the project would be asked again.
void ProjectDataManager::forgetMissing(const std::map<QString, std::set<int>>& files) {
    // A set, so that a screen which lacks several files is handled once.
    std::set<int> screenIds;
    for (const auto& [path, users] : files)
        screenIds.insert(users.begin(), users.end());
    // A screen that is still there is saved anew from memory; one whose own file is gone is taken
    // out of the project file.
    for (const int id : screenIds) {
        if (Screen* screen = m_context.document.currentLayout()->getScreenById(id))
            m_splitFiles.execSaveScreen(*screen);
        else
            m_projectFile.execDeleteScreenFromProjectFile(id);
    }
}

// With other users in the project nothing is touched, and the answer is true.
bool ProjectDataManager::tellApart() {
    // Others may be moving what is then in two places, or have it selected.
    return !m_session.getUsersInfoFiles(paths().folder()).isEmpty() || m_splitFiles.tellApart();
}

void ProjectDataManager::reportIds(int storedNextId) {
    if (const QString list = duplicateIdsText(m_context.stored); !list.isEmpty())
        m_context.prompts.warn(QObject::tr("Duplicate IDs list"), list);

    // While users share a project, its counter is in the id file and the project file lags behind.
    if (const int nextId = m_context.document.nextId(); nextId != storedNextId && !m_joined) {
        const QString text =
            QObject::tr("The project holds higher ids than its file says. The next id was raised from %1 to %2.");
        m_context.prompts.warn(message(Message::Warning), text.arg(storedNextId).arg(nextId));
    }
}

/// A colleague may have deleted it in the other layout on purpose.
void ProjectDataManager::reportAdded(const LayoutUnion& united, const QSet<int>& exceptIn) {
    QStringList lines;
    for (const auto& [layoutName, items] : united.added()) {
        QStringList names;
        for (const AddedItem& item : items) {
            if (!exceptIn.contains(item.holderId))
                names << item.name;
        }
        // A layout whose items were all left out gets no line, and without lines there is no
        // warning.
        if (!names.isEmpty())
            lines << layoutName + ": " + names.join(", ");
    }
    if (!lines.isEmpty())
        m_context.prompts.warn(message(Message::Warning),
                               QObject::tr("These layouts lacked what another one has, as after a merge or a save that "
                                           "was cut short. They have got it now. Delete what is not wanted:\n%1")
                                   .arg(lines.join('\n')));
}

void ProjectDataManager::setJoined(bool joined) {
    m_joined = joined;
    // While joined, the session is the source of ids, as counters kept by each user alone could
    // give the same id twice.
    m_context.document.context().setIdSource(joined ? &m_session : nullptr);
}

void ProjectDataManager::closeProject() {
    writeLog(kStepLogLevel, "ProjectDataManager::closeProject");
    // The session is left while m_context.stored still describes the project, for the last line
    // clears all but the name.
    if (m_joined)
        m_session.leave();
    setJoined(false);
    m_context.document.unloadProject();
    m_context.stored = {.name = getProjectName()};
}

bool ProjectDataManager::saveProject(const QString& path, SaveMode mode, SaveOptions options) {
    if (!isOpen())
        return reportError(m_context.prompts, message(Message::ProjectNotOpen));
    const ProjectPaths target(path);
    // What the game had beside the levels would be missing in the place of what is there.
    if (target.folder() != getProjectDir() && isStored(target.projectFile())) {
        if (const Status present = checkNotVanished(getProjectDir()); !present)
            return reportNotSaved(m_context.prompts, reasonOf(present));
    }
    ProjectDocument& document = m_context.document;
    // Two different hurdles follow: people who work on the files now stop the save, while
    // replacing files of another project needs just a yes.
    if (replacesSharedFiles(target, mode) && !checkNobodyWorksIn(target.folder()))
        return false;
    if (!options.forExportProgram && !mayReplaceOthersFiles(target, mode))
        return false;
    // The larger counter wins: 58 here and 63 in the session give 63. Without a shared one, 0
    // leaves the document's own as it is.
    if (m_joined)
        document.setNextId(std::max(document.nextId(), m_session.sharedNextId().value_or(0)));

    // A copy, as the save can change the paths and followSave compares the two.
    const ProjectPaths former = paths();
    // Any other save writes everything from memory, which must then hold all that the others have saved.
    const bool staysSplit = mode == SaveMode::Split && target.folder() == former.folder();
    if (m_joined && !staysSplit && !m_refresher.updateProject())
        return false;
    std::optional<SaveElsewhere> elsewhere;
    if (target != former)
        elsewhere.emplace(m_context, target);
    // Without another target there is nothing to copy, which counts as success.
    const auto copyGameFiles = [&](FileBatch& files) { return !elsewhere || elsewhere->copyGameFiles(files); };
    if (!ProjectWriter(m_context, m_locks, path, mode, options)
             .execSaveProject([this] { return syncLayouts(); }, copyGameFiles))
        return false;
    // Waits for the save to succeed; after a failure this step is not reached.
    if (elsewhere)
        elsewhere->removeReplaced();
    followSave(former);
    if (elsewhere)
        elsewhere->reportMissing();
    if (const QString notice = m_context.backupNotices.take(); !notice.isEmpty())
        m_context.prompts.warn(message(Message::Warning), notice);
    return true;
}

/// Whether others might go on with files that this save replaces or stops using.
bool ProjectDataManager::replacesSharedFiles(const ProjectPaths& target, SaveMode mode) const {
    const bool isSameFolder = target.folder() == getProjectDir();
    const bool sharesSplitFiles = isSameFolder && saveMode() == SaveMode::Split;
    // Colleagues would go on with split files that the project no longer uses.
    const bool endsSharing = sharesSplitFiles && target == paths() && mode == SaveMode::OneFile;
    // Another project file at the target counts if it lies in a different folder or is itself
    // split; a one-file project in the same folder does not.
    const bool replacesProject =
        target != paths() && isStored(target.projectFile()) && (!isSameFolder || isSplit(target.projectFile()));
    // The last case is a save that would write into split folders which are not the open project's
    // own.
    return endsSharing || replacesProject || (!sharesSplitFiles && !takenSplitFolders(target, mode).isEmpty());
}

/// The names of the folders in which a save in that mode finds screens and scenes.
QStringList ProjectDataManager::takenSplitFolders(const ProjectPaths& target, SaveMode mode) const {
    QStringList names;
    for (const auto& layout : m_context.document.layouts()) {
        for (const SplitKind kind : {SplitKind::Screen, SplitKind::Scene}) {
            const QFileInfo folder(target.splitFolder(kind, layout->getName()));
            // A save to one file uses no such folders, so the list stays empty.
            if (mode == SaveMode::Split && folder.exists())
                names << folder.fileName();
        }
    }
    return names;
}

// Three signs are looked for: an export in progress, info files of other users, and locks that
// others hold in the split folders. The names found go into the message.
bool ProjectDataManager::checkNobodyWorksIn(const QString& folder) const {
    if (isLockHeld(toPath(folder + '/' + kExportLockName)))
        return reportNotSaved(m_context.prompts, message(Message::OtherUserExports), folder);
    QStringList others = m_session.getUsersInfoFiles(folder);
    for (const QString& name : QDir(folder).entryList({"screens_*", "scenes_*"}, QDir::Dirs))
        others += m_locks.heldByOthers(folder + '/' + name);
    return others.isEmpty() ||
           reportNotSaved(m_context.prompts, message(Message::OtherUsersWork) + '\n' + folder, others.join('\n'));
}

/// The projects of one folder have the Viewer's copy and the split files in common, as these do not bear their names.
bool ProjectDataManager::mayReplaceOthersFiles(const ProjectPaths& target, SaveMode mode) const {
    // Saving again in the same place and form replaces the project's own files and needs no
    // question.
    if (target == paths() && mode == saveMode())
        return true;
    QStringList names = takenSplitFolders(target, mode);
    // Within the project's own folder the Viewer's copy is not listed; it counts only when the
    // target is a different folder.
    if (target.folder() != paths().folder() && isStored(target.file(kViewerProjectFileName)))
        names.prepend(kViewerProjectFileName);
    const QString question =
        QObject::tr("The folder has another project. These files of it would be replaced:\n%1\nSave all the same?");
    // The question comes up when both hold: something would be replaced, and another project
    // stands beside the target.
    return names.isEmpty() || otherProjectsBeside(target).isEmpty() ||
           m_context.prompts.confirm(message(Message::Warning), question.arg(names.join('\n')), Answer::No);
}

bool ProjectDataManager::syncLayouts() {
    // Aligning the split files can fail, and that answer goes back to the writer; the layouts in
    // memory are brought in line without a result to check.
    if (saveMode() == SaveMode::Split && m_context.settings.editor.isMultiUser())
        return m_splitFiles.alignLayouts();
    m_context.document.syncLayouts();
    return true;
}

void ProjectDataManager::followImages(bool marksProject) {
    // Without the scene's lock there is nothing to write, and every editor works these values out for itself. Nor is it
    // an edit of the user's, for which another program's newer version of the project would have to go.
    const bool marks =
        marksProject && !m_joined && std::ranges::none_of(m_context.stored.files, &KnownFile::isOutdated);
    // The scenes follow their images in either case; marks merely decides whether that counts as a
    // change to save.
    for (Scene* scene : m_context.document.followImages()) {
        if (marks)
            scene->setProjectModified();
    }
    emit m_context.resourceBaseReread();
}

/// Takes the session and the project's settings along when a save has moved the project or made it one file again.
void ProjectDataManager::followSave(const ProjectPaths& former) {
    StoredProject& stored = m_context.stored;
    const bool moved = paths().folder() != former.folder();
    // There is nothing to take along when the folder is the same and no session ends.
    if (!moved && !(m_joined && saveMode() == SaveMode::OneFile))
        return;
    if (m_joined) {
        // The session is left where it was joined.
        const ProjectPaths target = std::exchange(stored.paths, former);
        const QByteArray text = stored.projectText;
        m_session.leave();
        stored.paths = target;
        stored.projectText = text;
        // A session that cannot be joined does not undo the save: the project stays open unjoined,
        // and the work mode below becomes SingleUser.
        setJoined(saveMode() == SaveMode::Split && m_session.join(target, m_context.document.nextId()));
    }
    EditorSettings& settings = m_context.settings;
    if (moved) {
        settings.readProjectOptions(getProjectFilePath());
        settings.icf.readEditorOptions(getProjectDir(), getProjectName());
    }
    settings.setWorkMode(m_joined ? WorkMode::MultiUser : WorkMode::SingleUser);
}

bool ProjectDataManager::saveViewerFiles(const ViewerStart& start) {
    const std::optional<ProjectFile> file = ProjectFile::read(getProjectFilePath(), m_context.prompts);
    if (!file)
        return false;
    // The Viewer refuses ids above the counter, which lags behind in the file while users share the project.
    file->settings().setAttribute("uid",
                                  std::max(file->settings().intAttribute("uid"), m_session.sharedNextId().value_or(0)));
    if (const Status ensured = ensureViewerXml(getProjectDir(), start, m_context.prompts); !ensured)
        return reportError(m_context.prompts, reasonOf(ensured));
    // Work done in the existing copy is kept first; if that fails, the new copy is not written.
    Status written = keepWorkInViewersCopy(paths(), m_context.prompts);
    if (written)
        written = saveExportViewerXml(m_context, *file->root, start, m_context.prompts);
    return succeeded(written, m_context.prompts, Message::ProjectFileNotCreated, paths().file(kViewerProjectFileName));
}

bool ProjectDataManager::saveDownloadables() {
    return resources().saveDownloadables(m_context.prompts, m_context.backups, m_context.backupPolicy());
}

bool ProjectDataManager::needsProjectName(const QString& path) {
    // baseName ends at the first dot, so "Project.xml" and "project.old.xml" both give true.
    return QFileInfo(path).baseName().toLower() == "project";
}

QString ProjectDataManager::saveModeText(SaveMode mode) {
    return mode == SaveMode::Split ? QObject::tr("Split project on screens and scenes")
                                   : QObject::tr("One project file");
}

QStringList ProjectDataManager::getLayoutNames() const {
    QStringList names;
    for (const auto& layout : m_context.document.layouts())
        names << layout->getName();
    return names;
}

QString ProjectDataManager::getCurrentLayoutName() const {
    const Layout* layout = m_context.document.currentLayout();
    return layout ? layout->getName() : QString();
}

// An unknown layout name gives an empty list.
QList<NamedId> ProjectDataManager::getDuplicateIds(const QString& layoutName) const {
    return m_context.stored.duplicateIds.value(layoutName);
}

QList<Scene*> ProjectDataManager::getLostScenes(const QString& layoutName) const {
    QList<Scene*> lost;
    if (const Layout* layout = m_context.document.layoutByName(layoutName)) {
        for (Scene* scene : layout->getScenes()) {
            // A scene without a parent screen counts as lost.
            if (scene->getParentScreens().isEmpty())
                lost << scene;
        }
    }
    // Another project of the folder may show them.
    if (!lost.isEmpty() && saveMode() == SaveMode::Split && hasNamesake(paths(), layoutName))
        lost.clear();
    return lost;
}

} // namespace tessarine::level
