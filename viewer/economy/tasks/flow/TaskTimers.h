#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer {
class GGlobalTimer;
}

namespace tessarine::viewer::economy {

/// What an organizer leaves to the global timer, which also runs while the game is closed, and to the states manager.
class TaskTimers {
public:
    explicit TaskTimers(Tasks& tasks) : m_tasks(tasks) {}

    /// Nothing for a task without a time limit.
    void SetTimerForTimeout(Task& task) const;
    void SetTimerForActivate(Task& task) const;
    void ClearTimerForTask(const Task& task) const;
    /// Whether a task waits for no timer, as when an update of the game has another one.
    [[nodiscard]] bool isDue(const Task& task) const;
    [[nodiscard]] std::int64_t secondsLeft(const Task& task) const;
    void AddStateInQueue(const char* state) const;

private:
    /// Null when the organizer names none. Scripts may use it for other things.
    [[nodiscard]] GGlobalTimer* timer() const;
    [[nodiscard]] GData entryOf(const Task& task, std::string_view state) const;
    void start(const char* operation, const Task& task, std::string_view state, int seconds) const;

    Tasks& m_tasks;
};

} // namespace tessarine::viewer::economy
