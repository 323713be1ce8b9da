#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// Fills the two windows that a task names: one while it is open, one when it has ended.
class TaskWindows {
public:
    explicit TaskWindows(Tasks& tasks) : m_tasks(tasks) {}

    /// The window enters `state`, or its character's pose; with an empty one it stays as it is.
    void showTaskWindow(Task& task, std::string_view state) const;
    /// Opens the completion window, at the latest when the player is back on its screen.
    void presentEnd(const Task& task, bool won) const;
    /// The same for the ends that another run of the game has left unseen.
    void presentUnseenEnds() const;

private:
    void openEnd(const Task& task, bool won) const;
    void showCompletionWindow(const Task& task, bool won) const;
    [[nodiscard]] Widget part(const Task& task, Task::Window window, std::string_view key) const {
        return m_tasks.ui[task.windowPart(window, key)];
    }
    void showCommonParts(const Task& task, Task::Window window) const;
    void showHints(const Task& task) const;
    void showAnswers(Task& task) const;
    [[nodiscard]] int firstGoalImage(const Task& task) const;

    Tasks& m_tasks;
};

} // namespace tessarine::viewer::economy
