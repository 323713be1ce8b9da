#pragma once

#include "project/model/items/Originals.h"

namespace tessarine::level {

/// Makes the objects of a layout match those of another: all of them, or those that have "sync" there with everything
/// above them. An object that both layouts have is moved, never copied anew, and one that is not synchronised keeps its
/// values, and its place for as long as that is there. Nothing is marked.
class ObjectSync {
public:
    /// The scenes of `target` belong to `layout`. What they lack comes from `takenOut` if it is there, and `states`
    /// gets to know what was there. All of these outlive the use.
    ObjectSync(const QList<Scene*>& source, const QList<Scene*>& target, const Layout& layout, bool full,
               TakenOutObjects& takenOut, LayoutStates& states);

    // The three steps, each for all scenes before the next. They give what they have changed.

    /// Takes out what the source has deleted or has elsewhere.
    bool takeOutMoved(Scene& target, const Scene& source);
    /// Matches the object and all below it. A scene keeps its own values.
    bool syncWith(SceneObject& target, const SceneObject& source);
    /// Puts the unsynchronised objects that have lost their place where the source has them, or as near to it as the
    /// target allows. They stay where they are drawn. `source` may be more than is synchronised.
    QList<Scene*> returnDisplaced(const QList<Scene*>& target, const QList<Scene*>& source);

private:
    [[nodiscard]] bool hasSameTree(const SceneObject& target, const SceneObject& source) const;
    /// Whether the target gets an object from the source.
    [[nodiscard]] bool takesPart(const SceneObject& original) const;
    bool takeOutMovedBelow(SceneObject& target, bool takesPart);
    bool syncChildren(SceneObject& target, const SceneObject& source);
    /// Whether the layout has the object as its own in a scene that is not being synchronised. A second one would be
    /// too many.
    [[nodiscard]] bool isLocalElsewhere(const SceneObject& source);
    [[nodiscard]] std::unique_ptr<SceneObject> takeBackOrCopy(const SceneObject& source);
    [[nodiscard]] TakenOutObjects::Returned takeBack(const SceneObject& object);
    /// Switches "Synchronised" in what comes back from `takenOut` as it is in the source: out there it has missed that.
    void adoptSwitches(SceneObject& returned);
    void switchSync(SceneObject& object, const QString& value);

    QList<Scene*> m_source;
    const Layout& m_layout;
    bool m_full;
    TakenOutObjects& m_takenOut;
    LayoutStates& m_states;
    Originals m_originals;
    /// Of the layout's own objects elsewhere, once something is to be copied.
    std::optional<QVector<SceneObject*>> m_locals;
};

} // namespace tessarine::level
