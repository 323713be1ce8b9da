#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

class TaskConditions;

/// Takes tasks from their arrival to their end: by a check, an answer, a price, the clock or a cancellation.
class TaskFlow {
public:
    /// How a task is completed.
    struct Ending {
        bool showWindow = true;
        bool won = true;
    };

    explicit TaskFlow(Tasks& tasks) : m_tasks(tasks), m_book(tasks.book) {}

    void ActivateTask(int index) const;
    /// Completes the first task that can be, or all of them. Tells whether any task or generated goal has ended.
    bool checkTasks(bool multiple) const;
    void completeTask(Task& task, Ending ending) const;
    void payDueExp() const;

    /// These two are about the current task.
    void answer(int slot) const;
    /// Tells whether it has been paid for, and is now left to the check.
    [[nodiscard]] bool skip() const;
    void cancel(int id) const;

    /// The global timer's two calls.
    void onDelayOver(int id) const;
    void onTimeOver(int id, int overtimeSeconds) const;

private:
    void runAction(const Condition& action) const;
    /// A window that stays open is still about the task that it shows.
    void selectEnded(int index) const;
    void finishChecked(int index) const;
    bool endTimedOutTasks(const TaskConditions& conditions) const;
    void activateNext(Task& task) const;

    Tasks& m_tasks;
    TaskBook& m_book;
};

} // namespace tessarine::viewer::economy
