/*
 * Handles what surrounds a save to another path: the game files that go along, and the files of a
 * project that is replaced there. The constructor makes the decisions and may ask the user; it
 * sorts names into those to copy, those missing and those replaced. copyGameFiles then works
 * through the caller's FileBatch, so the copies share its restoring. removeReplaced belongs after
 * a successful save, because it deletes the old project's files and takes the form of the new one
 * from m_context.stored.
 */
#include "project/storage/project/SaveElsewhere.h"

#include "common/files/LinkGuard.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/Places.h"
#include "common/files/qt/SameContent.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/multiuser/SharedSession.h"
#include "project/storage/project/ObjectFiles.h"
#include "project/storage/project/OtherProjects.h"
#include "project/storage/project/ProjectReader.h"

#include <QDir>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr char kDeviceSettings[] = "viewer.xml";
constexpr std::array kLayoutSuffixes{"xml", "json", "screens"};
constexpr std::array kSplitKinds{SplitKind::Screen, SplitKind::Scene};

} // namespace

SaveElsewhere::SaveElsewhere(StorageContext& context, const ProjectPaths& target)
    : m_context(context), m_source(context.stored.paths), m_target(target) {
    const QString folder = m_target.folder();
    const bool replaces = isStored(m_target.projectFile());
    // In its own folder the game goes on with the scripts and levels that are there, whatever its project file was
    // called: it may have been the Viewer's copy.
    const bool ownsFolder = replaces && folder != m_source.folder() && otherProjectsBeside(m_target).isEmpty();
    // Without ownsFolder, just the files named after the replaced project's layouts are listed,
    // since the others may belong to a neighbouring project.
    if (replaces)
        findReplaced(ownsFolder);
    // In the same folder the game files are in place already, so there is nothing to copy or to
    // miss.
    if (folder == m_source.folder())
        return;

    // A copy may lie among the scripts, and is no part of the game.
    const bool isInside = isWithinFolder(m_source.folder(), folder);
    // If the target lies inside the source folder, files within the target are passed over, or the
    // project would take an earlier copy of itself along.
    for (const QString& name : gameFilesOf(m_context.document.layouts(), m_source.folder())) {
        if (!isInside || !isWithinFolder(folder, m_source.file(name)))
            m_gameFiles << name;
    }
    // The target's own device settings are kept unless its folder goes over to this project as a
    // whole.
    if (isStored(m_source.file(kDeviceSettings)) && (ownsFolder || !isStored(m_target.file(kDeviceSettings))))
        m_gameFiles << kDeviceSettings;
    QStringList differing;
    // A name that leads out of the folder or has no file counts as missing. A file that is reached
    // through a link to the outside is neither copied nor reported.
    for (const QString& name : std::as_const(m_gameFiles)) {
        const std::optional<QString> file = containedPath(m_source.folder(), name);
        if (!file || !QFileInfo(*file).isFile())
            m_missing << name;
        else if (!isLedOutside(toPath(*file)))
            m_copied << name;
        if (haveOtherContent(folder, m_source.folder(), name))
            differing << name;
    }
    const QString question = QObject::tr("The folder has other files with these names. Replace them?\n%1");
    if (ownsFolder || differing.isEmpty() ||
        m_context.prompts.confirm(message(Message::Warning), question.arg(differing.join('\n')), Answer::No))
        return;
    // After a no, these files are not copied but stay in m_gameFiles, so removeReplaced still
    // spares the versions that are there.
    for (const QString& name : differing)
        m_copied.removeAll(name);
}

/// The files of a folder with several projects may be any of theirs, but for those that bear this one's name.
void SaveElsewhere::findReplaced(bool ownsFolder) {
    // What is wrong with the project that goes is no longer of interest.
    NoPrompts prompts;
    SilentProgress progress;
    // If the project file cannot be read, no layout names are known, and an owned folder is still
    // searched for game files with an empty list of layouts.
    const std::optional<ProjectFile> file = ProjectFile::read(m_target.projectFile(), prompts);
    if (file) {
        for (const XmlElement* entry : file->layouts().children("layout"))
            noteReplacedLayout(entry->attribute(kNameProperty), ownsFolder);
    }
    if (!ownsFolder)
        return;
    const std::optional<LoadedProject> project = file ? ProjectReader(m_context.document.context(), progress, prompts)
                                                            .read(*file, m_context.settings.editor.languageCode())
                                                      : std::nullopt;
    // Files within the replaced project's resource base are left out of the removal. Without a
    // base the string is empty, and that test is skipped.
    const QString bases = project ? project->stored.resources.resourceLocation.folder : QString();
    const ProjectDocument::Layouts none;
    for (const QString& name : gameFilesOf(project ? project->layouts : none, m_target.folder())) {
        // Beside the scripts, somebody may keep notes.
        const bool isNote = name.startsWith("script/") && !name.endsWith(".lua");
        if (!isNote && (bases.isEmpty() || !isWithinFolder(bases, m_target.file(name))))
            noteReplaced(name);
    }
    noteReplaced(kIdFileName);
}

