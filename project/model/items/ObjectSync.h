#pragma once

#include "project/model/items/Scene.h"
#include "project/model/items/TakenOutObjects.h"

namespace tessarine::level {

/// Makes the objects of a layout match those of another: all of them, or those that have "sync" with everything above
/// them. An object that both layouts have is moved, never copied anew, and one that is not synchronised keeps its
/// values, and its place for as long as that is there. Nothing is marked.
class ObjectSync {
public:
    /// What the target lacks comes from `takenOut` if it is there. Both outlive the use.
    ObjectSync(const QList<Scene*>& source, bool full, TakenOutObjects& takenOut)
        : m_source(source), m_full(full), m_takenOut(takenOut) {}

    // The three steps, each for all scenes before the next. They give what they have changed.

    /// Takes out what the source has deleted or has elsewhere.
    bool takeOutMoved(Scene& target, const Scene& source);
    /// Matches the object and all below it. A scene keeps its own values.
    bool syncWith(SceneObject& target, const SceneObject& source);
    /// Puts the unsynchronised objects that have lost their place where the source has them. They stay where they are
    /// drawn.
    QList<Scene*> returnDisplaced(const QList<Scene*>& target);

private:
    struct Place {
        const SceneObject* object = nullptr;
        bool takesPart = false;
    };

    void addPlaces(const SceneObject& parent, bool takesPart);
    [[nodiscard]] const Place* placeOf(int id, int parentId);
    bool takeOutMovedBelow(SceneObject& target, bool takesPart);
    bool syncChildren(SceneObject& target, const SceneObject& source);
    [[nodiscard]] std::unique_ptr<SceneObject> takeBackOrCopy(const SceneObject& source);

    QList<Scene*> m_source;
    bool m_full;
    TakenOutObjects& m_takenOut;
    /// Of every object of the source, once one is asked for. Only a damaged project has an id twice.
    std::unordered_multimap<int, Place> m_places;
};

} // namespace tessarine::level
