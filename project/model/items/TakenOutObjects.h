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
    [[nodiscard]] bool contains(int id) const { return m_byId.contains(id); }
    /// What holds the object here; null for one that was taken out by itself.
    [[nodiscard]] const SceneObject* parentOf(int id) const;
    void takeOut(SceneObject& parent, const SceneObject& child);
    void add(std::unique_ptr<SceneObject> object, float parentX = 0, float parentY = 0);
    /// With a null object when nothing of that kind is here.
    [[nodiscard]] Returned take(int id);
    [[nodiscard]] SceneObject::Children takeAll();

private:
    struct Root {
        std::unique_ptr<SceneObject> object;
        float parentX = 0;
        float parentY = 0;
    };

    std::unordered_map<const SceneObject*, Root> m_roots;
    /// Every root and all below it.
    std::unordered_map<int, SceneObject*> m_byId;
};

} // namespace tessarine::level
