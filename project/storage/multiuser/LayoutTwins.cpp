/*
 * Finds the copies of one scene or screen in all layouts, picks the one that the others should
 * take after, and brings the others in line with it. Unsaved changes outrank saved files, and the
 * current layout wins between two unsaved copies. The lead is chosen first and then passed to
 * `follow`, which reports whether another layout had to change.
 */
#include "project/storage/multiuser/LayoutTwins.h"

#include "common/formats/xml/XmlText.h"
#include "project/storage/project/ProjectFile.h"

namespace tessarine::level {

template <typename Item>
std::vector<Twin<Item>> LayoutTwins::twinsOf(int id) const {
    std::vector<Twin<Item>> twins;
    for (const auto& layout : m_context.document.layouts()) {
        Twin<Item> twin{layout.get()};
        if constexpr (std::is_same_v<Item, Scene>)
            twin.item = layout->getSceneById(id);
        else
            twin.item = layout->getScreenById(id);
        if (twin.item)
            twins.push_back(twin);
    }
    return twins;
}

// The lowest rank leads, and among equals the first layout of the document. If the current
// layout's copy is saved (2) and another's is unsaved (1), the other leads; if both are saved,
// their order decides. Without any copy, the result is an empty twin.
template <typename Item>
Twin<Item> LayoutTwins::leadOf(int id) const {
    const std::vector<Twin<Item>> twins = twinsOf<Item>(id);
    const auto rankOf = [this](const Twin<Item>& twin) {
        const bool isCurrent = twin.layout == m_context.document.currentLayout();
        // Switching "Synchronised" changes the copies of all layouts.
        if (isUnsaved(twin))
            return isCurrent ? 0 : 1;
        // One without a file belongs to a layout or an item that is just being added.
        if (twin.item->fileVersion().exists())
            return 2;
        return isCurrent ? 3 : 4;
    };
    const auto lead = std::ranges::min_element(twins, {}, rankOf);
    return lead == twins.end() ? Twin<Item>() : *lead;
}

// The templates are defined in this source file, so the kinds that other sources use have to be
// instantiated here.
template std::vector<Twin<Scene>> LayoutTwins::twinsOf(int) const;
template std::vector<Twin<Screen>> LayoutTwins::twinsOf(int) const;
template Twin<Scene> LayoutTwins::leadOf(int) const;
template Twin<Screen> LayoutTwins::leadOf(int) const;

bool LayoutTwins::isUnsaved(const Twin<Scene>& scene) const {
    return scene.item->isChanged() && scene.item->fileVersion().exists();
}

bool LayoutTwins::isUnsaved(const Twin<Screen>& screen) const {
    if (!screen.item->isChanged() || !screen.item->fileVersion().exists())
        return false;
    // Any edit in one of its scenes marks a screen as changed.
    const auto file =
        readXmlFile(m_context.stored.paths.splitFile(SplitKind::Screen, screen.layout->getName(), screen.item->id()));
    // The changed flag alone is not enough, so the scene ids in the file are compared with those
    // in memory. A file that cannot be read counts as no unsaved change.
    return file && ElementReader::sceneIdsOf(**file) != screen.item->getSceneIds();
}

bool LayoutTwins::follow(const Twin<Scene>& lead) {
    bool changed = false;
    for (const auto& layout : m_context.document.layouts()) {
        if (!layout->followScene(*lead.item, *lead.layout))
            continue;
        changed = true;
        Scene* scene = layout->getSceneById(lead.item->id());
        scene->setLockState(scene->getLockState());
        emit m_context.sceneReread(scene);
    }
    return changed;
}

bool LayoutTwins::follow(const Twin<Screen>& lead) {
    bool changed = false;
    for (const auto& layout : m_context.document.layouts()) {
        const Screen* screen = layout->getScreenById(lead.item->id());
        // This also skips the lead's own layout. A layout that lacks the screen goes on and gets
        // it.
        if (screen && screen->getSceneIds() == lead.item->getSceneIds())
            continue;
        changed = true;
        // Has to be listed before the sync, after which the screen no longer names the scenes it
        // lost.
        const QList<Scene*> formerScenes = screen ? screen->getScenes() : QList<Scene*>();
        layout->syncScreen(*lead.item);
        // One that has only moved keeps this layout's values for its new screen.
        for (Scene* scene : formerScenes) {
            // If the lead's screen went from scenes 4, 5, 6 to 4, 5, scene 6 is removed here only
            // when no screen of the lead's layout has it.
            if (!lead.layout->getSceneById(scene->id()))
                layout->removeScene(*scene);
        }
        if (layout.get() == m_context.document.currentLayout())
            emit m_context.structureReread();
    }
    return changed;
}

} // namespace tessarine::level
