#pragma once

#include "project/model/EditStates.h"
#include "project/model/items/TakenOutObjects.h"

#include <map>

namespace tessarine::level {

class Layout;

/// Remembers what a layout has had of its own whenever synchronisation changed that: which objects lay where, and the
/// values that belonged to this layout alone. When an undo returns to an earlier state of the project, the layout gets
/// all of it back, whatever the commands were.
class LayoutStates {
public:
    /// Forgets everything. The layout is as it should be in this state of the project.
    void restart(int projectState);

    // Each of these comes before the change.
    void keepChildren(const SceneObject& parent);
    void keepChildren(quint64 parent, std::vector<quint64> children);
    void keepValues(const SceneObject& object);
    /// The same for the object and all below it.
    void keepAllValues(const SceneObject& object);

    /// Takes what synchronisation has left over.
    void keepObjects(TakenOutObjects objects);
    /// An object that the layout has had, without children; null for any other.
    [[nodiscard]] std::unique_ptr<SceneObject> takeObject(quint64 birthmark);

    /// Whether the layout was there in this state of the project, or in one that led to it.
    [[nodiscard]] bool knows(const EditStates& project) const { return timeOf(project) >= 0; }
    /// Makes the layout what it was at the latest known state on the way to the present one, and flags the scenes that
    /// this changes.
    void restore(const EditStates& project, Layout& layout);
    /// The layout is in line with this state of the project.
    void settle(int projectState);

private:
    /// What held up to a time, by time.
    template <typename Value>
    using Log = std::unordered_map<quint64, std::map<int, Value>>;

    [[nodiscard]] int timeOf(const EditStates& project) const;
    void keepApart(std::unique_ptr<SceneObject> object);

    Log<std::vector<quint64>> m_children;
    Log<std::shared_ptr<const SceneObject>> m_values;
    /// Each without children.
    std::unordered_map<quint64, std::unique_ptr<SceneObject>> m_formerObjects;
    /// Grows with each change.
    int m_time = 0;
    bool m_hasChanged = false;
    std::unordered_map<int, int> m_timesByState{{0, 0}};
};

} // namespace tessarine::level
