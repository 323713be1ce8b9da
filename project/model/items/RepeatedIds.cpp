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

/// Finds out which of the objects that share an id is which in each layout. Not all need have them in the same order.
class Originals {
public:
    Originals(const QSet<int>& taken, const std::function<int()>& createId) : m_taken(taken), m_createId(createId) {}

    /// Of one copy, the objects that lie equally deep, once those above them are known.
    void match(const QVector<SceneObject*>& objects, int copy) {
        // Those that are just like their originals are beyond doubt.
        constexpr std::pair kAlike(true, 2);
        QVector<const SceneObject*> others;
        for (const SceneObject* object : objects) {
            if (Original* original = likest(*object, copy, kAlike))
                take(*object, *original, copy);
            else
                others << object;
        }
        for (const SceneObject* object : std::as_const(others)) {
            Original* original = likest(*object, copy, {});
            if (!original) {
                std::vector<Original>& known = m_originals[object->id()];
                const bool keepsId = known.empty() && !m_taken.contains(object->id());
                original = &known.emplace_back(Original{object, keepsId ? object->id() : m_createId()});
            }
            take(*object, *original, copy);
        }
    }

    [[nodiscard]] const std::unordered_map<const SceneObject*, int>& newIds() const { return m_newIds; }

private:
    /// An object in the first layout that has it.
    struct Original {
        const SceneObject* object = nullptr;
        int id = kNoId;
        int lastCopy = -1;
    };

    [[nodiscard]] int idOf(const SceneObject& object) const {
        const auto known = m_newIds.find(&object);
        return known == m_newIds.end() ? object.id() : known->second;
    }

    Original* likest(const SceneObject& object, int copy, std::pair<bool, int> found) {
        Original* likest = nullptr;
        for (Original& original : m_originals[object.id()]) {
            const std::pair likeness(idOf(*original.object->parentObject()) == idOf(*object.parentObject()),
                                     original.object->likenessTo(object));
            if (original.lastCopy != copy && (likest ? likeness > found : likeness >= found)) {
                likest = &original;
                found = likeness;
            }
        }
        return likest;
    }

    void take(const SceneObject& object, Original& original, int copy) {
        original.lastCopy = copy;
        if (original.id != object.id() && original.id != kNoId)
            m_newIds[&object] = original.id;
    }

    const QSet<int>& m_taken;
    const std::function<int()>& m_createId;
    std::map<int, std::vector<Original>> m_originals;
    std::unordered_map<const SceneObject*, int> m_newIds;
};

int depthOf(const SceneObject& object) {
    return object.parentObject() ? depthOf(*object.parentObject()) + 1 : 0;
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

    Originals originals(taken, createId);
    std::map<std::pair<Scene*, int>, int> countsByScene;
    for (std::size_t copy = 0; copy < copies.size(); ++copy) {
        std::map<int, QVector<SceneObject*>> byDepth;
        for (SceneObject* object : copies[copy]) {
            if (repeated.contains(object->id())) {
                byDepth[depthOf(*object)] << object;
                ++countsByScene[{object->holdingScene(), object->id()}];
            }
        }
        for (const auto& [depth, objects] : byDepth)
            originals.match(objects, static_cast<int>(copy));
    }
    const std::unordered_map<const SceneObject*, int>& newIds = originals.newIds();
    std::vector<SceneObject*> inOrder;
    for (const QVector<SceneObject*>& copy : copies) {
        std::ranges::copy_if(copy, std::back_inserter(inOrder),
                             [&](const SceneObject* object) { return newIds.contains(object); });
    }
    // What refers to such an object as a rule lies in its scene.
    std::map<Scene*, IdMap> idsByScene;
    for (const SceneObject* object : inOrder) {
        if (countsByScene[{object->holdingScene(), object->id()}] == 1)
            idsByScene[object->holdingScene()][object->id()] = newIds.at(object);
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
