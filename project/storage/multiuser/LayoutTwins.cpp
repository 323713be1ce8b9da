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
            twins.insert(twin.layout == m_context.document.currentLayout() ? twins.begin() : twins.end(), twin);
    }
    return twins;
}

template <typename Item>
Twin<Item> LayoutTwins::leadOf(int id) const {
    Twin<Item> newest;
    QDateTime newestTime;
    std::pair<int, int> leastMissing;
    for (const Twin<Item>& twin : twinsOf<Item>(id)) {
        if (isUnsaved(twin))
            return twin;
        const bool onlyFollows = m_context.stored.mergedLayouts.contains(twin.layout->getName());
        const QDateTime time = onlyFollows ? QDateTime() : twin.item->fileVersion().time();
        const std::pair<int, int> missing = countMissing(twin);
        const bool isNewer = time.isValid() && (!newestTime.isValid() || time > newestTime);
        if (!newest.item || missing < leastMissing || (missing == leastMissing && isNewer)) {
            newest = twin;
            newestTime = time;
            leastMissing = missing;
        }
    }
    return newest;
}

template <typename Item>
std::pair<int, int> LayoutTwins::countMissing(const Twin<Item>& twin) const {
    std::pair<int, int> missing;
    const auto news = m_context.stored.copyNews.find(twin.item->id());
    if (news == m_context.stored.copyNews.end())
        return missing;
    const CopyParts parts(*twin.item);
    for (const Twin<Item>& other : twinsOf<Item>(twin.item->id())) {
        if (other.item == twin.item)
            continue;
        const auto [added, rest] =
            parts.countMissing(news->second.value(other.layout->getName()), CopyParts(*other.item));
        missing.first += added;
        missing.second += rest;
    }
    return missing;
}

template <typename Item>
void LayoutTwins::noteNews(const Layout& layout, const Item& item, const CopyParts& former) {
    QMap<QString, CopyNews>& news = m_context.stored.copyNews[item.id()];
    CopyParts(item).addNews(former, news[layout.getName()]);
    // Whoever saves brings the same into all.
    if (std::ranges::all_of(twinsOf<Item>(item.id()),
                            [&](const Twin<Item>& twin) { return news.value(twin.layout->getName()) == news.first(); }))
        m_context.stored.copyNews.erase(item.id());
}

template void LayoutTwins::noteNews(const Layout&, const Scene&, const CopyParts&);
template void LayoutTwins::noteNews(const Layout&, const Screen&, const CopyParts&);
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
        if (screen && screen->getSceneIds() == lead.item->getSceneIds())
            continue;
        changed = true;
        const QList<Scene*> formerScenes = screen ? screen->getScenes() : QList<Scene*>();
        layout->syncScreen(*lead.item);
        // One that has only moved keeps this layout's values for its new screen.
        for (Scene* scene : formerScenes) {
            if (!lead.layout->getSceneById(scene->id()))
                layout->removeScene(*scene);
        }
        if (layout.get() == m_context.document.currentLayout())
            emit m_context.structureReread();
    }
    return changed;
}

} // namespace tessarine::level
