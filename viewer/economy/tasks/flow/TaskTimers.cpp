/*
 * Turns a task's time limit and delay into entries of the global timer, and puts states in the
 * organizer's queue. An entry is recognised by the organizer, the state and the task id, so start,
 * ClearTimerForTask and isDue must agree on those three. Without a timer nothing is started and an
 * error is logged, while the queries still give an answer.
 */
#include "viewer/economy/tasks/flow/TaskTimers.h"

#include "viewer/base/Log.h"
#include "viewer/core/scene/GGlobalTimer.h"
#include "viewer/core/scene/GStatesManager.h"

namespace tessarine::viewer::economy {
namespace {

constexpr std::string_view kTimeoutState = "time_to_timeout";
constexpr std::string_view kActivateState = "time_to_activate";

} // namespace

GGlobalTimer* TaskTimers::timer() const {
    return m_tasks.object.getParamObject<GGlobalTimer>("gltimer");
}

GData TaskTimers::entryOf(const Task& task, std::string_view state) const {
    GData entry;
    entry.setValueInt("obj", m_tasks.object.id());
    entry.setAttr("st", state);
    entry.setAttr("paramName", "taskID");
    entry.setValueInt("paramValue", task.id);
    return entry;
}

void TaskTimers::start(const char* operation, const Task& task, std::string_view state, int seconds) const {
    if (!timer())
        return logWithConsole("\nGTaskOrganizer::%s ERROR: global timer is not set up!!!", operation);
    GData entry = entryOf(task, state);
    // One left from an earlier round of the task would run out too soon.
    timer()->clear(entry);
    entry.setValueInt("time", seconds);
    timer()->add(entry);
}

void TaskTimers::SetTimerForTimeout(Task& task) const {
    if (task.timeLimitSeconds <= 0)
        return;
    logMessage("\nGTaskOrganizer::SetTimerForTimeout %d for task %d",
               times(task.timeLimitSeconds, kMillisecondsPerSecond), task.id);
    task.timedOut = false;
    start("SetTimerForTimeout", task, kTimeoutState, task.timeLimitSeconds);
}

void TaskTimers::SetTimerForActivate(Task& task) const {
    logMessage("\nGTaskOrganizer::SetTimerForActivate %d for task %d", task.delaySeconds, task.id);
    task.setStatus(Task::Status::Waiting);
    start("SetTimerForActivate", task, kActivateState,
          std::max(minus(task.delaySeconds, std::exchange(task.overtime, 0)), 1));
    m_tasks.save();
}

void TaskTimers::ClearTimerForTask(const Task& task) const {
    if (task.timeLimitSeconds <= 0 || !timer())
        return;
    logMessage("\nGTaskOrganizer::ClearTimerForTask %d", task.id);
    // Removes the time-out entry alone; one for activation has another state and stays.
    timer()->clear(entryOf(task, kTimeoutState));
}

bool TaskTimers::isDue(const Task& task) const {
    // Also true for a waiting task when there is no timer at all, since nothing would ever wake
    // it.
    return task.status == Task::Status::Waiting &&
           !(timer() && timer()->timerOf(m_tasks.object.id(), kActivateState, std::to_string(task.id)));
}

std::int64_t TaskTimers::secondsLeft(const Task& task) const {
    // It runs from its opening.
    if (task.status == Task::Status::New && !task.checksNew)
        return task.timeLimitSeconds;
    return timer() ? boundedTime(timer()->timeLeft(m_tasks.object.id(), std::to_string(task.id))) : 0;
}

void TaskTimers::AddStateInQueue(const char* state) const {
    auto* manager = m_tasks.object.getParamObject<GStatesManager>("stman");
    if (!manager)
        return logWithConsole("\nGTaskOrganizer::AddStateInQueue ERROR: state manager is not set up!!!");
    logMessage("\nGTaskOrganizer::AddStateInQueue %s", state);
    // The state has to be in the queue before the manager is told to move on.
    manager->add({m_tasks.object.id(), state});
    m_tasks.ui["stman"].enter("next");
}

} // namespace tessarine::viewer::economy
