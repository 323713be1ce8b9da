#include "project/storage/multiuser/LayoutTwins.h"

#include "common/formats/xml/XmlText.h"
#include "project/model/items/RepeatedIds.h"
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
    const std::vector<Twin<Item>> twins = twinsOf<Item>(id);
    const auto unsaved = std::ranges::find_if(twins, [this](const Twin<Item>& twin) { return isUnsaved(twin); });
    if (unsaved != twins.end())
        return *unsaved;
    if (const Twin<Item> merged = leadOfMerge(twins); merged.item)
        return merged;
    Twin<Item> newest;
    QDateTime newestTime;
    for (const Twin<Item>& twin : twins) {
        const bool onlyFollows = m_context.stored.mergedLayouts.contains(twin.layout->getName());
        const QDateTime time = onlyFollows ? QDateTime() : twin.item->fileVersion().time();
        if (!newest.item || (time.isValid() && (!newestTime.isValid() || time > newestTime))) {
            newest = twin;
            newestTime = time;
        }
    }
    return newest;
}

template <typename Item>
Twin<Item> LayoutTwins::leadOfMerge(const std::vector<Twin<Item>>& twins) const {
    constexpr int kSecondsForAll = 10;
    const auto& copyNews = m_context.stored.copyNews;
    const auto known = twins.empty() ? copyNews.end() : copyNews.find(twins.front().item->id());
    if (known == copyNews.end())
        return {};
    const QMap<QString, CopyNews>& news = known->second;
    const auto newsOf = [&](const Twin<Item>& twin) { return news.value(twin.layout->getName()); };
    const auto first = std::ranges::min_element(twins, {}, [&](const Twin<Item>& twin) {
        return std::pair(newsOf(twin) == CopyNews(), m_context.document.layoutIndex(twin.layout));
    });
    const CopyParts parts(*first->item);
    bool areInLine = true;
    for (const Twin<Item>& twin : twins) {
        // Somebody has worked on in that layout, and did not get to writing the others.
        if (first->item->fileVersion().time().secsTo(twin.item->fileVersion().time()) > kSecondsForAll)
            return {};
        const CopyParts others(*twin.item);
        areInLine &= !parts.differsIn(newsOf(twin), others) && !parts.differsIn(newsOf(*first), others);
    }
    return areInLine ? Twin<Item>() : *first;
}

template <typename Item>
void LayoutTwins::noteNews(const Layout& layout, const Item& item, const CopyParts& former) {
    QMap<QString, CopyNews>& news = m_context.stored.copyNews[item.id()];
    CopyParts(item).addNews(former, news[layout.getName()]);
    const std::vector<Twin<Item>> twins = twinsOf<Item>(item.id());
    if (twins.size() == m_context.document.layouts().size() && !leadOfMerge(twins).item)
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

const QSet<int>& LayoutTwins::sharedIds() {
    std::optional<QSet<int>>& shared = m_context.stored.sharedIds;
    if (shared)
        return *shared;
    shared.emplace();
    for (const auto& layout : m_context.document.layouts()) {
        QSet<int> met;
        for (const SceneObject* object : layout->allObjects()) {
            if (met.contains(object->id()))
                *shared << object->id();
            met << object->id();
        }
    }
    return *shared;
}

bool LayoutTwins::tellApart(int sceneId, const QSet<int>& taken) {
    const std::vector<Twin<Scene>> twins = twinsOf<Scene>(sceneId);
    std::vector<QVector<SceneObject*>> copies;
    for (const Twin<Scene>& twin : twins)
        twin.item->collectChildren(copies.emplace_back(), false);
    if (!renumberRepeated(
            copies, [this] { return m_context.document.context().createID(); }, taken))
        return false;
    m_context.stored.sharedIds.reset();
    // No undo leads back behind this.
    for (const auto& layout : m_context.document.layouts())
        layout->forgetStates();
    for (const Twin<Scene>& twin : twins)
        emit m_context.sceneReread(twin.item);
    return true;
}

} // namespace tessarine::level
