#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/social/networks/TaskStack.h"
#include "viewer/social/pictures/IPictureLoaderService.h"

#include <set>

namespace tessarine::viewer::social {

class GSocialCommon;

/// Hears how the tasks of a social network end. After a failure it retries, skips or cancels.
class SocialHandler {
public:
    virtual ~SocialHandler() = default;
    virtual void onTaskComplete(GSocialCommon& network, const StateTask& task) = 0;
    virtual void onTaskError(GSocialCommon& network, const StateTask& task, TaskError error) = 0;
    /// For a platform layer that has something for the game to react to.
    virtual void onStateFromSocialNet() = 0;
};

/// The base of the objects that work through a social network. Each job is a task on its stack, and what the network
/// delivers is stored in the object's own parameters: "me", "friends" and "requests".
class GSocialCommon : public GObject, public Keeper, public IPictureLoadHandler, private TaskStack::Runner {
public:
    /// As analytics events and a friend's "snflag" give it.
    enum class Network { Facebook = 0, GameService = 1 };
    /// The jobs that every network has, under task codes of its own.
    enum class Job {
        GetMe,
        GetFriends,
        GetInvitableFriends,
        GetRequests,
        PostScore,
        PostRequest,
        DeleteRequest,
        PostStory
    };
    static constexpr int kLoginTask = TaskStack::kLoginTask;
    static constexpr float kTaskTimeoutMs = 30'000;

    GSocialCommon(Engine& engine, GDataPtr params, const char* className);

    void timer(float dt) override;

    [[nodiscard]] virtual Network network() const = 0;
    [[nodiscard]] virtual int taskOf(Job job) const = 0;
    [[nodiscard]] virtual bool isLoggedIn() = 0;
    /// Its platform part is missing or did not start, and every task fails.
    [[nodiscard]] bool isOffline() const { return m_offline; }
    [[nodiscard]] TaskStack& tasks() { return m_tasks; }

    void request(Job job, std::shared_ptr<ParamBase> params = nullptr) { m_tasks.add(taskOf(job), std::move(params)); }
    void stPostScore(std::int64_t score, const std::string& data, bool forced);
    void stPostRequest(const AppRequest& appRequest, bool forced, std::any purpose = {});
    void stDeleteRequest(const std::string& messageId, bool forced);
    void stPostStory(const Story& story, bool forced);

    /// The checks before a task that needs a login. False when the task has failed, was dropped or waits for the login.
    [[nodiscard]] bool passesPreamble();
    /// The current task's record. Without one the task fails, and the log names the operation.
    template <typename Params>
    [[nodiscard]] Params* requireParams(const char* operation) {
        const StateTask* task = m_tasks.currentTask();
        auto* found = task ? dynamic_cast<Params*>(task->params.get()) : nullptr;
        if (!found)
            failWithoutParams(operation);
        return found;
    }
    void logSocialEvent(const std::string& name) const;

    /// The picture's id arrives in the element's "picture". This object owns it.
    void loadPicture(const GDataPtr& person, const std::string& url);
    void dropPicture(const GData& person);
    void dropPictureRequests() const;
    /// Removes "me" and "friends" with their pictures.
    void forgetPeople();

    Handle<SocialHandler> handler;

protected:
    void onDestroy() override;
    /// Shows it through the error manager, which gets the task as its code.
    void taskFailed(int task, TaskError error) override;

    bool m_offline = false;

private:
    [[nodiscard]] int currentPlayer() const override;
    void reportComplete(const StateTask& task) override;
    bool reportError(const StateTask& task, TaskError error) override;
    void OnPictureLoadComplete(GData& target, const std::string& url, int clipId) override;
    void OnPictureLoadError(GData& target, const std::string& url, int errorCode) override;
    [[nodiscard]] bool checkBackgroundTask();
    void askForLogin();
    void failWithoutParams(const char* operation);

    TaskStack m_tasks;
    std::set<int> m_pictures;
};

} // namespace tessarine::viewer::social
