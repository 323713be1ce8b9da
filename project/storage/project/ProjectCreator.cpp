/*
 * Builds a new project's folder from nothing: a resource base, made or copied, then a text base,
 * the project with its layouts, and the game's settings. createProjectFiles() runs these steps in
 * order, because the text base refers to the resource base and the saved project needs both.
 * Helpers report their own failures and return nothing or false. From the moment the folder is
 * there, a guard removes it again unless the whole sequence succeeds.
 */
#include "project/storage/project/ProjectCreator.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/Questions.h"
#include "common/environment/XmlDocuments.h"
#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/Entries.h"
#include "common/formats/sqlite/Database.h"
#include "project/settings/AppIcfOptions.h"
#include "project/settings/IniFile.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ProjectXml.h"
#include "project/storage/project/ProjectWriter.h"

#include <QScopeGuard>

namespace tessarine::level {

namespace {

// Used for the first id in a new document and for the file counter of a new resource base.
constexpr int kFirstId = 1;
constexpr char kRuleOfProjectNames[] = R"(A project's name cannot hold / or \.)";

bool writeNewFile(const QString& path, const XmlElement& root, Message notCreated, Prompts& prompts) {
    return succeeded(writeFile(path, toProjectXml(root)), prompts, notCreated, path);
}

// `made` carries the first obstacle along: the folder is created only if the name has passed both
// checks, and a single message reports either kind of failure.
std::optional<ResourceLocation> createResourceBase(const QString& folder, const QString& baseName, Prompts& prompts) {
    const ResourceLocation location{folder + '/' + baseName, baseName};
    Status made = isPortableName(baseName) ? Status() : failure(kNameRule);
    if (isVersionControl(baseName))
        made = failure(QObject::tr("\"%1\" cannot be the name of a resource base.").arg(baseName));
    if (made)
        made = makeFolder(location.folder);
    XmlElement root("resources");
    root.setAttribute("max_int_id", 0);
    // The Viewer refuses a base without a file list, and a game may be run before AssetComposer has saved one.
    root.setAttribute("max_int_fid", kFirstId);
    for (const char* section : {"images", "animations", "sounds", "videos", "files"})
        root.append(section);
    // The folder has to exist before files go into it. A failure in between leaves what is already
    // written to the caller's guard.
    if (!succeeded(made, prompts, Message::BaseFolderNotCreated) ||
        !createResourceProjectFile(folder, baseName, prompts) ||
        !writeNewFile(location.filePath(kResourceBaseSuffix), root, Message::ResourceVovaNotCreated, prompts))
        return std::nullopt;
    return location;
}

std::optional<ResourceLocation> copyResourceBase(const QString& folder, const QString& resourceProjectFile,
                                                 Prompts& prompts) {
    // It may be a stranger's, and hold links to any file of this machine.
    confineNamedFolder(toPath(QFileInfo(resourceProjectFile).absolutePath()));
    // The links are confined before this, the first read from that folder.
    const auto root = openXmlDocument(resourceProjectFile, prompts);
    if (!root)
        return std::nullopt;
    // Only the first base is looked at. If the element is missing, ensureChild() adds an empty
    // one, and the next check reports the missing name.
    const QString baseName = root->ensureChild("bases").ensureChild("base").attribute("nm");
    if (baseName.isEmpty()) {
        reportMissingPart(prompts, resourceProjectFile, "nm");
        return std::nullopt;
    }
    // The name comes out of the file and is joined to both the source and the target folder below,
    // so one that is not plain could lead out of them.
    if (!isPlainName(baseName) || isVersionControl(baseName)) {
        reportInvalidFile(prompts, resourceProjectFile,
                          QObject::tr("\"%1\" cannot be the name of a resource base.").arg(baseName));
        return std::nullopt;
    }

    const QFileInfo source(resourceProjectFile);
    // Copies one entry under the same name into the new project. A failure goes into the log as
    // well as to the user.
    const auto copied = [&](const QString& name, bool isFolder) {
        const QString from = source.absolutePath() + '/' + name;
        const QString to = folder + '/' + name;
        const Status outcome = isFolder ? copyFolder(from, to) : copyFile(from, to);
        const QString text = message(Message::ResourceProjectNotCopied).arg(from, to);
        if (!outcome)
            writeLog(kFailureLogLevel, "ProjectDataManager " + text);
        return outcome || reportError(prompts, text, reasonOf(outcome));
    };
    // The geometry of a base's 3D models lies beside it.
    const QString models = source.absolutePath() + "/viewer.db";
    const bool hasModels = QFileInfo::exists(models);
    // Not used by name, but the hold on the database lasts as long as this variable. It therefore
    // has to be taken before the copies and live until they are done.
    const Result<sql::Database> held = sql::holdForCopy(toPath(models));
    // Stops at the first failure. The models are optional and are left out if the source has none.
    if (!copied(source.fileName(), false) || !copied(baseName, true) || (hasModels && !copied("viewer.db", false)))
        return std::nullopt;
    return ResourceLocation{folder + '/' + baseName, baseName};
}

bool createTextBase(const ProjectResources& resources, Prompts& prompts) {
    XmlElement root("p");
    root.setAttribute("iid", 0);
    // Relative to the text base's folder, so the link stays right when the whole project is moved.
    // Both locations in `resources` must be set before this is called.
    root.setAttribute("rfile", QDir(resources.textLocation.folder).relativeFilePath(resources.resourceBaseFile()));
    XmlElement& folders = root.append("ds");
    folders.setAttribute("rfile", QString());
    folders.append("d").setAttribute("n", "Untitled");
    root.append("ts");
    root.append("cts").setAttribute("ntId", 0);
    return writeNewFile(resources.textBaseFile(), root, Message::TextFileNotCreated, prompts);
}

/// What tells the game's window and its saved games from those of others, and the size that it plays in.
void writeGameSettings(const QString& folder, const NewProject& project) {
    AppIcfOptions options;
    options.projectDir = folder;
    // Comes before the IniFile is opened on the same app.icf, so that the values below are added
    // to the file that this ensures.
    options.ensureProjectIcf();
    IniFile file(folder + "/app.icf");
    // "My New Game" gives the AppTitle "MyNewGame", while the window's title keeps its spaces.
    file.setValue("Game", "AppTitle", QString(project.name).remove(' '));
    file.setValue("Game", "WinTitle", project.name);
    // Without the file a game takes the size of a tablet.
    if (!project.layouts.empty()) {
        // With several layouts, the first one decides the size.
        file.setInt("S3E", "WinWidth", project.layouts.front().layoutType.w);
        file.setInt("S3E", "WinHeight", project.layouts.front().layoutType.h);
    }
    // Only logged: the project is already saved by now and is not given up for its settings.
    if (const Status saved = file.save(); !saved)
        writeLog(kFailureLogLevel, "ProjectDataManager " + reasonOf(saved));
}

} // namespace

// The layout belongs to the caller and is in no document until it is added to one.
std::unique_ptr<Layout> createLayout(ModelContext& context, const LayoutChoice& choice) {
    const LayoutVariant variant{choice.layoutType.id, choice.marketType.id, choice.distributionType.id,
                                choice.layoutType.w, choice.layoutType.h};
    return std::make_unique<Layout>(context, choice.name(), variant);
}

// The file's name is fixed, so a folder holds one resource project. copyResourceBase() reads the
// base's name back from the same "nm".
bool createResourceProjectFile(const QString& folder, const QString& baseName, Prompts& prompts) {
    XmlElement root("project");
    XmlElement& options = root.append("options");
    options.setAttribute("h_pivot", 1);
    options.setAttribute("v_pivot", 1);
    root.append("bases").append("base").setAttribute("nm", baseName);
    return writeNewFile(folder + "/project.resproj", root, Message::ResourceProjectNotCreated, prompts);
}

// Returns the path of the new project file, or nothing once the user has been told why.
std::optional<QString> createProjectFiles(const StorageContext& context, const NewProject& project) {
    Prompts& prompts = context.prompts;
    const QString folder = project.folder();
    // An empty folder is accepted. Refusing any other also ensures that the guard below can only
    // remove what this call has put there.
    if (QFileInfo::exists(folder) && !QDir(folder).isEmpty()) {
        reportError(prompts, message(Message::ProjectFolderExists).arg(folder));
        return std::nullopt;
    }
    // A slash in the name would create folders within folders, so makeFolder() is not even tried
    // then.
    const bool isPath = project.name.contains('/') || project.name.contains('\\');
    if (!succeeded(isPath ? failure(kRuleOfProjectNames) : makeFolder(folder), prompts,
                   Message::ProjectFolderNotCreated))
        return std::nullopt;
    // Set only after the folder has passed the checks above, so a refused folder keeps its
    // content. Every return from here to dismiss() removes the new one.
    auto cleanUp = qScopeGuard([&] { removeNewProject(folder); });
    // An empty base name means that an existing resource project is to be copied.
    const std::optional<ResourceLocation> base = project.baseName.isEmpty()
                                                     ? copyResourceBase(folder, project.resourceProjectFile, prompts)
                                                     : createResourceBase(folder, project.baseName, prompts);
    if (!base)
        return std::nullopt;

    // A document of its own, which borrows only the sets of the open one, so the open project is
    // left as it is.
    ProjectDocument document(context.document.context().sets(), prompts);
    document.setNextId(kFirstId);
    for (const LayoutChoice& choice : project.layouts)
        document.addLayout(createLayout(document.context(), choice));
    StorageContext created(document, context.settings, context.clock);
    // Both locations have to be filled in before createTextBase(), which works out its path and
    // its link from them.
    created.stored.resources.resourceLocation = *base;
    created.stored.resources.textLocation = {folder, "text"};

    // Declared after the guard and therefore destroyed before it, so the locks are gone when a
    // failed project's folder is removed.
    ProjectLocks locks(created);
    // The file may be named differently from the project, as portableName() adapts the name for
    // the disk. The folder and the window's title use the name in their own way.
    const QString path = folder + '/' + portableName(project.name) + '.' + kProjectSuffix;
    const SaveMode mode = context.settings.editor.isMultiUser() ? SaveMode::Split : SaveMode::OneFile;
    if (!createTextBase(created.stored.resources, prompts) ||
        !ProjectWriter(created, locks, path, mode, {}).execSaveProject([] { return true; }))
        return std::nullopt;
    writeGameSettings(folder, project);
    // From here on the project stays, whatever became of its settings.
    cleanUp.dismiss();
    return path;
}

// Empties the folder entry by entry before removing the folder itself. An entry that cannot be
// removed does not stop the others, and no failure is reported.
void removeNewProject(const QString& folder) {
    for (const QString& name : QDir(folder).entryList(QDir::AllEntries | QDir::NoDotAndDotDot))
        std::ignore = removeFolder(folder + '/' + name);
    removeEntry(toPath(folder));
}

} // namespace tessarine::level
