#pragma once

#include "viewer/social/gamecenter/Achievements.h"
#include "viewer/social/gamecenter/PlatformCloudSave.h"

namespace tessarine::viewer::social {

/// Connects a game to the platform's game service. Without one it is offline: it keeps the achievements' progress in
/// the options, can list them in a table, and appends its reports to "gamecenter.log".
class GGameCenter : public GSocialCommon, public IGameCenter, private IGCServiceListener {
public:
    static constexpr ClassInfo kClass{"GGameCenter", "gamecenter", TypeCode{39}};
    /// Its states, and after them the tasks that have no name.
    enum class State {
        Authenticate,
        Logout,
        Score,
        Achievement,
        ScoreShow,
        AchievementsShow,
        ShowSettings,
        CloudApply,
        CloudCancel,
        CloudCheck,
        CloudDelete,
        Local,
        GetMe,
        GetFriends,
        GetInvitableFriends,
        GetRequests,
        PostScore,
        PostRequest,
        DeleteRequest,
        PostStory
    };
    struct GLocalAchievementInfo {
        int textId = kNoId;
        int percent = 0;
    };

    GGameCenter(Engine& engine, GDataPtr params) : GSocialCommon(engine, std::move(params), kClass.name) {}
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;
    /// The layout's game service object, or null.
    [[nodiscard]] static GGameCenter* instance(const Engine& engine);

    void onLoaded() override;
    /// Its time comes through `advance`.
    void timer(float) override {}

    Network network() const override { return Network::GameService; }
    int taskOf(Job job) const override { return static_cast<int>(State::GetMe) + static_cast<int>(job); }
    bool isLoggedIn() override;

    void reportAchievement(const std::string& name, int percent) override;
    void reportScore(std::int64_t score) override;
    void advance(int elapsedMs) override;
    void saveToCloud() override { m_cloud.saveToCloud(); }
    void checkLogin() override;
    void onScreenChange() { m_cloud.onScreenChange(); }

    /// The rows that the state "local" has made.
    [[nodiscard]] const std::vector<GLocalAchievementInfo>& localAchievements() const { return m_localAchievements; }

protected:
    void readParams() override;
    void enterState(int code) override;
    void onDestroy() override;

private:
    void executeTask(const StateTask& task) override;
    void taskCompleted(int task) override;
    void taskFailed(int task, TaskError error) override;
    void onAuthenticated(bool success) override;
    void onAchievementProgress(const std::string& platformId, int percent) override;
    void onCloudEvent(CloudEvent event) override { m_cloudEvents.push_back(std::move(event)); }

    void createService();
    void authenticate();
    void logout();
    void executeSocialTask(const StateTask& task);
    [[nodiscard]] bool hasParamsFor(State task);
    void setLoggedIn(bool loggedIn);
    void showServiceWindow(State window);
    void fillLocalAchievements();

    GameServiceKind m_kind = GameServiceKind::None;
    std::unique_ptr<IGCService> m_service;
    Achievements m_achievements{*this};
    PlatformCloudSave m_cloud{*this};
    std::vector<CloudEvent> m_cloudEvents;
    std::vector<GLocalAchievementInfo> m_localAchievements;
};

} // namespace tessarine::viewer::social
