#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// Decides whether a task may arrive or be completed, from the economy, the other tasks and the scene.
class TaskConditions {
public:
    TaskConditions(const Tasks& tasks, const Economy& economy)
        : m_tasks(tasks), m_economy(economy), m_items(tasks.items()), m_screenId(tasks.object.getRoot().id()) {}

    [[nodiscard]] bool canActivate(const Task& task) const;
    [[nodiscard]] bool canUnlock(const Task& logEntry) const;
    /// Also marks the goals that it finds reached.
    [[nodiscard]] bool canComplete(Task& task) const;
    /// Makes each item goal that the player has met already ask for one more than is held.
    void raiseMetGoals(Task& task) const;

private:
    [[nodiscard]] bool isInState(const StateTarget& wanted) const;
    [[nodiscard]] bool isOnScreen(const Gate& gate) const;
    [[nodiscard]] bool holdsItems(const Task& task) const;
    /// Whether it must wait for a listed task with a collection goal.
    [[nodiscard]] bool waitsForCollection(const Task& task) const;
    /// In the items window if that is enough, else in the collections.
    [[nodiscard]] int heldFor(const Goal& goal) const;
    bool reach(Task& task, Goal& goal) const;

    const Tasks& m_tasks;
    const Economy& m_economy;
    GEItems* m_items;
    int m_screenId;
};

/// A condition on an object that does not exist holds.
[[nodiscard]] bool conditionsHold(const GObject& organizer, const std::vector<Condition>& conditions);

} // namespace tessarine::viewer::economy
