#pragma once

#include "viewer/economy/tasks/rules/TaskBook.h"

#include <deque>

namespace tessarine::viewer::economy {

/// What a row of the task table stands for.
struct TaskRow {
    enum class Kind { Task, GuessWho, Roulette, Eraser, GuessYear, GeneratedGoal };

    friend bool operator==(TaskRow, TaskRow) = default;
    /// For the log: a task's index, or below 0 the other kinds in their order.
    [[nodiscard]] int code() const { return kind == Kind::Task ? index : -static_cast<int>(kind) - index; }

    Kind kind = Kind::Task;
    /// Of the task or the generated goal.
    int index = 0;
};

/// The rows of the task table, in their order, as the last refresh found them.
struct TaskRows {
    enum class Order { NewFirst, NewFirstByArrival, ByArrival, AsDesigned, LatestFirst, CompletedFirst };
    struct Rules {
        Order order = Order::NewFirst;
        int level = 0;
        /// Tasks about anomalies wait while an effect overrides them.
        bool anomaliesOverridden = false;
        std::function<bool(const Task&)> isHiddenInMarket = {};
    };

    TaskRows() = default;
    /// Also opens the hidden tasks, which nobody can click.
    TaskRows(const TaskBook& book, const Rules& rules);

    /// The indices of the tasks that have a row.
    [[nodiscard]] std::vector<int> taskIndices() const;

    std::deque<TaskRow> rows;
    /// The open tasks without a row.
    std::vector<int> hidden;
    int shownTasks = 0;
    /// Of the designed tasks; it makes the mini-games due.
    int completedCount = 0;

private:
    void addDesigned(const TaskBook& book, const Rules& rules);
    void add(TaskRow row, bool atTop) { atTop ? rows.push_front(row) : rows.push_back(row); }
};

} // namespace tessarine::viewer::economy