// The three one-file names bear the layout's name and are listed in either case. Split files are
// listed only in an owned folder, because a neighbour's layout of the same name would use the same
// one.
void SaveElsewhere::noteReplacedLayout(const QString& layoutName, bool ownsFolder) {
    if (!isPlainName(layoutName))
        return;
    for (const char* suffix : kLayoutSuffixes)
        noteReplaced(m_target.layoutFileName(layoutName, suffix));
    for (const SplitKind kind : kSplitKinds) {
        const QDir folder(m_target.splitFolder(kind, layoutName));
        for (const QString& name :
             ownsFolder ? folder.entryList({"*." + ProjectPaths::wordFor(kind)}, QDir::Files) : QStringList())
            noteReplaced(folder.dirName() + '/' + name);
    }
}

// The last gate before a name can be deleted: it must stay within the target folder, be an
// existing file, not be reached through a link to the outside, and not belong to the source
// project.
void SaveElsewhere::noteReplaced(const QString& name) {
    const std::optional<QString> path = containedPath(m_target.folder(), name);
    // The project that is being saved may lie in a folder of the other.
    const bool isSource = path && m_source.folder() != m_target.folder() && isWithinFolder(m_source.folder(), *path);
    if (path && !isSource && QFileInfo(*path).isFile() && !isLedOutside(toPath(*path)))
        m_replaced << name;
}

bool SaveElsewhere::copyGameFiles(FileBatch& files) const {
    constexpr FileMessages kMessages{Message::NamedFileNotOpen, Message::NamedFileNotOpen, Message::NamedFileNotOpen};
    // Files with the same content are not copied again, and the first copy that fails ends the
    // work with false.
    return std::ranges::all_of(m_copied, [&](const QString& name) {
        const QString target = m_target.file(name);
        // A missing file counts as an empty one there.
        return (QFileInfo::exists(target) && haveSameContent(m_source.file(name), target)) ||
               files.copy(m_source.file(name), target, kMessages);
    });
}

std::set<std::filesystem::path> SaveElsewhere::filesOfNewProject() const {
    std::set<std::filesystem::path> files;
    // Real places are compared, not spellings, so one file reached by two paths is still
    // recognised as the new project's.
    const auto add = [&](const QString& path) { files.insert(realPlaceOf(path)); };
    for (const QString& name : m_gameFiles)
        add(m_target.file(name));
    for (const auto& layout : m_context.document.layouts()) {
        // The stored form decides which paths count. With one file per layout, two layouts give
        // six paths, whether or not the files exist.
        if (m_context.stored.saveMode == SaveMode::OneFile) {
            for (const char* suffix : kLayoutSuffixes)
                add(m_target.file(m_target.layoutFileName(layout->getName(), suffix)));
            continue;
        }
        for (const int id : layout->getScreenIds())
            add(m_target.splitFile(SplitKind::Screen, layout->getName(), id));
        for (const Scene* scene : layout->getScenes())
            add(m_target.splitFile(SplitKind::Scene, layout->getName(), scene->id()));
    }
    return files;
}

void SaveElsewhere::removeReplaced() {
    const std::set<std::filesystem::path> kept = filesOfNewProject();
    const BackupPolicy policy = m_context.backupPolicy();
    QStringList left;
    QStringList folders;
    for (const QString& name : std::as_const(m_replaced)) {
        const QString path = m_target.file(name);
        if (kept.contains(realPlaceOf(path)))
            continue;
        // A file whose backup fails is not removed but listed for the user. Folders are noted only
        // below the target folder, so the target folder itself is not put up for removal.
        if (!m_context.backups.createBakFile(path, policy, m_context.clock.now()) || !removeFile(path))
            left << name;
        else if (const QString folder = QFileInfo(path).path(); folder != m_target.folder())
            folders << folder;
    }
    // Several files may have come from one folder, which needs to be tried once, and only after
    // its files are gone.
    folders.removeDuplicates();
    for (const QString& folder : std::as_const(folders))
        std::ignore = removeEmptyFolders(folder);
    if (!left.isEmpty())
        m_context.prompts.warn(
            message(Message::Warning),
            QObject::tr("These files of the replaced project could not be removed:\n%1").arg(left.join('\n')));
}

// Nothing is reported after a save within the same folder, because the constructor returns before
// it looks for missing files.
void SaveElsewhere::reportMissing() const {
    if (!m_missing.isEmpty())
        m_context.prompts.warn(
            message(Message::Warning),
            QObject::tr("The project names files that it does not have:\n%1").arg(m_missing.join('\n')));
}

} // namespace tessarine::level
