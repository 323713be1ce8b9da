#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// Gives the player a task's next hint, or its last one again.
class TaskHints {
public:
    explicit TaskHints(Tasks& tasks) : m_tasks(tasks) {}

    void forCurrent() const;
    /// Each of these picks the first open task that has a hint.
    void forLatest() const;
    void forTopRow() const;
    void forId(int id) const;
    void forHidden() const;

private:
    /// Gives the task that got one, or null.
    TaskPtr forFirstOf(const std::vector<int>& indices, bool textFirst = false) const;
    void give(Task& task, bool textFirst) const;

    Tasks& m_tasks;
};

} // namespace tessarine::viewer::economy
