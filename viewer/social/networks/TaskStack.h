#pragma once

#include "viewer/social/networks/TaskParams.h"

#include <array>
#include <deque>

namespace tessarine::viewer::social {

/// Why a task failed. Scripts and the error manager see these numbers.
enum class TaskError {
    Failed = 0,
    UnknownTask = 1,
    Offline = 2,
    NoNetwork = 3,
    TimeOut = 4,
    NoParams = 5,
    Cancelled = 6,
    LoginFailed = 7,
    SessionExpired = 8,
    NoPermission = 9,
};

struct StateTask {
    int task = 0;
    /// Put in front by another task, which runs again after it.
    bool inner = false;
    std::shared_ptr<ParamBase> params;
    /// The index of the player who was there when it was asked for.
    int player = kNoId;
    /// The request whose answer it waits for; 0 for none.
    int request = 0;
    bool failed = false;
    /// The player has refused the login that this task would have needed too, and is not asked again for it.
    bool loginRefused = false;
    /// The inner tasks that have completed for this one, in order.
    std::vector<int> innerDone;
};

/// The work of one social network, one task at a time. The *head* is the task that runs; the *current* task is the
/// first that is not inner. Every call to the runner may come back in here, so the stack is read afresh after each.
class TaskStack {
public:
    static constexpr int kLoginTask = 0;

    class Runner {
    public:
        virtual ~Runner() = default;
        [[nodiscard]] virtual int currentPlayer() const = 0;
        /// It ends the task, marks it waiting or inserts another.
        virtual void executeTask(const StateTask& task) = 0;
        /// The object's own reaction, to inner tasks too.
        virtual void taskCompleted(int task) = 0;
        virtual void taskFailed(int task, TaskError error) = 0;
        /// The handler's turn. A failure that no handler takes (false) drops its task.
        virtual void reportComplete(const StateTask& task) = 0;
        virtual bool reportError(const StateTask& task, TaskError error) = 0;
    };

    /// The name is for the log.
    TaskStack(Runner& runner, const char* name) : m_runner(runner), m_name(name) {}

    /// Drops a head that has failed.
    void add(int task, std::shared_ptr<ParamBase> params = nullptr);
    void insertTask(int task);
    /// These two do nothing while the head waits.
    void stackRetry();
    void stackContinue();
    void stackClear();

    /// With a time-out of 0 the head waits for ever.
    void setTimeout(float milliseconds) { m_remainingMs = milliseconds; }
    /// Gives the number of the request that the head waits for from now on. An answer to an earlier one is too late.
    int markWaiting();
    void timer(float dt);
    void sendComplete();
    /// The failure of an inner task is that of the current one, which stays at the head for the handler to decide.
    void sendTaskError(TaskError error);
    /// The handler does not hear of the next end of a task.
    void silenceNextReport() { m_silent = true; }

    [[nodiscard]] std::size_t size() const { return m_stack.size(); }
    [[nodiscard]] bool isWaitingFor(int task) const { return isWaiting() && m_stack.front()->task == task; }
    [[nodiscard]] bool isRequestOpen(int request) const { return isWaiting() && m_stack.front()->request == request; }
    /// Those that run or wait for their turn.
    [[nodiscard]] std::vector<std::shared_ptr<const StateTask>> unfinished() const;
    [[nodiscard]] StateTask* currentTask() const;
    [[nodiscard]] bool isInnerTaskDone(int task) const;
    /// -1 for none.
    [[nodiscard]] int lastInnerTask() const;
    /// An inner task counts once the task that it served has left the stack.
    [[nodiscard]] bool wasTaskCompleted(int task) const { return isCounted(task) && m_completed[task]; }

private:
    static constexpr int kCountedCodes = 64;

    [[nodiscard]] static bool isCounted(int task) { return task >= 0 && task < kCountedCodes; }
    [[nodiscard]] bool isWaiting() const { return !m_stack.empty() && m_stack.front()->request != 0; }
    /// Logs the operation, and whether it is refused because the head waits.
    [[nodiscard]] bool mayDisturbHead(const char* operation) const;
    void executeHead();
    void removeHead();
    void count(int task);

    Runner& m_runner;
    const char* m_name;
    std::deque<std::shared_ptr<StateTask>> m_stack;
    std::array<bool, kCountedCodes> m_completed{};
    float m_remainingMs = 0;
    int m_requests = 0;
    bool m_silent = false;
};

} // namespace tessarine::viewer::social
