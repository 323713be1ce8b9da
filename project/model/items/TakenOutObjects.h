#pragma once

#include "project/model/items/SceneObject.h"

#include <unordered_map>

namespace tessarine::level {

/// What a synchronisation has taken out of a layout, each object with all below it. One that has only moved so keeps
/// the values and the unsynchronised children that it has in this layout alone.
class TakenOutObjects {
public:
    struct Returned {
        std::unique_ptr<SceneObject> object;
        /// Where it was drawn, as `SceneObject::getGlobalX` counts.
        float globalX = 0;
        float globalY = 0;
    };

    [[nodiscard]] bool isEmpty() const { return m_roots.empty(); }
    [[nodiscard]] bool contains(const SceneObject& object) const { return m_roots.contains(object.getTopParent()); }
    void takeOut(SceneObject& parent, const SceneObject& child);
    void add(std::unique_ptr<SceneObject> object, float parentX = 0, float parentY = 0);
    /// With a null object for a scene, and for what is not here.
    [[nodiscard]] Returned take(const SceneObject& object);
    /// Each with all below it.
    [[nodiscard]] QVector<SceneObject*> objects() const;
    [[nodiscard]] SceneObject::Children takeAll();

private:
    struct Root {
        std::unique_ptr<SceneObject> object;
        float parentX = 0;
        float parentY = 0;
    };

    std::unordered_map<const SceneObject*, Root> m_roots;
};

} // namespace tessarine::level
