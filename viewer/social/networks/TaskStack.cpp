#include "viewer/social/networks/TaskStack.h"

#include "viewer/base/Log.h"

namespace tessarine::viewer::social {

void TaskStack::add(int task, std::shared_ptr<ParamBase> params) {
    m_stack.push_back(std::make_shared<StateTask>(
        StateTask{.task = task, .params = std::move(params), .player = m_runner.currentPlayer()}));
    logMessage("\nGSocialCommon(%s)::state: %d, stack-size: %zu", m_name, task, size());
    const StateTask& head = *m_stack.front();
    if (head.request != 0) {
        logMessage("\nGSocialCommon(%s)::state: add to queue task: %d, waiting result from task: %d(%s)", m_name, task,
                   head.task, head.inner ? "inner" : "common");
    } else if (head.failed) {
        stackContinue();
    } else {
        executeHead();
    }
}

void TaskStack::insertTask(int task) {
    m_stack.push_front(std::make_shared<StateTask>(StateTask{.task = task, .inner = true}));
    logMessage("\nGSocialCommon(%s)::insertTask: task:%d, so stack-size: %zu", m_name, task, size());
    stackRetry();
}

void TaskStack::executeHead() {
    const std::shared_ptr<StateTask> head = m_stack.front();
    head->failed = false;
    m_runner.executeTask(*head);
}

bool TaskStack::mayDisturbHead(const char* operation) const {
    logMessage("\nGSocialCommon(%s)::%s: stack-size: %zu", m_name, operation, size());
    if (isWaiting())
        logMessage(". Discard, because task waiting for a result: %d", m_stack.front()->task);
    return !isWaiting();
}

void TaskStack::stackRetry() {
    if (mayDisturbHead("stackRetry") && !m_stack.empty())
        executeHead();
}

void TaskStack::stackContinue() {
    if (!mayDisturbHead("stackContinue"))
        return;
    if (!m_stack.empty()) {
        logMessage("\nGSocialCommon(%s)::stackContinue: deleteItems [0] task: %d, inner: %d", m_name,
                   m_stack.front()->task, m_stack.front()->inner);
        removeHead();
    }
    stackRetry();
}

void TaskStack::stackClear() {
    logMessage("\nGSocialCommon(%s)::stackClear", m_name);
    m_stack.clear();
    m_remainingMs = 0;
}

void TaskStack::removeHead() {
    for (const int task : m_stack.front()->innerDone)
        count(task);
    m_stack.pop_front();
}

void TaskStack::count(int task) {
    if (isCounted(task))
        m_completed[task] = true;
}

int TaskStack::markWaiting() {
    if (!m_stack.empty())
        m_stack.front()->request = ++m_requests;
    return m_requests;
}

void TaskStack::timer(float dt) {
    if (isWaiting() && m_remainingMs > 0 && (m_remainingMs -= dt) <= 0)
        sendTaskError(TaskError::TimeOut);
}

void TaskStack::sendComplete() {
    logMessage("\nGSocialCommon(%s)::sendComplete", m_name);
    if (m_stack.empty()) {
        logMessage("\nGSocialCommon(%s)::sendComplete: no task for SocialHandler::onTaskComplete apply", m_name);
        return;
    }
    const std::shared_ptr<StateTask> done = m_stack.front();
    const bool silent = !done->inner && std::exchange(m_silent, false);
    removeHead();
    const std::size_t left = size();
    if (StateTask* served = done->inner ? currentTask() : nullptr)
        served->innerDone.push_back(done->task);
    if (done->task == kLoginTask) {
        for (const auto& each : m_stack)
            each->loginRefused = false;
    }
    m_runner.taskCompleted(done->task);
    logMessage("\nGSocialCommon(%s)::sendTaskComplete delete task %d, so stack-size:%zu", m_name, done->task, left);
    if (!done->inner) {
        count(done->task);
        logMessage("\nGSocialCommon(%s)::sendComplete: mEventHandler->onTaskComplete: %d", m_name, done->task);
        if (!silent)
            m_runner.reportComplete(*done);
    }
    // A task that was added meanwhile has started the head, which may even have failed already.
    if (m_stack.empty() || (left > 0 && !m_stack.front()->failed))
        stackRetry();
}

void TaskStack::sendTaskError(TaskError error) {
    logMessage("\nGSocialCommon(%s)::sendTaskError %d", m_name, static_cast<int>(error));
    const bool loginLost =
        error == TaskError::SessionExpired || (!m_stack.empty() && m_stack.front()->task == kLoginTask &&
                                               (error == TaskError::LoginFailed || error == TaskError::Failed));
    while (!m_stack.empty() && m_stack.front()->inner)
        removeHead();
    if (m_stack.empty()) {
        logMessage("\nGSocialCommon(%s)::sendErrorEvent: no task to apply SocialHandler::onTaskError", m_name);
        return;
    }
    const std::shared_ptr<StateTask> head = m_stack.front();
    const bool silent = std::exchange(m_silent, false);
    logMessage("\nGSocialCommon(%s)::sendErrorEvent: stack-size: %zu", m_name, size());
    logMessage("\nGSocialCommon(%s)::sendErrorEvent: error (task, error): %d, %d", m_name, head->task,
               static_cast<int>(error));
    head->failed = true;
    head->request = 0;
    // What the inner tasks have found out went with the login, and is asked for again.
    if (error == TaskError::SessionExpired)
        head->innerDone.clear();
    for (const auto& other : m_stack)
        other->loginRefused = other->loginRefused || (loginLost && other != head);
    if (!head->loginRefused)
        m_runner.taskFailed(head->task, error);
    const bool taken = !silent && m_runner.reportError(*head, error);
    if (!taken && !m_stack.empty() && m_stack.front() == head)
        stackContinue();
}

std::vector<std::shared_ptr<const StateTask>> TaskStack::unfinished() const {
    std::vector<std::shared_ptr<const StateTask>> tasks(m_stack.begin(), m_stack.end());
    std::erase_if(tasks, [](const auto& each) { return each->failed; });
    return tasks;
}

StateTask* TaskStack::currentTask() const {
    const auto found = std::ranges::find(m_stack, false, &StateTask::inner);
    return found != m_stack.end() ? found->get() : nullptr;
}

bool TaskStack::isInnerTaskDone(int task) const {
    const StateTask* current = currentTask();
    return current && std::ranges::count(current->innerDone, task) > 0;
}

int TaskStack::lastInnerTask() const {
    const StateTask* current = currentTask();
    return current && !current->innerDone.empty() ? current->innerDone.back() : -1;
}

} // namespace tessarine::viewer::social
