/*
 * Finds what a scene's lead copy shares while other layouts keep it in a different scene, and
 * settles each such object one way or the other. The constructor works out once, by birthmark,
 * what each layout's copy lacks. The queries then search the layouts afresh on each call, so they
 * see what `gather` has moved. `gather` and `leave` deal with one scene id at a time, so a caller
 * walks through `scenes()` and picks one of the two for each.
 */
#include "project/storage/multiuser/ScatteredObjects.h"

#include "common/formats/xml/XmlText.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/ElementReader.h"

namespace tessarine::level {
namespace {

QVector<SceneObject*> objectsIn(Scene& scene) {
    QVector<SceneObject*> objects;
    scene.collectChildren(objects, false);
    return objects;
}

/// Of what belonged to its layout alone when the scene was written.
void collectLocal(const XmlElement& parent, bool isLocal, QSet<quint64>& birthmarks) {
    for (const XmlElement* object : parent.children(xml::kObject)) {
        const QString sync = object->attribute(kSyncProperty);
        // An unsynchronised parent makes its whole subtree local, whatever the children's own
        // attributes say. Without the attribute an object counts as shared; "0" makes it local.
        const bool belongsToLayout = isLocal || (!sync.isEmpty() && sync.toInt() == 0);
        if (belongsToLayout)
            birthmarks << ElementReader::birthmarkOf(*object);
        collectLocal(*object, belongsToLayout, birthmarks);
    }
}

} // namespace

ScatteredObjects::ScatteredObjects(StorageContext& context, const Twin<Scene>& lead)
    : m_context(context), m_lead(lead) {
    QSet<quint64> shared;
    for (const SceneObject* object : objectsIn(*lead.item)) {
        if (!object->isLocal())
            shared << object->birthmark();
    }
    for (const auto& layout : context.document.layouts()) {
        Scene* copy = layout->getSceneById(lead.item->id());
        if (!copy || copy == lead.item)
            continue;
        // Starts from everything shared and strikes out what the copy has: with 5, 7 and 9 shared
        // and 5 and 9 in the copy, 7 is missing.
        QSet<quint64> missing = shared;
        for (const SceneObject* object : objectsIn(*copy))
            missing.remove(object->birthmark());
        if (!missing.isEmpty())
            m_missing[layout.get()] = missing;
    }
    if (m_missing.empty())
        return;
    // As a rule it is new. What was shared before stays as the files have it.
    QSet<quint64> local;
    // If the file cannot be read, `local` stays empty, the intersection empties each set, and
    // nothing counts as scattered.
    if (const auto file =
            readXmlFile(context.stored.paths.splitFile(SplitKind::Scene, lead.layout->getName(), lead.item->id())))
        collectLocal(**file, false, local);
    for (auto& [layout, missing] : m_missing)
        missing.intersect(local);
    std::erase_if(m_missing, [](const auto& entry) { return entry.second.isEmpty(); });
}

std::vector<const Layout*> ScatteredObjects::layouts() const {
    std::vector<const Layout*> layouts;
    for (const auto& [layout, missing] : m_missing)
        layouts.push_back(layout);
    return layouts;
}

std::vector<SceneObject*> ScatteredObjects::strays(const Layout& layout) const {
    std::vector<SceneObject*> strays;
    for (SceneObject* object : layout.allObjects()) {
        // `at` throws for a layout without an entry, so callers pass only keys of `m_missing`.
        if (m_missing.at(&layout).contains(object->birthmark()))
            strays.push_back(object);
    }
    return strays;
}

std::set<int> ScatteredObjects::scenes() const {
    std::set<int> scenes;
    for (const auto& [layout, missing] : m_missing) {
        for (const SceneObject* stray : strays(*layout))
            scenes.insert(stray->holdingScene()->id());
    }
    return scenes;
}

QSet<int> ScatteredObjects::gather(int sceneId) {
    QSet<int> ids;
    for (const auto& layout : m_context.document.layouts()) {
        if (!m_missing.contains(layout.get()))
            continue;
        Scene* copy = layout->getSceneById(m_lead.item->id());
        for (SceneObject* stray : strays(*layout)) {
            // Once its parent has been moved, a stray already lies in the copy. It still has to be
            // switched to synchronised, but its id is not given.
            const bool cameAlong = stray->holdingScene() == copy;
            if (!cameAlong && stray->holdingScene()->id() != sceneId)
                continue;
            if (!cameAlong) {
                copy->addChild(stray->parentObject()->removeChild(stray, false), false);
                ids << stray->id();
            }
            stray->setPropertyValueSilently(kSyncProperty, "1");
        }
        // No undo leads back behind this.
        layout->forgetStates();
    }
    return ids;
}

QStringList ScatteredObjects::leave(int sceneId) {
    QStringList names;
    for (const auto& [layout, missing] : m_missing) {
        for (const SceneObject* stray : strays(*layout)) {
            if (stray->holdingScene()->id() != sceneId)
                continue;
            names << stray->getName();
            // The lead's layout is in this loop too: what stays behind becomes local wherever the
            // scene has a twin of it.
            for (const auto& each : m_context.document.layouts()) {
                Scene* copy = each->getSceneById(m_lead.item->id());
                SceneObject* twin = copy ? copy->findTwin(*stray) : nullptr;
                QVector<SceneObject*> objects;
                if (twin)
                    twin->collectObjects(objects);
                for (SceneObject* object : std::as_const(objects))
                    object->setPropertyValueSilently(kSyncProperty, "0");
            }
        }
    }
    // An object that two layouts lack has been named twice.
    names.removeDuplicates();
    return names;
}

} // namespace tessarine::level
