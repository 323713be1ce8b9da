/*
 * Indexes the objects of a layout by id, and finds with that what an item depends on, who refers
 * to an object and what the resources are called. The map from `objectsInTree` serves
 * `collectDependencies` to look up objects, and the record that comes out can go to
 * `namedDependences` for its names. The map holds bare pointers, so it must not be used after its
 * objects are gone.
 */
#include "levelcomposer/analysis/ObjectDependences.h"

namespace tessarine::level {
namespace {

/// The name that the first map with that id has for it.
template <typename Records, typename... More>
QString displayName(int id, const Records& records, const More&... more) {
    if (const auto* record = findRecord(records, id))
        return record->name;
    // Has to be `if constexpr`: with a plain `if`, the call without any map left would still be
    // compiled, and no overload fits it.
    if constexpr (sizeof...(more) > 0)
        return displayName(id, more...);
    else
        return kUnknownName;
}

} // namespace

ObjectsById objectsInTree(const Layout& layout) {
    QVector<SceneObject*> all;
    for (const Scene* scene : layout.getScenes()) {
        // A scene that is on no screen is left out with all its children.
        if (!scene->getParentScreens().isEmpty())
            scene->collectChildren(all, false);
    }
    ObjectsById objects;
    objects.reserve(all.size());
    // Backwards, so that of two objects with one id the first stays.
    std::for_each(all.crbegin(), all.crend(), [&](SceneObject* object) { objects.insert(object->id(), object); });
    return objects;
}

Dependencies collectDependencies(SceneObject& item, const ObjectsById& objects, DependencyOptions options) {
    // An id that the map lacks gives null.
    return buildDependencyMap(item, options, [&](int id) { return objects.value(id); });
}

QVector<SceneObject*> findReferrers(const Layout& layout, int objectId) {
    QVector<SceneObject*> referrers;
    for (Scene* scene : layout.getScenes())
        findObjectsReferencing(*scene, objectId, referrers);
    return referrers;
}

std::vector<NamedDependence> namedDependences(const Dependencies& record, const ProjectResources& resources) {
    std::vector<NamedDependence> named;
    const auto add = [&](DependenceKind kind, const QList<int>& ids, const auto&... records) {
        for (int id : ids)
            named.push_back({kind, id, displayName(id, records...)});
    };
    const ResourceBase& base = resources.base;
    // An image id may also mean an animation or a model, so all three maps are searched, images
    // first.
    add(DependenceKind::Image, record.images, base.images, base.animations, base.models);
    add(DependenceKind::Sound, record.sounds, base.sounds);
    add(DependenceKind::Video, record.videos, base.videos);
    add(DependenceKind::Text, record.texts, resources.texts.texts);
    return named;
}

} // namespace tessarine::level
