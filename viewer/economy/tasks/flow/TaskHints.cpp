/*
 * Chooses a task and gives its next hint: an action on a widget together with a text. The for...
 * methods differ in where they look, and most pass their candidates to forFirstOf, which stops at
 * the first open task with hints; forCurrent goes straight to give and does not ask whether the
 * task is open.
 */
#include "viewer/economy/tasks/flow/TaskHints.h"

namespace tessarine::viewer::economy {

void TaskHints::forCurrent() const {
    if (const TaskPtr task = m_tasks.currentTask(); task && !task->hints.empty())
        give(*task, false);
}

void TaskHints::forLatest() const {
    forFirstOf({m_tasks.book.active.rbegin(), m_tasks.book.active.rend()});
}

void TaskHints::forTopRow() const {
    forFirstOf(m_tasks.listed.taskIndices());
}

void TaskHints::forId(int id) const {
    forFirstOf({m_tasks.book.indexOf(id)});
}

void TaskHints::forHidden() const {
    if (const TaskPtr task = forFirstOf({valueAt(m_tasks.listed.hidden, 0, -1)}, true))
        report(m_tasks.engine, "to_hint", {{"id_task", task->id}});
}

TaskPtr TaskHints::forFirstOf(const std::vector<int>& indices, bool textFirst) const {
    for (const int index : indices) {
        if (TaskPtr task = m_tasks.book.at(index); task && task->isOpen() && !task->hints.empty()) {
            give(*task, textFirst);
            return task;
        }
    }
    return nullptr;
}

void TaskHints::give(Task& task, bool textFirst) const {
    // An index, not a count: with 3 hints it goes from 0 to 1 to 2 and then stays at 2, repeating
    // the last hint. Callers must rule out an empty list, which would leave clamp an upper bound
    // of -1.
    task.hintsShown = std::clamp(plus(task.hintsShown, 1), 0, countOf(task.hints) - 1);
    task.dirty = true;
    m_tasks.save();
    const Hint& hint = *elementAt(task.hints, task.hintsShown);
    const Widget target = m_tasks.ui[hint.action.objectId];
    if (textFirst)
        m_tasks.ui[hint.textObjectId].showText(hint.text);
    if (!hint.action.parameter.empty() && !hint.action.value.empty())
        target.set(hint.action.parameter, hint.action.value);
    if (!hint.action.state.empty())
        target.enter(hint.action.state);
    if (!textFirst)
        m_tasks.ui[hint.textObjectId].showText(hint.text);
}

} // namespace tessarine::viewer::economy
