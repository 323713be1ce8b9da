/*
 * Finds the files that objects name in their properties, and copies them between projects,
 * compares them or lists them for the game. visitFiles() is the common core: it walks an object
 * and its children and hands each file to a callback as a folder and a name. The folder is either
 * empty or "/script", so callers can append it to a project's path as it is. gameFilesOf() adds
 * what no object names: settings, fonts, all scripts on disk and the levels from configuration
 * files.
 */
#include "project/storage/project/ObjectFiles.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/SameContent.h"
#include "project/model/Messages.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/settings/AppIcfOptions.h"
#include "project/storage/project/LevelConfigs.h"
#include "project/storage/project/ViewerFiles.h"

#include <QDir>

#include <set>

namespace tessarine::level {

namespace {

constexpr char kScriptFolder[] = "/script";

QStringList existingFiles(const QString& folder, const QStringList& names) {
    QStringList existing;
    std::ranges::copy_if(names, std::back_inserter(existing),
                         [&](const QString& name) { return QFileInfo::exists(folder + '/' + name); });
    return existing;
}

// The names are candidates, and only those that exist are returned. projectDir has to be set
// before fontFiles() is asked, as nothing else tells the options which project is meant.
QStringList settingsFiles(const QString& folder) {
    QStringList names{"app.icf"};
    for (const char* name : kOptionalGameFiles)
        names << name;
    AppIcfOptions settings;
    settings.projectDir = folder;
    for (const QString& font : settings.fontFiles())
        names << "res/" + font;
    return existingFiles(folder, names);
}

/// Each link is followed once, as it may lead back. One that leads out of the project counts as a file, which then
/// cannot be opened: behind it may lie a whole disk.
void addFilesWithin(const QString& folder, std::set<std::filesystem::path>& followed, QStringList& files) {
    for (const QFileInfo& entry : QDir(folder).entryInfoList(QDir::Files | QDir::Dirs | QDir::NoDotAndDotDot)) {
        const std::filesystem::path path = toPath(entry.filePath());
        // isDir() follows links and is true for a link to a folder as well, so the entry's own
        // kind has to tell the two apart.
        const bool isFolderLink = entry.isDir() && entryKind(path) != EntryKind::Folder;
        if (!entry.isDir() || (isFolderLink && isLedOutside(path)))
            files << entry.filePath();
        else if (!isFolderLink || followed.insert(comparablePath(resolvedPath(path))).second)
            addFilesWithin(entry.filePath(), followed, files);
    }
}

/// A script may load others, which no object names.
QStringList scriptsIn(const QString& folder) {
    const QString scripts = folder + kScriptFolder;
    // A script folder that itself leads out of the project is not searched but returned as a
    // single name.
    if (isLedOutside(toPath(scripts)))
        return {scripts};
    std::set<std::filesystem::path> followed;
    QStringList files;
    addFilesWithin(scripts, followed, files);
    return files;
}

/// As the game finds it, whichever slashes its maker has typed.
QString plainName(QString name) {
    return QDir::cleanPath(name.replace('\\', '/'));
}

/// Visits the folder within the project, and the name there, of each file that the object and its children name.
template <typename Visit>
void visitFiles(const SceneObject& object, const Visit& visit) {
    walkValues(object, false, [&](const WalkedValue& walked) {
        // A script's value has neither folder nor ending: "door" is visited as "/script" and
        // "door.lua". A HidCfg value may name several files, and each gets a visit of its own.
        if (walked.def.code == PropertyTypeCode::Script)
            visit(kScriptFolder, walked.value + ".lua");
        else if (namesFile(walked))
            visit(QString(), walked.value);
        else if (walked.def.code == PropertyTypeCode::HidCfg)
            std::ranges::for_each(configFilesIn(walked.value), [&](const QString& name) { visit(QString(), name); });
    });
    for (const auto& child : object.childObjects())
        visitFiles(*child, visit);
}

} // namespace

Status copyProjectFile(const QString& name, const QString& toFolder, const QString& fromFolder, IfExists ifExists) {
    const std::optional<QString> source = containedPath(fromFolder, name);
    const std::optional<QString> target = containedPath(toFolder, name);
    const QString notCopied = message(Message::FileNotCopied).arg(fromFolder + '/' + name, toFolder + '/' + name);
    // Both ends are checked, since a name such as "../a.json" would read outside one folder and
    // write outside the other.
    if (!source || !target)
        return failure(notCopied);
    // With Skip, a target that exists counts as success, even if the source is missing. Source and
    // target can also be the same file, which must not be replaced by itself.
    if (QFileInfo::exists(*target) && (ifExists == IfExists::Skip || QFileInfo(*source) == QFileInfo(*target)))
        return {};
    Status copied = makeFolder(QFileInfo(*target).path());
    if (copied)
        copied = copyFile(*source, *target, ifExists, Durability::Derived);
    return copied ? copied : failure(notCopied + '\n' + reasonOf(copied));
}

QStringList copyObjectFiles(const SceneObject& object, const QString& toFolder, const QString& fromFolder,
                            IfExists ifExists, const NameCheck& mayCopy) {
    QStringList failures;
    visitFiles(object, [&](const QString& folder, const QString& name) {
        // Only scripts come with a folder. They pass without asking mayCopy, and an empty mayCopy
        // lets everything pass. A failure is noted and the walk goes on, so one bad name does not
        // keep back the other files.
        const bool isScript = !folder.isEmpty();
        if (mayCopy && !isScript && !mayCopy(name))
            failures << message(Message::FileNotCopied).arg(fromFolder + '/' + name, toFolder + '/' + name) +
                            "\nObjects do not bring files of this kind into a project.";
        else if (const Status copied = copyProjectFile(name, toFolder + folder, fromFolder + folder, ifExists); !copied)
            failures << reasonOf(copied);
    });
    return failures;
}

QStringList differingObjectFiles(const SceneObject& object, const QString& toFolder, const QString& fromFolder) {
    QStringList names;
    visitFiles(object, [&](const QString& folder, const QString& name) {
        // mid(1) takes off the leading slash: "/script/door.lua" becomes "script/door.lua", and
        // "/a.json" becomes "a.json".
        if (haveOtherContent(toFolder + folder, fromFolder + folder, name))
            names << (folder + '/' + name).mid(1);
    });
    return names;
}

// False does not mean that the files are the same: it is also the answer when one is missing or
// its name leads out of a folder.
bool haveOtherContent(const QString& toFolder, const QString& fromFolder, const QString& name) {
    const std::optional<QString> source = containedPath(fromFolder, name);
    const std::optional<QString> target = containedPath(toFolder, name);
    return source && target && QFileInfo::exists(*source) && QFileInfo::exists(*target) &&
           !haveSameContent(*source, *target);
}

QStringList gameFilesOf(const ProjectDocument::Layouts& layouts, const QString& folder) {
    QStringList names = settingsFiles(folder);
    // Cuts off the folder and the slash after it, so `folder` must not end in a slash. With
    // "C:/p", "C:/p/script/a.lua" becomes "script/a.lua".
    for (const QString& script : scriptsIn(folder))
        names << script.mid(folder.size() + 1);
    for (const auto& layout : layouts) {
        for (const Scene* scene : layout->getScenes()) {
            visitFiles(*scene, [&](const QString& subFolder, const QString& name) {
                names << plainName((subFolder + '/' + name).mid(1));
            });
        }
        for (const LevelEntry& level : readLevelConfigs(folder, layout->getScreens()))
            names << plainName(level.file);
    }
    names.removeDuplicates();
    return names;
}

} // namespace tessarine::level
