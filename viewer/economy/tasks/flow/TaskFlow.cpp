/*
 * Carries tasks from activation to their end and starts the ones that follow. checkTasks finishes
 * tasks whose conditions hold, then ends those that onTimeOver has marked; answer completes the
 * current question directly, while skip takes the price and leaves an index in m_tasks.forced for
 * the next check. Both completeTask and endTimedOutTasks finish in activateNext, which activates a
 * follower at once or gives it to TaskTimers, whose expiry returns through onDelayOver. The class
 * holds just two references, so its short-lived instances share the state kept in Tasks and its
 * book.
 */
#include "viewer/economy/tasks/flow/TaskFlow.h"

#include "viewer/base/Log.h"
#include "viewer/economy/items/GEItems.h"
#include "viewer/economy/tasks/flow/TaskConditions.h"
#include "viewer/economy/tasks/flow/TaskTimers.h"
#include "viewer/economy/tasks/generated/GeneratedGoals.h"
#include "viewer/economy/tasks/views/TaskWindows.h"

namespace tessarine::viewer::economy {

using Status = Task::Status;

void TaskFlow::ActivateTask(int index) const {
    const TaskPtr task = m_book.at(index);
    logMessage("\n\nGTaskOrganizer::ActivateTask %d\n\n", task->id);
    task->setStatus(Status::New);
    task->timedOut = false;
    m_tasks.countInParam("cnt_generated_guess");
    for (Goal& goal : task->goals) {
        // Goals of other kinds keep their progress here; for a repeated task activateNext has
        // already called resetGoals.
        if (goal.kind != Goal::Kind::Option)
            continue;
        goal.done = false;
        if (GOptions* options = m_tasks.engine.options(); options && goal.zeroesOption)
            options->setPlayerInt(goal.optionKey, 0);
    }
    m_book.noteArrival(index);
    m_tasks.object.setStateObjects("nst_new");
    // Without checksNew the clock is not started here, and TaskTimers::secondsLeft reports the
    // full limit as long as the task is New.
    if (task->checksNew)
        TaskTimers(m_tasks).SetTimerForTimeout(*task);
    for (const Condition& action : task->arrivalActions)
        runAction(action);
    m_tasks.save();
    report(m_tasks.engine, "task_activated", {{"N_lev", m_tasks.level()}, {"task_id", task->id}});
}

void TaskFlow::runAction(const Condition& action) const {
    const Widget target = m_tasks.ui[action.objectId];
    if (auto* options = dynamic_cast<GOptions*>(target.object()); options && !action.parameter.empty())
        options->setPlayerStr(action.parameter, action.value);
    else if (!action.parameter.empty())
        target.set(action.parameter, action.value);
    // The state is entered after the parameter is set, so whatever it starts finds the new value
    // in place.
    if (!action.state.empty())
        target.enter(action.state);
}

bool TaskFlow::checkTasks(bool multiple) const {
    const Economy* economy = m_tasks.economy();
    if (!economy)
        return false;
    // Copied, so that finishing a task below cannot disturb the list being walked.
    std::vector<int> candidates = m_tasks.listed.taskIndices();
    bool ended = false;
    // Before all others, since it may have been paid for.
    if (const int forced = std::exchange(m_tasks.forced, -1); m_book.at(forced) && m_book.at(forced)->isOpen()) {
        // canComplete is not asked here. The exchange has already put forced back to -1, so one
        // payment finishes one task once.
        finishChecked(forced);
        ended = true;
    }
    if (!m_tasks.items())
        return ended;
    candidates.insert(candidates.end(), m_tasks.listed.hidden.begin(), m_tasks.listed.hidden.end());
    const TaskConditions conditions(m_tasks, *economy);
    for (const int index : candidates) {
        // A forced task counts as the single ending too: with multiple false the loop then stops
        // before its first candidate.
        if (ended && !multiple)
            break;
        if (const TaskPtr task = m_book.at(index); task && conditions.canComplete(*task)) {
            finishChecked(index);
            ended = true;
        }
    }
    // Also for the goals that were found reached.
    m_tasks.save();
    // Time-outs are never put off: their timers do not come again, and the mark is not saved.
    const bool timedOut = endTimedOutTasks(conditions);
    // A time-out does not hold back a generated goal, but a completed task does unless multiple is
    // set. With multiple false, one time-out and no completion, completeFirst still runs, and the
    // result is true even if it finds nothing.
    return ((multiple || !ended) && GeneratedGoals(m_tasks).completeFirst()) || ended || timedOut;
}

void TaskFlow::selectEnded(int index) const {
    using Window = Task::Window;
    const TaskPtr shown = m_tasks.currentTask();
    const Task& ended = *m_book.at(index);
    const int windowId = shown && shown->isOpen() ? shown->windowPart(Window::Task, "who") : kNoId;
    const Widget window = m_tasks.ui[windowId];
    // The selection stays with a window in sight, unless the ended task's completion uses that
    // same window and so has to take it over.
    const bool staysOpen =
        window && window.object()->isInSight() && windowId != ended.windowPart(Window::Completion, "who");
    if (!staysOpen)
        m_tasks.select(index);
}

void TaskFlow::finishChecked(int index) const {
    const TaskPtr task = m_book.at(index);
    selectEnded(index);
    // A completed plot task has no row to be opened by.
    if (!m_tasks.object.getParamBool("autocompl") || task->isPlot)
        return completeTask(*task, {});
    // With autocompl set the task stops here: completeTask is not called, so the reward, the end
    // window and the followers do not come from this check.
    task->setStatus(Status::Completed, true);
    m_tasks.save();
}

bool TaskFlow::endTimedOutTasks(const TaskConditions& conditions) const {
    bool ended = false;
    for (const int index : m_tasks.listed.taskIndices()) {
        const TaskPtr task = m_book.at(index);
        // What was done in time waits for its turn.
        if (!task || !task->isOpen() || task->timeLimitSeconds <= 0 || !task->timedOut || conditions.canComplete(*task))
            continue;
        task->timedOut = false;
        ended = true;
        // Ending by the clock pays no reward, yet the followers start just as after a completion.
        task->setStatus(Status::Completed);
        selectEnded(index);
        TaskWindows(m_tasks).presentEnd(*task, false);
        activateNext(*task);
    }
    return ended;
}

void TaskFlow::completeTask(Task& task, Ending ending) const {
    task.setStatus(Status::Completed);
    // A lost ending leaves economy null, which skips the reward below but neither the window nor
    // the followers.
    Economy* economy = ending.won ? m_tasks.economy() : nullptr;
    // The window shows the experience first, and its button asks for it.
    if (economy && ending.showWindow)
        m_book.dueExp = plus(m_book.dueExp, task.reward.exp);
    // Saved before anything is paid, so the task is on record as completed, with its due
    // experience, by the time the reward arrives.
    m_tasks.saveNow();
    if (economy) {
        const Reward& reward = task.reward;
        economy->model.resources.addRep(reward.rep);
        // With a window and reward.exp of 50, dueExp has grown by 50 and earn gets 0 experience
        // here, leaving the 50 to payDueExp. Without a window earn gets the 50 now.
        m_tasks.earn(
            {reward.price + Price{m_tasks.repShare(reward.price.res1), 0}, ending.showWindow ? 0 : reward.exp});
    }
    m_tasks.countInParam("cnt_completed_guess");
    if (ending.showWindow)
        TaskWindows(m_tasks).presentEnd(task, ending.won);
    activateNext(task);
    report(m_tasks.engine, "task_complete",
           {{"id_task", task.id}, {"exp_level", m_tasks.level()}, {"N_act", m_tasks.listed.shownTasks}});
}

void TaskFlow::payDueExp() const {
    // Emptied and saved before it is earned, so a second call finds 0 instead of the same amount.
    const int exp = std::exchange(m_book.dueExp, 0);
    if (exp != 0)
        m_tasks.saveNow();
    m_tasks.earn({{}, plus(exp, m_tasks.repShare(exp))});
}

void TaskFlow::activateNext(Task& task) const {
    const int overtime = std::exchange(task.overtime, 0);
    for (const int id : task.next) {
        const TaskPtr next = m_book.find(id);
        // A follower that is already open or waiting is left as it is; one that was completed may
        // come round again, provided it does not await payment.
        if (!next || (next->status != Status::NotReceived && !next->isCompleted()) || next->awaitsPayment() ||
            !conditionsHold(m_tasks.object, next->arrival.conditions))
            continue;
        if (next->isCompleted())
            next->resetGoals();
        // Overtime shortens the follower's delay: 60 seconds with 20 of overtime start a timer of
        // 40. A follower without a delay starts now and the overtime is dropped.
        if (next->delaySeconds > 0) {
            next->overtime = overtime;
            TaskTimers(m_tasks).SetTimerForActivate(*next);
        } else {
            ActivateTask(m_book.indexOf(id));
            TaskTimers(m_tasks).AddStateInQueue("refresh");
        }
    }
}

void TaskFlow::answer(int slot) const {
    // A wrong slot also completes the task, as lost: no reward, but the end window is shown and
    // the followers start.
    if (const TaskPtr task = m_tasks.currentTask(); task && task->kind == Task::Kind::Question && task->isOpen())
        completeTask(*task, {.won = slot == task->guessSlot});
}

bool TaskFlow::skip() const {
    Economy* economy = m_tasks.economy();
    const TaskPtr task = m_tasks.currentTask();
    if (!economy || !task || !task->isOpen())
        return false;
    if (task->skipPrice > economy->model.resources.res2.balance) {
        if (GEItems* items = m_tasks.items())
            items->setStateObjects(IItems::kCannotPayGroup);
        return false;
    }
    economy->pay({0, task->skipPrice});
    for (const Goal& goal : task->goals) {
        for (const int index : goal.places) {
            // The kind is tested before the lookup because places holds locations for an anomaly
            // goal but monsters for a monster goal.
            if (Location* location = goal.kind == Goal::Kind::Anomaly ? economy->model.locations.at(index) : nullptr)
                location->progress.anomaly = kNoAnomaly;
        }
    }
    m_tasks.forced = m_tasks.current;
    economy->save("GTaskOrganizer::state ST_SKIP");
    economy->update();
    return true;
}

void TaskFlow::cancel(int id) const {
    // An unknown or unlisted id changes nothing. A cancelled task gives no reward and starts no
    // followers.
    if (const int index = m_book.indexOf(id); contains(m_tasks.listed.taskIndices(), index)) {
        m_book.at(index)->setStatus(Status::Completed);
        TaskTimers(m_tasks).ClearTimerForTask(*m_book.at(index));
        m_tasks.save();
    }
}

void TaskFlow::onDelayOver(int id) const {
    if (const TaskPtr task = m_book.find(id); task && !task->awaitsPayment()) {
        ActivateTask(m_book.indexOf(id));
        TaskTimers(m_tasks).AddStateInQueue("refresh");
    }
}

void TaskFlow::onTimeOver(int id, int overtimeSeconds) const {
    const TaskPtr task = m_book.find(id);
    if (!task)
        return;
    // Marks the task and no more; the queued check ends it, and may still complete it if its
    // conditions hold by then.
    task->timedOut = true;
    task->overtime = task->carriesOvertime && task->isOpen() ? overtimeSeconds : 0;
    TaskTimers(m_tasks).AddStateInQueue("refresh");
    TaskTimers(m_tasks).AddStateInQueue("check");
}

} // namespace tessarine::viewer::economy
