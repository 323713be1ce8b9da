/*
 * Loads the images of a new screen while those of the last one stay in memory, and gives the old
 * ones back once the image store has nothing pending. Each request is kept as a list of ids, so
 * that exactly what was loaded for a screen is unloaded later. step has to be called repeatedly
 * for this to finish.
 */
#include "viewer/core/scene/GScreenLoader.h"

#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

void removeRepeats(std::vector<int>& ids) {
    std::ranges::sort(ids);
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
}

} // namespace

void GScreenLoader::setScreen(GScreen& screen) {
    // Asking again for the same screen neither starts over nor resets the loaded flag.
    if (m_screen == &screen)
        return;
    m_screen = &screen;
    m_screenName = screen.name();
    m_steps = 0;
    m_loaded = false;

    ResourceLists lists;
    screen.getResources(lists);
    // What lives on global screens is shown on any.
    for (const int id : m_engine.navigation.screenIds) {
        if (auto* other = m_engine.getObject<GScreen>(id); other && other != &screen && other->isGlobal())
            other->getResources(lists);
    }
    if (m_engine.cursor.defaultIndex >= 0)
        lists.video.push_back(m_engine.cursor.defaultIndex);
    removeRepeats(lists.video);
    removeRepeats(lists.memory);
    if (m_engine.images.hasPendingLoads())
        m_engine.images.cancelBackgroundLoading();
    m_engine.images.loadResources(lists.video, lists.memory);
    m_held.push_back(std::move(lists));
}

void GScreenLoader::step() {
    if (m_loaded || !m_screen || m_engine.images.hasPendingLoads())
        return;
    ++m_steps;
    // If the screen changed twice before loading ended, three lists are held; the two older ones
    // go, oldest first.
    for (; m_held.size() > 1; m_held.erase(m_held.begin()))
        m_engine.images.unloadResources(m_held.front().video, m_held.front().memory);
    m_loaded = true;
}

void GScreenLoader::add(ResourceLists wanted) {
    if (m_held.empty())
        return;
    for (const auto list : {&ResourceLists::video, &ResourceLists::memory}) {
        std::vector<int>& held = m_held.back().*list;
        std::vector<int>& added = wanted.*list;
        removeRepeats(added);
        // What the present list holds already is left out, so an id stands in it once and is
        // unloaded once.
        std::erase_if(added, [&](int id) { return id < 0 || std::ranges::count(held, id) > 0; });
        held.insert(held.end(), added.begin(), added.end());
    }
    if (wanted.video.empty() && wanted.memory.empty())
        return;
    m_engine.images.loadResources(wanted.video, wanted.memory);
    // On a loaded screen the images are needed now, so this waits for them; otherwise step does.
    while (m_loaded && m_engine.images.hasPendingLoads())
        m_engine.images.loadStep();
}

void GScreenLoader::addImagesOf(GObject& object) {
    ResourceLists lists;
    object.getResources(lists);
    if (auto* loader = object.engine().services.find<GScreenLoader>())
        loader->add(std::move(lists));
}

} // namespace tessarine::viewer
