/*
 * Builds the designed tasks from the organizer's parameters and gives designed and plot tasks one
 * common range of indices. With 10 designed tasks, the plot task at position 2 has index 12, so
 * the indices shift when define changes the number of designed tasks.
 */
#include "viewer/economy/tasks/rules/TaskBook.h"

namespace tessarine::viewer::economy {

void TaskBook::define(const GData& params) {
    const std::vector<TaskPtr> former = std::exchange(m_designed, {});
    const bool checksNew = params.getInt("checknew", 1) != 0;
    m_indices.clear();
    for (const GDataPtr& element : params.findGroup("task")) {
        const TaskPtr task = std::make_shared<Task>(element, checksNew);
        // Progress carries over by place and id together: a task whose place has changed starts
        // afresh.
        if (const TaskPtr* same = elementAt(former, countOf(m_designed)); same && (*same)->id == task->id)
            static_cast<TaskProgress&>(*task) = **same;
        // Of two tasks with one id, the first keeps the entry.
        m_indices.try_emplace(task->id, countOf(m_designed));
        m_designed.push_back(task);
    }
}

TaskPtr TaskBook::at(int index) const {
    return index < countOf(m_designed) ? valueAt(m_designed, index, nullptr)
                                       : valueAt(plots, index - countOf(m_designed), nullptr);
}

int TaskBook::indexOf(int id) const {
    const auto found = m_indices.find(id);
    return found != m_indices.end() ? found->second : -1;
}

int TaskBook::indexOf(const Task& task) const {
    if (!task.isPlot)
        return indexOf(task.id);
    // Compares addresses, since plot tasks may share an id.
    const int position = positionOf(plots, &task, &TaskPtr::get);
    return position >= 0 ? countOf(m_designed) + position : -1;
}

void TaskBook::noteArrival(int index) {
    std::erase(active, index);
    active.push_back(index);
}

void TaskBook::forgetPlayer() {
    for (const TaskPtr& task : m_designed)
        static_cast<TaskProgress&>(*task) = {};
    plots.clear();
    games = {};
    dueExp = 0;
    unseenEnds = {};
}

void TaskBook::takeBack(int index) {
    // The index must name a task, as the result is not checked for null.
    at(index)->setStatus(Task::Status::NotReceived);
    at(index)->resetGoals();
    std::erase(active, index);
}

} // namespace tessarine::viewer::economy
