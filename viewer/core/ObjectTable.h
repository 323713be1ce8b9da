#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

namespace tessarine::viewer {

class GObject;

/// Owns every scene object, finds those that have an id, and frees destroyed ones between frames.
class ObjectTable {
public:
    ObjectTable();
    ~ObjectTable();

    /// Destroys every object and makes room for the ids below `size`; those of clones lie above.
    void reset(int size);
    /// One above the highest id that can name an object.
    [[nodiscard]] int size() const { return m_size; }
    [[nodiscard]] bool isSceneId(int id) const { return id >= 0 && id < m_sceneIds; }
    /// Null for any id that names nothing.
    [[nodiscard]] GObject* at(int id) const;
    /// The first free id of a clone above `after`.
    [[nodiscard]] int freeCloneId(int after);

    void adopt(std::unique_ptr<GObject> object);
    /// Makes an object the holder of its id.
    void place(GObject& object);
    /// Part of `GObject::destroy`.
    void retire(GObject& object);
    /// Frees the destroyed objects. No call into an object may be in progress.
    void collect();
    [[nodiscard]] std::vector<GObject*>& walkStack() { return m_walkStack; }

private:
    std::unordered_map<const GObject*, std::unique_ptr<GObject>> m_living;
    std::vector<std::unique_ptr<GObject>> m_retired;
    /// A map, since a project file chooses the range of the ids.
    std::unordered_map<int, GObject*> m_byId;
    std::vector<GObject*> m_walkStack;
    int m_sceneIds = 0;
    int m_size = 0;
    /// No clone id below this one is free.
    int m_lowestFreeCloneId = 0;
};

} // namespace tessarine::viewer
