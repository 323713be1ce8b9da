/*
 * Turns a layout's stored elements into live stages and screens, and later adds or drops single
 * scenes as screens change. A full load first gathers the elements, from one layout file or from a
 * file for each screen, adds the scene files where the storage calls for them, and only then hands
 * them to SceneBuilder. Both the full load and the later check of a screen find a scene through
 * readScene. Objects, navigation and the error list belong to the shared Player.
 */
#include "viewer/app/loading/SceneStore.h"

#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/scene/SceneBuilder.h"

#include "common/files/Paths.h"

#include <set>

namespace tessarine::viewer {

using Storage = ProjectFile::Storage;

const ProjectFile::Layout& SceneStore::layout() const {
    return m_player.project.layouts[static_cast<std::size_t>(m_player.layoutIndex)];
}

Status SceneStore::loadLayout() {
    Engine& engine = m_player.engine;
    const Storage storage = m_player.project.storage;
    logMessage("\n\n\n  GViewer::loadLayout(%s, %s)\n\n\n", layout().file.c_str(), layout().name.c_str());
    // The old objects go before anything is read, so a failure further down does not bring the
    // previous layout back.
    engine.objects.reset(m_player.project.objectCount);
    engine.navigation = {};

    Result<Elements> elements = storage == Storage::ScreenFiles ? readScreenFiles() : readLayoutFile();
    if (!elements)
        return elements.failure();
    // SplitOnDemand is left out: its list of stages stays empty here, and checkScreenScenes reads
    // the scenes later.
    if (storage == Storage::Split || storage == Storage::ScreenFiles) {
        if (Status read = readSceneFiles(*elements); !read)
            return read;
    }
    SceneBuilder builder(engine, m_player.errors);
    for (const GDataPtr& stage : elements->stages)
        builder.createStage(stage, layout().file);
    for (const GDataPtr& screen : elements->screens)
        builder.createScreen(screen, layout().file);
    if (engine.navigation.screenIds.empty())
        return Failure{"loadLayout> there are no screens at all!!!"};
    return {};
}

// Only OneFile must hold both lists, each with at least one item. Otherwise just the screens are
// taken, and loadLayout refuses a layout that ends up without any.
Result<SceneStore::Elements> SceneStore::readLayoutFile() {
    const std::string& file = layout().file;
    const auto missing = [&](const std::string& tag) { return Failure{"no tag <" + tag + "> in file " + file}; };
    GData root;
    if (const LoadResult loaded = root.load(pathFromUtf8(file)); !loaded) {
        addFileErrors(m_player.errors, "loadLayout", "file " + file, loaded);
        return Failure{"parse file " + file};
    }
    if (m_player.project.storage != Storage::OneFile) {
        if (root.tag() != "screens")
            return missing("screens");
        return Elements{root.findGroup("scr")};
    }
    if (root.tag() != "layout")
        return missing("layout");
    for (const auto& [list, item] : {std::pair<std::string, std::string>{"stages", "stg"}, {"screens", "scr"}}) {
        if (!root.findChild(list))
            return missing("layout->" + list);
        if (!root.findChild(list)->findChild(item))
            return missing("layout->" + list + "->" + item);
    }
    return Elements{root.getGroupAt("screens.scr"), root.getGroupAt("stages.stg")};
}

Result<SceneStore::Elements> SceneStore::readScreenFiles() {
    const ProjectFile& project = m_player.project;
    if (project.screenIds.empty())
        return Failure{"GViewer::loadLayout ERROR screens not found!"};
    Elements elements;
    for (const int id : project.screenIds) {
        // rootDir has to end with its separator: "data/", layout "hd" and id 7 give
        // "data/screens_hd/7.screen".
        const std::string path =
            formatText("%sscreens_%s/%d.screen", project.rootDir.c_str(), layout().name.c_str(), id);
        // The element joins the list before it is loaded, so an unreadable file is reported,
        // leaves an empty element and does not stop the rest.
        if (const LoadResult loaded =
                elements.screens.emplace_back(std::make_shared<GData>())->load(pathFromUtf8(path));
            !loaded)
            addFileErrors(m_player.errors, "loadLayout", "file " + path, loaded);
    }
    return elements;
}

Status SceneStore::readSceneFiles(Elements& elements) {
    std::set<int> seen;
    for (const GDataPtr& screen : elements.screens) {
        for (const GDataPtr& stage : screen->findGroup("stg")) {
            const int id = stage->getInt("id", kNoId);
            // Screens may share a stage, which is read once: screens with 5, 6 and 6, 7 lead to
            // reading 5, 6 and 7.
            if (!seen.insert(id).second)
                continue;
            const SceneFile scene = readScene(id, false);
            if (!scene.root)
                return Failure{"parse file " + scene.path};
            elements.stages.push_back(scene.root);
        }
    }
    return {};
}

// A layout's own scene file goes before the shared one: for id 12 of layout "hd",
// scenes_hd/12.scene and then scenes/12.scene. The path returned is that of the last file tried.
SceneStore::SceneFile SceneStore::readScene(int id, bool onDemand) {
    const char* root = m_player.project.rootDir.c_str();
    const auto scene = std::make_shared<GData>();
    const std::string own = formatText("%sscenes_%s/%d.scene", root, layout().name.c_str(), id);
    logMessage("\nGViewer::loadLayout loading scene = %s", own.c_str());
    const LoadResult first = scene->load(pathFromUtf8(own));
    if (first) {
        logMessage("%s - Ok \n", onDemand ? "\nGViewer::checkScreenScenes" : "");
        return {scene, own};
    }
    // A missing own file just leads to the shared one; only a file that is there and cannot be
    // read is logged as an error.
    if (fileExists(pathFromUtf8(own)))
        logError("GViewer::loadLayout cannot read %s: %s", own.c_str(), first.error.c_str());
    const std::string shared = formatText("%sscenes/%d.scene", root, id);
    logMessage("%s - Failed. loading %s instead \n", onDemand ? "\nGViewer::checkScreenScenes:" : "", shared.c_str());
    const LoadResult second = scene->load(pathFromUtf8(shared));
    if (!second)
        addFileErrors(m_player.errors, onDemand ? "checkScreenScenes" : "loadLayout", "file " + shared, second);
    return {second ? scene : nullptr, shared};
}

void SceneStore::checkScreenScenes(const GScreen& screen) {
    if (m_player.project.storage == Storage::OneFile)
        return;
    const ObjectTable& objects = m_player.engine.objects;
    for (const int id : screen.stageIds()) {
        if (!objects.isSceneId(id) || objects.at(id))
            continue;
        const SceneFile scene = readScene(id, true);
        // One unreadable scene ends the check, and the missing ones after it are not tried in this
        // call.
        if (!scene.root)
            return;
        scene.root->setValueInt("id", id);
        SceneBuilder(m_player.engine, m_player.errors).createStage(scene.root, scene.path);
    }
}

void SceneStore::unloadScreenScenes(const GScreen& left, const GScreen& next) {
    if (m_player.project.storage != Storage::SplitOnDemand || &left == &next || left.isGlobal())
        return;
    Engine& engine = m_player.engine;
    // With 3 and 4 on the next screen and 9 on a global one, a left screen with stages 3, 5 and 9
    // loses only 5.
    std::set<int> needed;
    for (const int id : engine.navigation.screenIds) {
        const GScreen* screen = engine.getObject<GScreen>(id);
        if (screen && (screen == &next || screen->isGlobal()))
            std::ranges::copy(screen->stageIds(), std::inserter(needed, needed.end()));
    }
    // The loop walks a copy, since destroying a child may change the list it came from.
    for (GObject* child : std::vector(left.children())) {
        if (child->getType() == TypeCode::Stage && !needed.contains(child->id()))
            child->destroy();
    }
}

} // namespace tessarine::viewer
