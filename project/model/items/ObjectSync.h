#pragma once

#include "project/model/items/Layout.h"

namespace tessarine::level {

/// Makes the objects of a layout match those of another: all of them, or those that have "sync" with everything above
/// them. An object that both layouts have is moved, never copied anew, and one that is not synchronised keeps its
/// values, and its place for as long as that is there. Nothing is marked.
class ObjectSync {
public:
    /// What the target lacks comes from `takenOut` if it is there, and `states` gets to know what it had. All of these
    /// outlive the use.
    ObjectSync(const QList<Scene*>& source, const Layout& target, bool full, TakenOutObjects& takenOut,
               LayoutStates& states)
        : m_source(source), m_target(target), m_full(full), m_takenOut(takenOut), m_states(states) {}

    // The three steps, each for all scenes before the next. They give what they have changed.

    /// Takes out what the source has deleted or has elsewhere.
    bool takeOutMoved(Scene& target, const Scene& source);
    /// Matches the object and all below it. A scene keeps its own values.
    bool syncWith(SceneObject& target, const SceneObject& source);
    /// Switches "Synchronised" in what comes back from `takenOut` as it is in the source: out there it has missed that.
    void adoptSwitches(SceneObject& returned);
    /// Puts the unsynchronised objects that have lost their place where the source has them, or as near to it as the
    /// target allows. They stay where they are drawn. `source` may be more than is synchronised.
    QList<Scene*> returnDisplaced(const QList<Scene*>& target, const QList<Scene*>& source);

private:
    struct Place {
        const SceneObject* object = nullptr;
        bool takesPart = false;
    };

    using PlaceOf = std::unordered_multimap<int, Place>::const_iterator;

    void addPlaces(const SceneObject& parent, bool takesPart);
    [[nodiscard]] std::pair<PlaceOf, PlaceOf> placesOf(int id);
    [[nodiscard]] const Place* placeOf(const SceneObject& object, int parentId);
    [[nodiscard]] QSet<const SceneObject*> deletedNamesakes(const SceneObject& target);
    bool takeOutMovedBelow(SceneObject& target, bool takesPart);
    bool syncChildren(SceneObject& target, const SceneObject& source);
    /// Whether the target has the object as its own in a scene that is not being synchronised. A second one would be
    /// too many.
    [[nodiscard]] bool isLocalElsewhere(int id);
    [[nodiscard]] std::unique_ptr<SceneObject> takeBackOrCopy(const SceneObject& source);
    [[nodiscard]] TakenOutObjects::Returned takeBack(int id);
    void switchSync(SceneObject& object, const QString& value);

    QList<Scene*> m_source;
    const Layout& m_target;
    bool m_full;
    TakenOutObjects& m_takenOut;
    LayoutStates& m_states;
    /// Of every object of the source, once one is asked for. A merge may bring an id twice.
    std::unordered_multimap<int, Place> m_places;
    /// Of the target's local objects, once something is to be copied.
    std::optional<QSet<int>> m_localIds;
};

} // namespace tessarine::level
