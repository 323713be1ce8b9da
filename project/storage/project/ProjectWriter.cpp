/*
 * Saves a whole project in one run, either as one file per layout or split into a file per screen
 * and scene. execSaveProject goes through the checks and locks first, then writes the layouts, the
 * caller's other files and last the project file through one FileBatch, which is told to restore
 * them if a step fails. Work that depends on the outcome is queued in m_onSuccess and m_onFailure
 * during the writing and run afterwards. On success, finish also removes old files and makes
 * m_context.stored describe the new state. The queues, locks and held messages belong to a single
 * save.
 */
#include "project/storage/project/ProjectWriter.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/OtherComputers.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/VanishedFolder.h"
#include "common/formats/xml/XmlText.h"
#include "project/model/items/RepeatedIds.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/LayoutXml.h"
#include "project/storage/elements/ProjectXml.h"
#include "project/storage/multiuser/UnfinishedMoves.h"
#include "project/storage/project/OtherProjects.h"
#include "project/storage/project/ViewerFiles.h"

#include <QStorageInfo>

namespace tessarine::level {

namespace {

constexpr qint64 kMegabyte = 1024 * 1024;
constexpr qint64 kLittleFreeSpace = 50 * kMegabyte;

// Called while finish clears up, when the new project is already written, so a failure is logged
// and does not stop anything. The caller tries several suffixes for a layout, so a path with
// nothing stored is passed over.
void removeOrLog(const QString& path) {
    if (isStored(path) && !removeFile(path))
        writeLog(kFailureLogLevel, "ProjectDataManager can't remove file " + path);
}

/// For an item whose file is missing: somebody has taken the scene off its screens since this editor read them.
bool isDeletedByOtherUser(const ProjectPaths& paths, const Layout& layout, const Scene& scene) {
    // A screen whose file is missing or unchanged gives no sign of another user's work, so one
    // such parent is enough to have the scene written again.
    const auto isStale = [&](const Screen* screen) {
        const QString path = paths.splitFile(SplitKind::Screen, layout.getName(), screen->id());
        return isStored(path) && screen->fileVersion().isOutdated(path);
    };
    // A scene without a version has no known file of its own, so a missing file means that it is
    // new. For a scene on no screen at all, all_of is true, and it counts as deleted once its file
    // is gone.
    return scene.fileVersion().exists() && std::ranges::all_of(scene.getParentScreens(), isStale);
}

/// Deleting a screen changes the project file, which stops the save before it gets here.
bool isDeletedByOtherUser(const ProjectPaths&, const Layout&, const Screen&) {
    return false;
}

/// The split file of the layout that another user has written since this editor read it; else empty.
QString newerSplitFile(const ProjectPaths& paths, const Layout& layout) {
    // Takes screens as well as scenes and stops at the first newer file, since one is enough to
    // refuse the save. An item without a file is passed over.
    const auto newerFile = [&](SplitKind kind, const auto& items) {
        for (const auto* item : items) {
            const QString path = paths.splitFile(kind, layout.getName(), item->id());
            if (isStored(path) && item->fileVersion().isOutdated(path))
                return path;
        }
        return QString();
    };
    const QString screenFile = newerFile(SplitKind::Screen, layout.getScreens());
    return screenFile.isEmpty() ? newerFile(SplitKind::Scene, layout.getScenes()) : screenFile;
}

} // namespace

// m_updatesSplitFiles compares folders, not file names: saving a split project under a second name
// in its own folder is still an update, while going from one file per layout to split is not. The
// order of the members in the class matters here, because that flag is worked out from m_paths,
// and m_files is given both m_paths' base name and m_messages.
ProjectWriter::ProjectWriter(StorageContext& context, ProjectLocks& locks, const QString& path, SaveMode mode,
                             SaveOptions options)
    : m_context(context), m_locks(locks), m_paths(path), m_mode(mode), m_options(options),
      m_updatesSplitFiles(mode == SaveMode::Split && context.stored.saveMode == SaveMode::Split &&
                          m_paths.folder() == context.stored.paths.folder()),
      m_files(context, context.settings.editor.backupPolicy(m_paths.baseName()), m_messages) {}

bool ProjectWriter::execSaveProject(const std::function<bool()>& syncLayouts,
                                    const std::function<bool(FileBatch&)>& writeOtherFiles) {
    writeLog(kStepLogLevel, "ProjectDataManager::execSaveProject start");
    // The chain stops at the first refusal. Up to the point where writing starts, the checks
    // report straight to m_context.prompts, because these early returns do not pass m_messages on.
    // The project lock is taken before syncLayouts, so that the layouts are brought up to date
    // against a project file that other lock holders cannot change meanwhile.
    if (!checkBases() || !checkFreeSpace() || !checkLayoutNames() || !lockProjectFile() || !syncLayouts())
        return false;
    // These come after syncLayouts so that they see the document as it leaves it.
    if (!checkCorruptObjects() || !giveFoldersIds() || !lockUnsharedFiles())
        return false;

    // The project file comes last, so that it never names files that are not there yet.
    const std::unique_ptr<XmlElement> root = projectElement();
    // finish keeps these same bytes as stored.projectText, and the next save compares the file
    // with them in lockProjectFile to notice a change by somebody else.
    const QByteArray text = toProjectXml(*root);
    const bool saved = savedOrReported(keepWorkInViewersCopy(m_paths, m_messages), m_messages,
                                       Message::ProjectFileNotCreated, m_paths.projectFile()) &&
                       saveLayouts() && (!writeOtherFiles || writeOtherFiles(m_files)) &&
                       m_files.write(m_paths.projectFile(), text, kProjectFileMessages);
    if (saved) {
        finish(*root, text);
    } else {
        // The failure steps have to wait for restore(), as some of them read the version of the
        // file that is then on the disk.
        writeLog(kStepLogLevel, "save failed. restore project from bak file");
        m_files.restore();
        // What could not be put back must not look like somebody else's change.
        for (KnownFile& file : m_context.stored.files) {
            // A file for which the batch has no written version keeps the version it was known by.
            if (const FileVersion left = m_files.writtenVersion(file.path); left.exists())
                file.version = left;
        }
        for (const auto& step : m_onFailure)
            step();
    }
    // Locks go before messages: a prompt may stay open for long, and other users would have to
    // wait for it.
    m_saveLock.reset();
    m_heldLocks.clear();
    m_messages.passTo(m_context.prompts);
    writeLog(kStepLogLevel, "ProjectDataManager::execSaveProject end");
    return saved;
}

/// A copy elsewhere may not read all that the project reads where it is, and would not open.
bool ProjectWriter::checkBases() {
    const StoredProject& stored = m_context.stored;
    // In its own folder the project reaches its bases as before, so there is nothing to check.
    if (m_paths.folder() == stored.paths.folder())
        return true;
    for (const ResourceLocation& base : {stored.resources.resourceLocation, stored.resources.textLocation}) {
        if (!base.isSet())
            continue;
        if (const Status allowed = checkComputer(toPath(m_paths.folder()), toPath(base.folder)); !allowed)
            return reportNotSaved(m_context.prompts, reasonOf(allowed));
    }
    return true;
}

// Looks at the project's drive and, where backups go elsewhere, at the backup drive too. The first
// folder that is short of space decides the result, so one question covers both.
bool ProjectWriter::checkFreeSpace() {
    if (m_options.forExportProgram)
        return true;
    const EditorOptions& options = m_context.settings.editor;
    QStringList folders{m_paths.folder()};
    if (options.bakSaveMode != BackupMode::BesideFile)
        folders << (options.bakSaveMode == BackupMode::ChosenFolder ? options.bakSaveDir : QDir::tempPath());
    for (const QString& folder : folders) {
        // QStorageInfo gives -1 where it cannot tell, and the save then goes on without a
        // question. With 31,900,000 bytes free, which is below 50 * 1,048,576 = 52,428,800, the
        // user is asked about "30 MB", as the division drops the rest.
        if (const qint64 bytes = QStorageInfo(folder).bytesAvailable(); bytes >= 0 && bytes < kLittleFreeSpace) {
            const QString question = QObject::tr("Only %1 MB are free on the drive of\n%2\nSave all the same?");
            // This is a reference into the stored project, so a yes is remembered and later saves
            // do not ask again while space stays short. Once there is enough, the line after the
            // loop takes the consent back.
            bool& isAgreed = m_context.stored.savesWithLittleSpace;
            isAgreed = isAgreed || m_context.prompts.confirm(message(Message::Warning),
                                                             question.arg(QString::number(bytes / kMegabyte), folder));
            return isAgreed;
        }
    }
    m_context.stored.savesWithLittleSpace = false;
    return true;
}

// Gathers the corrupt objects of the whole document before it reports, so that the user gets one
// list and not one refusal after another.
bool ProjectWriter::checkCorruptObjects() {
    QStringList lines;
    for (const auto& layout : m_context.document.layouts()) {
        // The three texts go in with a single arg call, so a "%3" within a name is left as it is.
        // A line reads like "Cellar: Lamp (id=12)".
        for (const SceneObject* object : layout->objectsOfType(kErrorObjectType))
            lines << QString("%1: %2 (id=%3)").arg(layout->getName(), object->getName(), QString::number(object->id()));
    }
    return lines.isEmpty() || reportNotSaved(m_context.prompts, message(Message::CorruptObjects) + lines.join('\n'));
}

/// A layout's files are named after it, so two of one name would overwrite each other.
bool ProjectWriter::checkLayoutNames() {
    QStringList names;
    for (const auto& layout : m_context.document.layouts()) {
        const QString& name = layout->getName();
        // Case is ignored because some file systems take "Hall" and "hall" for the same file. A
        // slash would lead the path into another folder.
        if (!isPlainName(name) || names.contains(name, Qt::CaseInsensitive))
            return reportNotSaved(m_context.prompts, message(Message::LayoutFileNotCreated).arg(name),
                                  QObject::tr("Each layout needs a name of its own, without slashes."));
        names << name;
    }
    return true;
}

bool ProjectWriter::lockProjectFile() {
    const StoredProject& stored = m_context.stored;
    // Only a split project that is saved in place is shared in this way. A save to another path
    // leaves the original alone, and projects with one file per layout are left to
    // lockUnsharedFiles.
    if (stored.saveMode != SaveMode::Split || m_paths != stored.paths)
        return true;
    // The lock is stored in m_heldLocks so that it lasts beyond this method, until the writing or
    // restoring is over.
    if (!m_heldLocks.emplace_back(m_locks.lockProject()))
        return false;
    // Read only after the lock is held, or somebody could still write between the comparison and
    // the save. A project file that cannot be read is not held against the save.
    const Result<QByteArray> text = readFile(m_paths.projectFile());
    if (text && *text != stored.projectText)
        return reportNotSaved(m_context.prompts, message(Message::UnworkedChanges) + '\n' + m_paths.projectFile());
    removeLeftOverLayouts();
    // Leaving the split form writes each layout as a whole, so a newer screen or scene of another
    // user would be lost with the old files. One newer file therefore stops the save. A split save
    // goes on here, because saveSplitFile looks for conflicts item by item.
    return m_mode == SaveMode::Split || std::ranges::all_of(m_context.document.layouts(), [&](const auto& layout) {
               const QString newer = newerSplitFile(m_paths, *layout);
               return newer.isEmpty() ||
                      reportNotSaved(m_context.prompts, message(Message::UnworkedChanges) + '\n' + newer);
           });
}

/// Nobody else has to wait while the user thinks, so this comes after all other questions.
bool ProjectWriter::lockUnsharedFiles() {
    StoredProject& stored = m_context.stored;
    // After a split save the list of files is empty, see writtenUnsharedFiles, so this lock
    // concerns projects with one file per layout that are saved in place.
    if (m_paths != stored.paths || stored.files.empty())
        return true;
    if (!savedOrReported(checkNotVanished(m_paths.folder()), m_context.prompts, Message::ProjectFileNotCreated,
                         m_paths.projectFile()))
        return false;
    const QString question =
        QObject::tr("Another program has changed the project's files.\nReplace that version by yours?");
    // During an export nobody is asked, and the answer to replacing another program's version is
    // no.
    m_saveLock = lockForSaving(stored.files, [&] {
        return !m_options.forExportProgram &&
               m_context.prompts.confirm(message(Message::Warning), question, Answer::No);
    });
    // The batch works with this lock and the known files, so m_saveLock has to live until writing
    // and restoring are done.
    if (m_saveLock)
        m_files.keepTo(*m_saveLock, stored.files);
    return m_saveLock != nullptr;
}

/// A deletion or an addition that was cut short leaves the files of a layout that the project file does not name. A new
/// layout of that name would take them for somebody's work.
void ProjectWriter::removeLeftOverLayouts() {
    if (!m_updatesSplitFiles)
        return;
    // lockProjectFile has just compared this text with the file, so the names in it are those that
    // the shared project has now.
    const std::unique_ptr<XmlElement> root = parseXml(m_context.stored.projectText);
    const std::vector<XmlElement*> known = root->ensureChild("layouts").children("layout");
    for (const auto& layout : m_context.document.layouts()) {
        const auto isThis = [&](const XmlElement* entry) {
            return entry->attribute(kNameProperty) == layout->getName();
        };
        // A layout that is in the document but not in the project file has not been saved yet, so
        // split files under its name are not its own. This has to run before the first layout is
        // written, or it would remove new work.
        if (std::ranges::none_of(known, isThis))
            removeLayoutFiles(layout->getName(), SaveMode::Split);
    }
}

/// Users who share a project find a folder's row by its id.
bool ProjectWriter::giveFoldersIds() {
    // A negative id means that the folder has none yet. If createID gives a negative one too, the
    // save ends here, before anything is written.
    for (ProjectFolder* folder : m_context.document.folderTree().folders()) {
        if (m_mode != SaveMode::Split || folder->id() >= 0)
            continue;
        folder->setId(m_context.document.context().createID());
        if (folder->id() < 0)
            return false;
    }
    return true;
}

bool ProjectWriter::saveLayouts() {
    writeLog(kDetailLogLevel, "ProjectDataManager::saveLayouts start");
    QList<Scene*> scenes;
    // In the one-file form the scenes of all layouts are gathered. In the split form just the
    // changed ones are, as an update leaves the existing file of an unchanged scene alone.
    for (const auto& layout : m_context.document.layouts())
        std::ranges::copy_if(layout->getScenes(), std::back_inserter(scenes),
                             [this](const Scene* scene) { return m_mode != SaveMode::Split || scene->isChanged(); });
    noteLinks(m_context.document, scenes);
    return std::ranges::all_of(m_context.document.layouts(), [&](const auto& layout) {
        writeLog(kDetailLogLevel, "ProjectDataManager::createBakFile start");
        writeLog(kDetailLogLevel, "ProjectDataManager::saveLayout start");
        return m_mode == SaveMode::Split ? saveLayoutSplit(*layout) : saveLayoutType0(*layout);
    });
}

// A split layout has no file of its own, so the project file and the layout itself get an empty
// name for it.
QString ProjectWriter::layoutFileName(const Layout& layout) const {
    return m_mode == SaveMode::Split ? QString() : m_paths.layoutFileName(layout.getName());
}

bool ProjectWriter::saveLayoutType0(const Layout& layout) {
    const ProjectDocument& document = m_context.document;
    // The JSON is written after the project file has succeeded, and a failure is just logged,
    // because the XML holds the work. The step keeps a reference to the layout, which is sound as
    // long as it runs within this same save.
    m_onSuccess.emplace_back([&, path = m_paths.file(m_paths.layoutFileName(layout.getName(), "json"))] {
        const auto saveJson = [&](const TextSink& sink) { saveLayoutJson(sink, document, layout, m_writeOptions); };
        if (!writeFile(path, saveJson, Durability::Derived))
            writeLog(kFailureLogLevel, "Saver::closeJSON can't open file " + path);
    });
    const auto saveXml = [&](const TextSink& sink) { saveLayoutXml(sink, document, layout, m_writeOptions); };
    return m_files.write(m_paths.file(layoutFileName(layout)), saveXml, kLayoutFileMessages);
}

bool ProjectWriter::saveLayoutSplit(const Layout& layout) {
    // Both folders are made before any item is written, so a layout without screens or scenes has
    // them too.
    for (const SplitKind kind : {SplitKind::Screen, SplitKind::Scene}) {
        const QString folder = m_paths.splitFolder(kind, layout.getName());
        if (!savedOrReported(makeFolder(folder), m_messages, Message::LayoutFileNotCreated, folder))
            return false;
    }
    // Files from an earlier time in this form would come back as lost scenes.
    if (!m_updatesSplitFiles && QFileInfo::exists(m_paths.projectFile()))
        m_onSuccess.emplace_back([this, &layout] { removeLeftOverScenes(layout); });

    // A changed scene that holds such an options object makes the derived lists of all screens in
    // this layout outdated, not just those of the screens that show it.
    bool sharedImagesChanged = false;
    for (const SceneObject* options : layout.objectsOfType(xml::kOptionsType))
        sharedImagesChanged |= options->holdingScene()->isChanged();

    // Scenes first, so that no screen file names a scene that has no file.
    return std::ranges::all_of(layout.getScenes(),
                               [&](Scene* scene) { return saveSplitFile(SplitKind::Scene, layout, *scene, false); }) &&
           std::ranges::all_of(layout.getScreens(), [&](Screen* screen) {
               // The scenes written a moment ago still count as changed here, because the
               // document's modified state is not reset until finish. Clearing it earlier would
               // leave the lists in the screen files old.
               const bool outdated = sharedImagesChanged || std::ranges::any_of(screen->getScenes(), &Scene::isChanged);
               return saveSplitFile(SplitKind::Screen, layout, *screen, outdated);
           });
}

// Decides whether the file of one screen or scene is written. True also means that the file was
// rightly left alone, as with an unchanged item or one that a colleague has deleted; false stops
// the whole save. Outside an update of the same split project, exists stays false even if a file
// lies there, so the item is written without regard to that file.
template <typename Item>
bool ProjectWriter::saveSplitFile(SplitKind kind, const Layout& layout, Item& item, bool listsOutdated) {
    const QString path = m_paths.splitFile(kind, layout.getName(), item.id());
    const bool exists = m_updatesSplitFiles && isStored(path);
    // The lists that are derived from a screen's scenes are not worth another user's work on that screen. Few items get
    // as far as to have their files looked at.
    if (exists && !item.isChanged() &&
        (!listsOutdated || item.fileVersion().seemsOutdated(path) ||
         m_locks.lockState(kind, layout, item.id()) == LockState::OtherUser))
        return true;
    // This holds for a changed scene too: its edits are not written if its file is gone and each
    // of its screens has a newer file. A screen gets the overload that answers false, and is
    // written again.
    if (!exists && m_updatesSplitFiles && isDeletedByOtherUser(m_paths, layout, item))
        return true;
    // A colleague has put it there since, and has the newer version.
    if (exists && !item.fileVersion().exists())
        return true;
    // The text is made before a lock is asked for, so an item whose file already says the same
    // needs none. An unreadable file compares as empty and so goes on to the lock.
    const QByteArray text = splitFileText(item, m_writeOptions);
    if (exists) {
        if (readFile(path).valueOr({}) == text)
            return true;
        if (!m_heldLocks.emplace_back(m_locks.lockItem(kind, layout, item.id())))
            return false;
        // The version is looked at under the lock, when no other lock holder can change the file
        // any more. If only the derived lists were to be renewed, this save gives way to the newer
        // file; if the user has changed the item itself, it is a conflict and stops the save.
        if (item.fileVersion().isOutdated(path)) {
            if (!item.isChanged())
                return true;
            // The next refresh takes it in, also where the file's time does not tell yet.
            item.setFileVersion(FileVersion::unknown());
            return reportNotSaved(m_messages, message(Message::UnworkedChanges) + '\n' + path);
        }
    }
    // Outside an update, exists is false without telling whether a file is there, so such an item
    // is not treated as new and goes through write.
    const bool isNew = m_updatesSplitFiles && !exists;
    if (!(isNew ? m_files.writeCopy(path, text, splitFileMessages(kind))
                : m_files.write(path, text, splitFileMessages(kind))))
        return false;
    const FileVersion version = m_files.writtenVersion(path);
    if (!version.exists())
        return true;
    // The version waits for success, or the item would claim a file that has been restored. The
    // failure step calls FileVersion::of when it runs, after the restoring, and so gets the
    // version that is then on the disk; an item that had no file goes back to an empty version and
    // counts as new again.
    m_onSuccess.emplace_back([&item, version] { item.setFileVersion(version); });
    // A file that cannot be put back must not pass for another user's work at the next save.
    if (m_updatesSplitFiles)
        m_onFailure.emplace_back(
            [&item, path, exists] { item.setFileVersion(exists ? FileVersion::of(path) : FileVersion()); });
    return true;
}

std::unique_ptr<XmlElement> ProjectWriter::projectElement() const {
    ProjectDocument& document = m_context.document;
    // Starting from the stored text keeps elements and attributes that this method does not write.
    // Text that cannot be parsed gives an empty project element.
    std::unique_ptr<XmlElement> root = parseXml(m_context.stored.projectText);
    if (!root)
        root = std::make_unique<XmlElement>("project");

    XmlElement& settings = root->ensureChild("settings");
    // The larger number wins, so that ids are not handed out twice: with 120 in the document and
    // 150 in the stored text, 150 is written.
    settings.setAttribute("uid", std::max(document.nextId(), settings.intAttribute("uid")));
    settings.setAttribute("type", static_cast<int>(m_mode));
    // An index below zero is written as 0.
    settings.setAttribute("lay", std::max(0, document.currentLayoutIndex()));
    if (!m_options.forExportProgram) {
        settings.setAttribute("setsVer", document.context().sets().loadedSetsVersion());
        settings.setAttribute("editorVer", editorSetsVersion());
        settings.removeAttribute(kViewersCopyMark);
    }
    const ProjectResources& resources = m_context.stored.resources;
    for (const auto& [tag, location] :
         {std::pair{"resource", resources.resourceLocation}, {"string_resource", resources.textLocation}}) {
        // A colleague may have chosen a texts base since this editor opened the project without one.
        if (location.isSet())
            writeLocation(settings.ensureChild(tag), location.baseName, location.relativeFolder(m_paths.folder()));
    }

    XmlElement& layouts = root->ensureChild("layouts");
    // The old entries go and are written anew in the document's order, so a deleted or renamed
    // layout leaves none behind.
    layouts.removeChildren("layout");
    for (const auto& layout : document.layouts()) {
        XmlElement& entry = layouts.append("layout");
        entry.setAttribute(xml::kId, layout->id());
        writeLayoutEntry(entry, *layout, layoutFileName(*layout));
        if (m_mode != SaveMode::Split)
            continue;
        // As the old entry is gone, children that this editor does not know are put back from the
        // layout. Without this, a split save would drop them.
        writeProfiles(*layout, entry);
        for (const auto& unknown : layout->unknownXml().children)
            entry.append(unknown->clone());
    }
    if (const Layout* current = document.currentLayout())
        document.folderTree().matchScreens(current->getScreenIds());
    saveFolders(document.folderTree(), root->ensureChild("folders"));
    return root;
}

// What fails from here on is logged or told and does not undo the save. The order counts: the
// queued steps come first, old files are removed while m_context.stored still describes the former
// project, and then it is overwritten.
void ProjectWriter::finish(const XmlElement& root, const QByteArray& text) {
    ProjectDocument& document = m_context.document;
    StoredProject& stored = m_context.stored;
    for (const auto& step : m_onSuccess)
        step();
    // Moves between the files that were here before say nothing of these.
    for (const int id :
         m_mode == SaveMode::Split && !m_updatesSplitFiles ? UnfinishedMoves::formerHolders(m_paths) : QList<int>())
        UnfinishedMoves(m_paths, id).clear();
    // After a save to another path the original project keeps its files, so removal is limited to
    // a save in place.
    const bool removeOld = m_options.removeOld && m_paths == stored.paths;
    for (const QString& name : removeOld ? document.deletedLayoutNames() : QStringList()) {
        // A layout that was renamed to this name has just written these files.
        if (document.layoutByName(name))
            continue;
        // The backup comes first, while the files are still there. Both forms are removed, since
        // the layout may have left files of either.
        backUpLayout(name);
        removeLayoutFiles(name, SaveMode::OneFile);
        removeLayoutFiles(name, SaveMode::Split);
    }
    for (const auto& layout : document.layouts()) {
        if (m_mode == SaveMode::Split)
            removeFilesOfRemovedItems(*layout);
        // Must follow removeFilesOfRemovedItems, which takes its ids from these lists.
        layout->clearRemoved();
        layout->setFileName(layoutFileName(*layout));
        // After a change from one file to split, this removes the layout's xml, json and screens
        // files; the other way round, its two split folders.
        if (removeOld && m_mode != stored.saveMode)
            removeLayoutFiles(layout->getName(), stored.saveMode);
    }
    document.clearDeletedLayoutNames();
    if (m_paths != stored.paths)
        stored.name = m_paths.baseName();
    stored.paths = m_paths;
    stored.saveMode = m_mode;
    stored.projectText = text;
    // The next save takes these versions as its starting point for noticing changes by other
    // programs.
    stored.files = writtenUnsharedFiles();
    document.resetModified();

    const ViewerStart exportStart{.project = m_paths.projectFile(), .encoding = "Windows-1251"};
    const Status copied =
        saveExportViewerXml(m_context, root, m_options.forExportProgram ? exportStart : ViewerStart(), m_messages);
    if (!copied)
        writeLog(kFailureLogLevel, reasonOf(copied));
}

// A split project gets an empty list, because there each item carries its own version. Otherwise
// it is the project file and one XML file per layout, so three layouts give four entries; the JSON
// files are not watched.
std::vector<KnownFile> ProjectWriter::writtenUnsharedFiles() const {
    if (m_mode == SaveMode::Split)
        return {};
    std::vector<KnownFile> files;
    const auto add = [&](const QString& path) { files.push_back({path, m_files.writtenVersion(path)}); };
    add(m_paths.projectFile());
    for (const auto& layout : m_context.document.layouts())
        add(m_paths.file(layoutFileName(*layout)));
    return files;
}

void ProjectWriter::removeLeftOverScenes(const Layout& layout) {
    // Another project in the folder with a layout of this name uses the same split folder, and the
    // scenes unknown here may be its own.
    if (hasNamesake(m_paths, layout.getName()))
        return;
    const QDir folder(m_paths.splitFolder(SplitKind::Scene, layout.getName()));
    for (const QFileInfo& file : folder.entryInfoList({"*.scene"}, QDir::Files)) {
        // "17.scene" gives 17 and goes if the layout has no such scene. A name that is no number
        // gives 0, and as the removal builds its path from the id, "notes.scene" itself stays.
        if (const int id = file.completeBaseName().toInt(); !layout.getSceneById(id))
            removeSplitFile(SplitKind::Scene, layout, id);
    }
}

void ProjectWriter::removeFilesOfRemovedItems(const Layout& layout) {
    // Without its file, another project that has the screen too would no longer open.
    if (!layout.removedScreens().isEmpty() && !hasNamesake(m_paths, layout.getName())) {
        for (const int id : layout.removedScreens())
            removeSplitFile(SplitKind::Screen, layout, id);
    }
    if (layout.removedScenes().isEmpty())
        return;
    // A colleague may have put them on a screen.
    const ScenesOnDisk scenes(m_paths, layout.getName());
    // The scenes on disk are looked up after the removed screens have lost their files, so those
    // screens no longer keep a scene alive.
    for (const int id : layout.removedScenes()) {
        if (!scenes.areShown(id))
            removeSplitFile(SplitKind::Scene, layout, id);
    }
}

/// Keeps a backup of it.
void ProjectWriter::removeSplitFile(SplitKind kind, const Layout& layout, int id) {
    const QString path = m_paths.splitFile(kind, layout.getName(), id);
    const Message notDeleted = kind == SplitKind::Screen ? Message::ScreenFileNotDeleted : Message::SceneFileNotDeleted;
    // The file is removed only if its backup was made. Otherwise it stays, and the user is told
    // once the locks are gone.
    if (isStored(path) && !(m_context.backups.createBakFile(path, m_context.backupPolicy()) && removeFile(path)))
        reportError(m_messages, message(notDeleted).arg(path));
}

/// For one that goes, with all that it alone has.
void ProjectWriter::backUpLayout(const QString& name) {
    if (!isPlainName(name))
        return;
    BackupPolicy policy = m_context.backupPolicy();
    // The lambda holds the policy by reference, so the change of mode further down applies to the
    // split files but not to the layout's XML file. A failed backup is logged and does not keep
    // the layout from being removed.
    const auto backUp = [&](const QString& path) {
        if (const Result<QString> backup = m_context.backups.createBakFile(path, policy); !backup)
            writeLog(kFailureLogLevel, reasonOf(backup));
    };
    backUp(m_paths.file(m_paths.layoutFileName(name)));
    // removeLayoutFiles leaves the split folders alone in this case too, so they need no backup.
    if (hasNamesake(m_paths, name))
        return;
    // Beside its file, a backup would go with the folder.
    if (policy.mode == BackupMode::BesideFile)
        policy.mode = BackupMode::TemporaryFolder;
    for (const SplitKind kind : {SplitKind::Screen, SplitKind::Scene}) {
        const QDir folder(m_paths.splitFolder(kind, name));
        for (const QString& file : folder.entryList({"*." + ProjectPaths::wordFor(kind)}, QDir::Files))
            backUp(folder.filePath(file));
    }
}

void ProjectWriter::removeLayoutFiles(const QString& layoutName, SaveMode mode) {
    // A name with a slash would lead out of the project's folder, and here files are deleted.
    if (!isPlainName(layoutName))
        return;
    if (mode == SaveMode::OneFile) {
        for (const char* suffix : {"xml", "json", "screens"})
            removeOrLog(m_paths.file(m_paths.layoutFileName(layoutName, suffix)));
        return;
    }
    // The split folders go as a whole, so they must not be shared with another project that has a
    // layout of this name.
    if (hasNamesake(m_paths, layoutName))
        return;
    for (const SplitKind kind : {SplitKind::Screen, SplitKind::Scene}) {
        if (const QString folder = m_paths.splitFolder(kind, layoutName); !removeFolder(folder))
            writeLog(kFailureLogLevel, "ProjectDataManager can't remove file " + folder);
    }
}

} // namespace tessarine::level
