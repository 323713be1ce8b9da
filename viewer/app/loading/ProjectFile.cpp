#include "viewer/app/loading/ProjectFile.h"

#include "viewer/base/FileExists.h"
#include "viewer/base/Text.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/OtherComputers.h"
#include "common/files/Paths.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultHighestId = 9999;
/// Leaves room for the ids of clones.
constexpr int kHighestPossibleId = 1 << 30;

void collectScreens(const GData& folder, std::vector<int>& ids) {
    for (const GDataPtr& child : folder.children()) {
        if (child->tag() == "scr")
            ids.push_back(child->getInt("id", -1));
        else
            collectScreens(*child, ids);
    }
}

/// The name of a base's files leads to no other folder.
std::string baseNameOf(const GData& base) {
    const std::string name = withForwardSlashes(base.getStr("base_name"));
    return name.substr(name.rfind('/') + 1);
}

/// What lies on another drive of Windows than the project, or on a share, is named by its whole path.
std::string placeOf(const ProjectFile& project, const GData& named) {
    const std::string path = withForwardSlashes(named.getStr("path"));
    const std::filesystem::path place = pathFromUtf8(path);
    // The standard library takes a share for a folder of this disk.
    const bool isOnShare = std::filesystem::path::preferred_separator == '\\' && path.starts_with("//");
    if (isOnShare || (place.has_root_name() && place.has_root_directory()))
        return path;
    const std::filesystem::path root = project.rootDir.empty() ? "." : pathFromUtf8(project.rootDir);
    // Windows goes by the names alone, though a link or a second drive letter may have led to the project.
    if (path.starts_with("..") && checkComputer(root, root / place) && !exists(statusAt(root / place)))
        return pathToUtf8(resolvedPath(root) / place);
    return project.rootDir + path;
}

bool holdsBase(const ProjectFile& project, const GData& resource) {
    return fileExists(pathFromUtf8(placeOf(project, resource) + '/' + baseNameOf(resource) + ".vova"));
}

void readPaths(ProjectFile& project, const GData& resource, const GData* texts) {
    project.imagesDir = placeOf(project, resource) + (resource.getStr("path").empty() ? "" : "/");
    project.resourceBaseFile = baseNameOf(resource) + ".vova";
    project.textsDir = project.rootDir;
    if (!texts)
        return;
    const std::string name = baseNameOf(*texts) + ".xml";
    project.textsDir = placeOf(project, *texts);
    if (texts->has("path") && !project.textsDir.ends_with('/') && !fileExists(pathFromUtf8(project.textsDir + name)))
        project.textsDir += '/';
    project.textsFile = project.textsDir + name;
}

/// The geometry of the models lies beside the resource base, which a project may share with others, unless the project
/// names another place. Games made by hand may have it beside the project file.
std::string findDatabase(const ProjectFile& project, const GData* database) {
    std::vector<std::string> folders;
    if (database && database->has("path"))
        folders.push_back(placeOf(project, *database) + '/');
    if (project.imagesDir != project.rootDir)
        folders.push_back(project.imagesDir + "../");
    const auto found = std::ranges::find_if(
        folders, [](const std::string& folder) { return fileExists(pathFromUtf8(folder + "viewer.db")); });
    return found != folders.end() ? *found : project.rootDir;
}

/// An exported build holds only the JSON mirror of a layout.
std::string layoutFile(const std::string& named) {
    const std::filesystem::path mirror = pathFromUtf8(named).replace_extension(".json");
    return !fileExists(pathFromUtf8(named)) && fileExists(mirror) ? pathToUtf8(mirror) : named;
}

} // namespace

void addFileErrors(std::vector<std::string>& errors, const std::string& operation, const std::string& what,
                   const LoadResult& result) {
    errors.push_back(operation + "> cannot open " + what);
    errors.push_back(operation + "> error :" + result.error);
    errors.push_back(operation + "> in line " + result.line);
}

Result<ProjectFile> ProjectFile::load(const std::string& fileName, std::vector<std::string>& errors) {
    const auto failure = [&](const char* what) { return Failure{what + (" in file " + fileName)}; };
    GData root;
    if (const LoadResult loaded = root.load(pathFromUtf8(fileName)); !loaded) {
        addFileErrors(errors, "loadProject", fileName, loaded);
        return Failure{"parse sepr file " + fileName};
    }
    if (root.tag() != "project") {
        errors.push_back("loadProject> no tag <project> in file " + fileName + " name=" + root.tag());
        return failure("no tag <project>");
    }
    const GData* settings = root.findChild("settings");
    const GData* layouts = root.findChild("layouts");
    if (!settings || !layouts)
        return failure(settings ? "no tag <layouts>" : "no tag <settings>");
    const GData* resource = settings->findChild("resource");
    if (!resource)
        return failure("no tag <settings -> resource>");
    if (!resource->findAttr("path") || !resource->findAttr("base_name"))
        return failure(R"(no params: "path" or "base_name")");

    ProjectFile project;
    project.rootDir = fileName.substr(0, fileName.rfind('/') + 1);
    project.objectCount = std::clamp(settings->getInt("uid", kDefaultHighestId), -1, kHighestPossibleId) + 1;
    const int type = settings->getInt("type");
    project.storage =
        type > static_cast<int>(Storage::ScreenFiles) ? Storage::Split : static_cast<Storage>(std::max(type, 0));
    for (const char* tag : {"resource", "own_resource", "string_resource", "viewer_db"}) {
        const GData* place = settings->findChild(tag);
        const std::string folder = place ? placeOf(project, *place) : "";
        if (const Status allowed = checkComputer(pathFromUtf8(project.rootDir), pathFromUtf8(folder)); !allowed)
            return allowed.failure();
    }
    // Exported atlases lie beside the project, and a copy of it comes without them.
    const GData* own = holdsBase(project, *resource) ? nullptr : settings->findChild("own_resource");
    readPaths(project, own ? *own : *resource, settings->findChild("string_resource"));
    project.databaseDir = findDatabase(project, own ? nullptr : settings->findChild("viewer_db"));
    // They may lie outside the game's folder, and links there may lead anywhere.
    for (const std::string& folder : {project.rootDir, project.imagesDir})
        confineNamedFolder(pathFromUtf8(folder));
    for (const std::string& folder : {project.textsDir, project.databaseDir})
        confineNamedFiles(pathFromUtf8(folder));
    // The path of the texts may end in the beginning of their file's name.
    if (!project.textsFile.empty())
        confineNamedFiles(pathFromUtf8(project.textsFile).parent_path());
    const std::filesystem::path gameFolder = project.rootDir.empty() ? "." : pathFromUtf8(project.rootDir);
    for (const GDataPtr& layout : layouts->findGroup("layout")) {
        if (!layout->findAttr("file") || !layout->findAttr("nm"))
            return failure("no params: file or nm in tag <layout> ");
        const std::string file = layout->getStr("file");
        // A split project has none.
        if (!isPlainName(layout->getStr("nm")) || (!file.empty() && !containedPath(gameFolder, file)))
            return failure("a layout that lies outside the game");
        project.layouts.push_back({layout->getStr("nm"),
                                   layoutFile(project.rootDir + withForwardSlashes(file)),
                                   {layout->getFloat("w"), layout->getFloat("h")}});
    }
    if (project.layouts.empty())
        return failure("no tags <layout>");
    if (const GData* folders = root.findChild("folders"))
        collectScreens(*folders, project.screenIds);
    return project;
}

} // namespace tessarine::viewer
