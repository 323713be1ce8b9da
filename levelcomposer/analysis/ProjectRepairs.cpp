/*
 * Mends two things in a project: scenes that are on no screen, and text colours of six digits.
 * `askLostScenes` finds the scenes, asks the user and hands them to `saveLostScenes`, which links
 * them to an error screen, or to `deleteLostScenes`. Other users may change a shared project
 * meanwhile, so news is taken in first, and whether a scene is lost is asked again right before it
 * is touched. `restoreTextColours` is independent of this and covers all layouts.
 */
#include "levelcomposer/analysis/ProjectRepairs.h"

#include "levelcomposer/tree/core/TreeEditor.h"

#include <QCoreApplication>

namespace tessarine::level {
namespace {

constexpr int kRgbDigits = 6;

// The beginning of the name decides, so a screen with something added to the name serves as well.
// The first in tree order wins. There must be a current layout.
Screen* findErrorScreen(const ProjectDocument& document) {
    for (Screen* screen : document.screensInTreeOrder(*document.currentLayout())) {
        if (screen->getName().startsWith(kErrorScreenName))
            return screen;
    }
    return nullptr;
}

/// Null when it cannot be made.
Screen* ensureErrorScreen(Project& project) {
    ProjectDocument& document = project.document();
    if (Screen* screen = findErrorScreen(document))
        return screen;
    TreeTransaction transaction(project);
    if (!transaction.lockProject())
        return nullptr;
    // With the lock came the screens that other users have made meanwhile.
    if (Screen* screen = findErrorScreen(document))
        return screen;
    // A negative id means that none was to be had.
    if (const int id = document.context().createID(); id >= 0) {
        DetachedScreen screen{std::make_unique<Screen>(*document.currentLayout(), id, kErrorScreenName)};
        TreeEditor(project).addItem(DetachedItem::of(std::move(screen)), {project.layoutModelIndex(), Placement::Into});
    }
    // Looked up again because the screen was moved into the tree; this also gives null when the
    // adding failed.
    return findErrorScreen(document);
}

// A null scene, as a `QPointer` gives for one that was destroyed, is not lost, so the callers pass
// over it.
bool isLost(const Scene* scene) {
    return scene && scene->getParentScreens().isEmpty();
}

/// A colleague who adds a scene writes its file first, and holds the lock of its screen or of the project file until
/// that names it.
bool mayBeComing(const Project& project) {
    ProjectDataManager& storage = project.storage();
    const QString screens = storage.paths().splitFolder(SplitKind::Screen, storage.getCurrentLayoutName());
    return project.isMultiUser() && !(storage.locks().heldByOthers(screens).isEmpty() &&
                                      storage.locks().heldByOthers(storage.getProjectDir()).isEmpty());
}

/// Somebody may have put a lost scene on a screen since. False when that cannot be told.
bool takeInNews(const Project& project) {
    return !project.isMultiUser() || project.storage().refresher().updateProject();
}

bool restoreColoursOf(SceneObject& object) {
    if (object.type() != QLatin1String("text") && object.type() != QLatin1String("table"))
        return false;
    bool changed = false;
    for (int index = 0; index < object.properties().size(); ++index) {
        // A copy, since the list is written to while the pair is still in use.
        const Property pair = object.properties()[index];
        // The length is what marks a colour as not yet done: "336699" becomes "FF336699", which
        // has eight characters and is left alone on a second run.
        if ((pair.id == QLatin1String("fc1") || pair.id == QLatin1String("fc2")) && pair.value.size() == kRgbDigits) {
            object.setUsedPropertyValue(index, "FF" + pair.value);
            object.setProjectModified();
            changed = true;
        }
    }
    return changed;
}

} // namespace

LostScenes lostScenesOf(Project& project) {
    LostScenes scenes;
    for (Scene* scene : project.storage().getLostScenes(project.storage().getCurrentLayoutName()))
        scenes << scene;
    return scenes;
}

void saveLostScenes(Project& project, const LostScenes& scenes) {
    if (!project.acceptsCommands() || !takeInNews(project))
        return;
    const Project::Command command(project);
    // Undoing the adding of a scene would delete it.
    const LogHistoryManager::Pause pause(project.history());
    const QPointer<Screen> screen = ensureErrorScreen(project);
    for (const QPointer<Scene>& scene : scenes) {
        // The index is asked for anew each time, because adding a scene changes the model and a
        // `QModelIndex` must not be kept across that. Without an error screen the scenes stay
        // lost.
        if (screen && isLost(scene))
            TreeEditor(project).addItem(DetachedItem::link(*scene),
                                        {project.treeModel().indexForOwner(screen), Placement::Into});
    }
}

void deleteLostScenes(Project& project, const LostScenes& scenes) {
    if (!project.acceptsCommands() || !takeInNews(project))
        return;
    Layout& layout = *project.document().currentLayout();
    for (const QPointer<Scene>& scene : scenes) {
        // One transaction for each scene, so one that cannot be locked does not keep the others
        // from being deleted.
        TreeTransaction transaction(project);
        // Asked after both locks, because news may come in with a lock. The first check also
        // guards `*scene` against a null pointer.
        if (!transaction.lockProject() || !isLost(scene) || !transaction.lockScene(layout, *scene) || !isLost(scene))
            continue;
        std::unique_ptr<Scene> removed = layout.removeScene(*scene);
        // The scene is kept alive until its file is deleted. If that fails, it goes back into the
        // layout, which is then not marked as modified.
        if (project.isMultiUser() && !project.storage().splitFiles().execDeleteLostScene(removed->id()))
            layout.addScene(std::move(removed));
        else
            project.document().setModified();
    }
}

void askLostScenes(Project& project) {
    if (lostScenesOf(project).isEmpty() || mayBeComing(project) || !takeInNews(project))
        return;
    // Made afresh, as the update may have brought some of the scenes onto a screen.
    const LostScenes lost = lostScenesOf(project);
    if (lost.isEmpty())
        return;
    const Answer answer = project.prompts().ask(
        {.text = QCoreApplication::translate("LostScenes", "There are number of lost scenes in the project."),
         .answers = Answer::Save | Answer::Discard | Answer::Cancel,
         .preferred = Answer::Cancel,
         .informativeText = QCoreApplication::translate(
             "LostScenes", "Do you want to add them to ERROR_SCREEN(Save) or Delete them(Discard)?")});
    const Prompt confirmation{.text = QCoreApplication::translate("LostScenes", "Do you want to continue?"),
                              .answers = Answer::Ok | Answer::Cancel};
    // Both saving and deleting need this second consent; cancelling the first question skips it.
    if (answer == Answer::Cancel || project.prompts().ask(confirmation) != Answer::Ok)
        return;
    if (answer == Answer::Save)
        saveLostScenes(project, lost);
    else
        deleteLostScenes(project, lost);
}

bool restoreTextColours(Project& project) {
    const Project::Command command(project);
    bool changed = false;
    for (const auto& layout : project.document().layouts()) {
        // The history belongs to the current layout.
        std::optional<LogHistoryManager::Pause> pause;
        if (layout.get() != project.document().currentLayout())
            pause.emplace(project.history());
        // The call has to stand on the left: with `changed` first, `||` would skip all objects
        // after the first one that changed.
        for (SceneObject* object : layout->allObjects())
            changed = restoreColoursOf(*object) || changed;
    }
    return changed;
}

} // namespace tessarine::level
