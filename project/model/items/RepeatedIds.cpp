#include "project/model/items/RepeatedIds.h"

#include "project/model/ValueCodec.h"
#include "project/model/scans/ReferenceRemap.h"

#include <map>
#include <unordered_map>

namespace tessarine::level {
namespace {

QSet<int> repeatedIds(const QVector<SceneObject*>& objects) {
    QSet<int> met;
    QSet<int> repeated;
    for (const SceneObject* object : objects) {
        if (met.contains(object->id()))
            repeated << object->id();
        met << object->id();
    }
    return repeated;
}

/// An object in the first layout that has it.
struct Original {
    const SceneObject* object = nullptr;
    int id = kNoId;
    const QVector<SceneObject*>* lastMet = nullptr;
};

std::pair<bool, int> likeness(const Original& original, const SceneObject& object) {
    return {original.object->parentObject()->id() == object.parentObject()->id(), original.object->likenessTo(object)};
}

void renumber(SceneObject& object, const std::unordered_map<const SceneObject*, int>& newIds) {
    QVector<SceneObject*> parts;
    object.collectObjects(parts);
    IdMap ids;
    for (const SceneObject* part : std::as_const(parts)) {
        if (const auto newId = newIds.find(part); newId != newIds.end())
            ids[part->id()] = newId->second;
    }
    updateRefIdProps(object, ids);
    object.renumber(newIds.at(&object));
    object.holdingScene()->flagChanged();
}

} // namespace

bool renumberRepeated(const std::vector<QVector<SceneObject*>>& copies, const std::function<int()>& createId,
                      const QSet<int>& taken) {
    QSet<int> repeated = taken;
    for (const QVector<SceneObject*>& copy : copies)
        repeated += repeatedIds(copy);

    std::map<int, std::vector<Original>> originals;
    std::unordered_map<const SceneObject*, int> newIds;
    std::vector<SceneObject*> inOrder;
    std::map<std::pair<Scene*, int>, int> countsByScene;
    for (const QVector<SceneObject*>& copy : copies) {
        for (SceneObject* object : copy) {
            if (!repeated.contains(object->id()))
                continue;
            ++countsByScene[{object->holdingScene(), object->id()}];
            std::vector<Original>& known = originals[object->id()];
            Original* own = nullptr;
            for (Original& original : known) {
                if (original.lastMet != &copy && (!own || likeness(original, *object) > likeness(*own, *object)))
                    own = &original;
            }
            if (!own)
                own = &known.emplace_back(
                    Original{object, known.empty() && !taken.contains(object->id()) ? object->id() : createId()});
            own->lastMet = &copy;
            if (own->id != object->id() && own->id != kNoId) {
                newIds[object] = own->id;
                inOrder.push_back(object);
            }
        }
    }
    // What refers to such an object as a rule lies in its scene.
    std::map<Scene*, IdMap> idsByScene;
    for (const SceneObject* object : inOrder) {
        if (countsByScene[{object->holdingScene(), object->id()}] == 1)
            idsByScene[object->holdingScene()][object->id()] = newIds[object];
    }
    for (const auto& [scene, ids] : idsByScene) {
        QVector<SceneObject*> objects;
        scene->collectObjects(objects);
        for (SceneObject* object : std::as_const(objects))
            updateRefIdProps(*object, ids);
    }
    for (SceneObject* object : inOrder)
        renumber(*object, newIds);
    return !inOrder.empty();
}

} // namespace tessarine::level
