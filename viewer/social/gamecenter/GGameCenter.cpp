/*
 * Runs the game's dealings with a platform's game service, which the engine's factory creates at
 * the first initialisation. Scores, achievements, service windows and cloud choices are handled at
 * once in enterState; login, logout and social requests go through the task queue to executeTask,
 * and the service answers through the listener methods. Cloud events are queued when they arrive
 * and handled in advance. The parameter "gc_login" mirrors the login state, and m_offline, set
 * when there is no usable service, keeps queued tasks from reaching a null m_service.
 */
#include "viewer/social/gamecenter/GGameCenter.h"

#include "viewer/base/Log.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/common/DebugFiles.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/gamecenter/GAchievementItem.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

using Kind = GameServiceKind;

constexpr int kListRows = 64;

void keepOfflineReport(const std::string& report) {
    appendToLogFile("gamecenter.log", report);
    logMessage("%s", report.c_str());
}

/// Scene objects on other screens do not hear of a screen change, but services do.
struct ScreenChangeRelay final : IGService {
    explicit ScreenChangeRelay(Engine& engine) : engine(engine) {}
    // The object is looked up at each change instead of being kept, since the relay lives among
    // the engine's services and the scene object may be gone or replaced.
    void onScreenChange() override {
        if (GGameCenter* gameCenter = GGameCenter::instance(engine))
            gameCenter->onScreenChange();
    }

    Engine& engine;
};

} // namespace

