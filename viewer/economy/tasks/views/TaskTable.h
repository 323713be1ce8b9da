#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// The table of tasks, mini-games and generated goals, and what a click on one of its rows opens.
class TaskTable {
public:
    explicit TaskTable(Tasks& tasks) : m_tasks(tasks), m_book(tasks.book), m_object(tasks.object) {}

    /// Nothing without an economy or a table.
    void refresh() const;
    /// Without `firstShow` the window is open already, and only its contents change.
    void Show(int row, bool firstShow) const;
    void showTask(int index, bool firstShow) const;
    /// -1 for none.
    [[nodiscard]] int touchedRow() const;

private:
    /// What a row's first cell shows: the image, or without one the name of the text row.
    struct Look {
        int image = kNoId;
        int mark = kNoId;
        int textRow = kNoId;
    };

    /// A table of two columns has the time left in the second.
    [[nodiscard]] int cellsPerRow() const;
    void dropWhatHasEnded() const;
    [[nodiscard]] TaskRows::Rules rules() const;
    [[nodiscard]] Look lookOf(TaskRow row) const;
    [[nodiscard]] Look lookOfTask(const Task& task) const;
    [[nodiscard]] std::string timeLeftText(TaskRow row) const;
    void fill(GTable& table) const;
    void keepInView(GTable& table, const std::deque<TaskRow>& former) const;

    Tasks& m_tasks;
    TaskBook& m_book;
    GObject& m_object;
};

} // namespace tessarine::viewer::economy