StateNames GGameCenter::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Authenticate, "authenticate", "Logs the player in"},
        {State::Logout, "logout", "Logs the player out"},
        {State::Score, "score", "Reports the score"},
        {State::Achievement, "achievement", "Reports the achievement in \"achievement\" and \"percent\""},
        {State::ScoreShow, "score_show", "Shows the leaderboard"},
        {State::AchievementsShow, "achievements_show", "Shows the service's achievements"},
        {State::ShowSettings, "show_settings", "Shows the service's settings"},
        {State::CloudApply, "cloud_apply", "Takes over the game kept in the cloud"},
        {State::CloudCancel, "cloud_cancel", "Keeps no game in the cloud"},
        {State::CloudCheck, "cloud_check", "Asks again about the game in the cloud"},
        {State::CloudDelete, "cloud_delete", "Only writes to the log; the game stays in the cloud"},
        {State::Local, "local", "Lists the achievements in the table"},
        {State::GetMe, "get_me", "Asks for the player's name"},
        {State::GetFriends, "get_friends", "Asks for the friends who play"},
        {State::GetInvitableFriends, "get_invitable_friends", "Asks for the friends who do not play yet"},
        {State::GetRequests, "get_requests", "Asks for requests from friends"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

GGameCenter* GGameCenter::instance(const Engine& engine) {
    auto* gameCenter = dynamic_cast<GGameCenter*>(engine.singletons.gameCenter.get());
    if (gameCenter)
        gameCenter->ensureInit();
    return gameCenter;
}

void GGameCenter::onLoaded() {
    if (engine().singletons.gameCenter) {
        logWithConsole("\nGGameCenter::GGameCenter ERROR: Gamecenter already exists");
        flushLog();
    }
    engine().singletons.gameCenter = {this, lifeToken()};
    engine().services.registerService<ScreenChangeRelay>(engine());
}

void GGameCenter::onDestroy() {
    GSocialCommon::onDestroy();
    m_cloudEvents.clear();
}

void GGameCenter::readParams() {
    // Creating the service again would destroy one that may still have a task to answer, so later
    // initialisations leave it and "gc_login" alone.
    if (initCount() > 1)
        return;
    createService();
    m_offline = !m_service || !m_service->isAvailable();
    const bool isGoogle = m_kind == Kind::Google && !m_offline;
    // With a usable Google service an earlier login is not taken over: the value starts at 0 until
    // the service confirms it. Otherwise a value already there is kept, and a missing one, read as
    // -1, becomes 0.
    if (isGoogle || getParamInt("gc_login", -1) == -1)
        params().setValueInt("gc_login", 0);
    m_cloud.setUp(isGoogle ? m_service.get() : nullptr);
}

void GGameCenter::createService() {
    auto* factory = engine().services.find<IGCServiceFactory>();
    if (!factory)
        return;
    const std::string mode = engine().config.getIcfValue("GameCenter", "mode");
    const bool wantsGoogle = mode.empty() ? getParamInt("google") > 0 : mode == "android_google";
    // The factory's fixed kind wins if it has one. Otherwise the mode "android_google" means
    // Google and any other text Amazon; only an empty mode leaves the choice to the parameter
    // "google".
    m_kind = factory->fixedKind().value_or(wantsGoogle ? Kind::Google : Kind::Amazon);
    if (m_kind == Kind::None)
        return;
    m_service = factory->create(m_kind, *this);
    if (!m_service) {
        logMessage("\nGFactory::Create creator for class %s not found!", m_kind == Kind::Ios      ? "ios"
                                                                         : m_kind == Kind::Amazon ? "amazon"
                                                                                                  : "google");
        flushLog();
    }
}

void GGameCenter::advance(int elapsedMs) {
    ensureInit();
    GSocialCommon::timer(static_cast<float>(elapsedMs));
    // The queue is emptied before the first event is handled. An event that arrives during the
    // loop lands in the new, empty queue and waits for the next call, rather than upsetting the
    // vector being walked.
    for (const CloudEvent& event : std::exchange(m_cloudEvents, {}))
        m_cloud.handle(event);
    // Both clouds and the game service also bring achievements.
    m_achievements.countCompleted();
}

void GGameCenter::enterState(int code) {
    ensureInit();
    switch (const auto asked = static_cast<State>(code)) {
    case State::Score:
        return reportScore(params().getInt64("score"));
    case State::Achievement:
        return reportAchievement(getParamStr("achievement"), getParamInt("percent", kComplete));
    case State::ScoreShow:
    case State::AchievementsShow:
    case State::ShowSettings:
        return showServiceWindow(asked);
    case State::CloudApply:
        return m_cloud.accept();
    case State::CloudCancel:
        return m_cloud.switchOff();
    case State::CloudCheck:
        return m_cloud.askAgain();
    case State::CloudDelete:
        if (m_kind == Kind::Google)
            logMessage("\nGGameCenter::deleteCloudData. slot = %d", 0);
        return;
    case State::Local:
        return fillLocalAchievements();
    default:
        return tasks().add(code);
    }
}

void GGameCenter::reportScore(std::int64_t score) {
    ensureInit();
    const std::string category = m_achievements.platformCategoryName(m_kind);
    const std::string report = formatText("\nGGameCenter::reportScore category = %s, score = %lld\n", category.c_str(),
                                          static_cast<long long>(score));
    // Offline also covers a service that exists but is not available. Such a service still gets
    // the score below, besides the entry in the log file.
    if (m_offline)
        keepOfflineReport(report);
    logMessage("%s", report.c_str());
    if (m_service)
        m_service->reportScore(category, score);
}

void GGameCenter::reportAchievement(const std::string& name, int percent) {
    ensureInit();
    const std::string platformId = m_achievements.platformAchievementName(m_kind, name);
    // Progress is kept under the game's own name, while the service gets the platform's id with
    // both the new total and this step: with 80 stored and 30 reported it receives 100 and 30.
    const int total = m_achievements.addProgress(name, percent);
    const std::string report =
        formatText("\nGGameCenter::reportAchievement achievement = %s, percent = %d", platformId.c_str(), total);
    if (m_offline)
        keepOfflineReport(report);
    logMessage("%s\n", report.c_str());
    if (m_service)
        m_service->reportAchievement(platformId, total, percent);
    const std::optional<std::string> url = m_achievements.marketAchievementName(name);
    if (IFacebook* facebook = engine().singletons.facebook; facebook && url && total >= kComplete)
        facebook->stPostStory({"achieve", "achievement", *url}, false);
}

void GGameCenter::showServiceWindow(State window) {
    engine().navigation.shortenNextFrame = true;
    if (window == State::ScoreShow) {
        const std::string category = m_achievements.platformCategoryName(m_kind);
        logMessage("\nGGameCenter::showLeaderboards category = %s\n", category.c_str());
        if (m_service)
            m_service->showLeaderboards(category);
    } else if (m_service) {
        window == State::AchievementsShow ? m_service->showAchievements() : m_service->showSettings();
    }
}

void GGameCenter::fillLocalAchievements() {
    auto* table = linked<GTable>(*this, "loctable");
    auto* item = linked<GAchievementItem>(*this, "loctemplate");
    if (!table || !item)
        return;
    // GAchievementItem::fill reads this list by row number, so it must be complete before
    // refillRows. Entries follow the order of the "ach" elements, and entering the state again
    // rebuilds them with the present progress.
    m_localAchievements.clear();
    for (const GDataPtr& entry : params().findGroup("ach"))
        m_localAchievements.push_back(
            {entry->getInt("achText", kNoId), m_achievements.progressOf(entry->getStr("achID"))});
    refillRows(table, item, m_localAchievements.size());
}

void GGameCenter::executeTask(const StateTask& task) {
    logMessage("\nGGameCenter::executeTask: task: %d, inner: %d", task.task, task.inner);
    const auto code = static_cast<State>(task.task);
    tasks().setTimeout(code == State::Authenticate || code == State::PostRequest ? 0 : kTaskTimeoutMs);
    // The range test relies on the order of State, where the social tasks run from GetMe to
    // PostStory. States that enterState handles itself count as unknown here. As this test comes
    // before the offline one, an unknown task is reported as such even offline.
    if (code != State::Authenticate && code != State::Logout && (code < State::GetMe || code > State::PostStory)) {
        logMessage("\nGGameCenter::executeTask: unknown task: %d", task.task);
        tasks().sendTaskError(TaskError::UnknownTask);
    } else if (m_offline) {
        // Past this branch m_service is set, as m_offline is true without a service; authenticate,
        // logout and executeSocialTask use the pointer without a test.
        tasks().sendTaskError(TaskError::Offline);
    } else if (code == State::Authenticate) {
        authenticate();
    } else if (code == State::Logout) {
        logout();
    } else if (code == State::PostStory) {
        // No game service has stories.
        tasks().stackContinue();
    } else if (passesPreamble() && hasParamsFor(code)) {
        executeSocialTask(task);
    }
}

bool GGameCenter::hasParamsFor(State task) {
    // Tasks before PostScore in State need no parameter object. PostStory would fall into the last
    // case, but executeTask ends it before coming here.
    return task < State::PostScore || requireParams<ParamBase>(task == State::PostScore     ? "gcPostScore"
                                                               : task == State::PostRequest ? "gcPostRequest"
                                                                                            : "gcDeleteRequest");
}

void GGameCenter::executeSocialTask(const StateTask& task) {
    const auto code = static_cast<State>(task.task);
    const bool needsLeaderboard = code == State::GetMe || code == State::GetFriends || code == State::PostScore;
    // Social tasks are for Google alone; other kinds get the offline error even with a working
    // service.
    if (m_kind != Kind::Google) {
        tasks().sendTaskError(TaskError::Offline);
    } else if (needsLeaderboard && m_achievements.platformCategoryName(m_kind).empty()) {
        tasks().sendTaskError(TaskError::Failed);
    } else if (code == State::PostScore) {
        tasks().sendComplete();
    } else {
        tasks().markWaiting();
        m_service->startTask(*this, task, kListRows);
    }
}

void GGameCenter::authenticate() {
    if (isLoggedIn())
        return tasks().sendComplete();
    if (m_kind == Kind::Google && !engine().host.isOnline())
        return tasks().sendTaskError(TaskError::NoNetwork);
    // The mark comes first because onAuthenticated settles the login only if it is waiting; an
    // answer given from within the call would otherwise be lost.
    tasks().markWaiting();
    m_service->authenticate(params().has("cloud_major"));
}

void GGameCenter::logout() {
    m_service->logout();
    setLoggedIn(false);
    setStateObjects("deauthst");
    tasks().sendComplete();
}

// A service may log the player in by itself. That is no answer to whatever other task waits.
void GGameCenter::onAuthenticated(bool success) {
    if (tasks().isWaitingFor(kLoginTask))
        success ? tasks().sendComplete() : tasks().sendTaskError(TaskError::Failed);
    // This part also follows a login that no task asked for, so the cloud game is loaded then too.
    if (success) {
        m_cloud.startCloudLoad();
        m_service->afterLogin();
    }
}

void GGameCenter::onAchievementProgress(const std::string& platformId, int percent) {
    m_achievements.storePlatformProgress(m_kind, platformId, percent);
}

bool GGameCenter::isLoggedIn() {
    // Ios goes by the stored "gc_login" alone, and None is never logged in. The other kinds ask
    // the service and write its answer back to the parameter, so merely asking also corrects a
    // stale value.
    if (m_kind == Kind::None || m_kind == Kind::Ios)
        return m_kind == Kind::Ios && getParamInt("gc_login") > 0;
    const bool loggedIn = m_service && m_service->isLoggedIn();
    setLoggedIn(loggedIn);
    return loggedIn;
}

void GGameCenter::setLoggedIn(bool loggedIn) {
    params().setValueInt("gc_login", loggedIn);
    // A later logout leaves this at 1, so it tells that there has been a Google login, not that
    // there is one now.
    if (loggedIn && m_kind == Kind::Google)
        params().setValueInt("gc_login_google", 1);
}

void GGameCenter::checkLogin() {
    if (m_kind != Kind::Google)
        return;
    const int before = getParamInt("gc_login");
    logMessage("\nGGameCenter::timer -> gc_login: prev = %d, new = %d\n", before, 0);
    // The value drops to 0 without asking the service; the next isLoggedIn call brings it up to
    // date. "deauthst" is set only if the value was 1, so a player who was not logged in does not
    // set it off.
    setLoggedIn(false);
    if (before == 1)
        setStateObjects("deauthst");
}

void GGameCenter::taskCompleted(int task) {
    if (task != kLoginTask)
        return;
    setLoggedIn(true);
    setStateObjects("authst");
    logSocialEvent("social_login");
}

void GGameCenter::taskFailed(int task, TaskError error) {
    if (task == kLoginTask)
        setStateObjects("autherrst");
    // The base class still gets every failure, the login's included, after the state objects are
    // set.
    GSocialCommon::taskFailed(task, error);
}

} // namespace tessarine::viewer::social
