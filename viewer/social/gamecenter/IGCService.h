#pragma once

#include "viewer/social/networks/GSocialCommon.h"

namespace tessarine::viewer::social {

enum class GameServiceKind { None, Ios, Amazon, Google };

/// What the platform's cloud storage reports.
struct CloudEvent {
    enum class Kind { Update, Load, Conflict, Resolve, Delete };
    static constexpr int kStatusOk = 0;
    static constexpr int kStatusNoCopy = 2002;

    Kind kind = Kind::Update;
    int status = kStatusOk;
    /// Its texts are not to be used.
    bool discard = false;
    std::optional<std::string> conflictToken;
    /// Options trees as XML.
    std::optional<std::string> localData;
    std::optional<std::string> serverData;
};

/// Hears from the platform's game service, in a later frame than the call that it answers.
class IGCServiceListener {
public:
    virtual ~IGCServiceListener() = default;
    virtual void onAuthenticated(bool success) = 0;
    virtual void onAchievementProgress(const std::string& platformId, int percent) = 0;
    virtual void onCloudEvent(CloudEvent event) = 0;
};

/// A platform's game service: login, leaderboards, achievements and, for the Google kind, friends and a cloud copy.
class IGCService {
public:
    virtual ~IGCService() = default;
    [[nodiscard]] virtual bool isAvailable() = 0;
    virtual void authenticate(bool withCloud) = 0;
    virtual void afterLogin() = 0;
    virtual void logout() = 0;
    [[nodiscard]] virtual bool isLoggedIn() = 0;

    virtual void reportAchievement(const std::string& platformId, int totalPercent, int addedPercent) = 0;
    virtual void reportScore(const std::string& platformId, std::int64_t score) = 0;
    virtual void showAchievements() = 0;
    virtual void showLeaderboards(const std::string& platformId) = 0;
    virtual void showSettings() = 0;

    /// The task waits. The service stores what it gets in the network's parameters, as Facebook's answers are stored,
    /// and ends the task on the network's stack.
    virtual void startTask(GSocialCommon& network, const StateTask& task, int rows) = 0;

    virtual void loadCloudCopy() = 0;
    virtual void saveCloudCopy(const std::string& options) = 0;
    virtual void resolveCloudConflict(const std::string& token, const std::string& options) = 0;
};

/// Makes the game services of a platform, among the engine's services. The desktop has none.
class IGCServiceFactory {
public:
    virtual ~IGCServiceFactory() = default;
    /// Nothing where the game chooses between Amazon's and Google's.
    [[nodiscard]] virtual std::optional<GameServiceKind> fixedKind() const = 0;
    /// Null for a kind that it does not have. The listener outlives the service.
    [[nodiscard]] virtual std::unique_ptr<IGCService> create(GameServiceKind kind, IGCServiceListener& listener) = 0;
};

} // namespace tessarine::viewer::social
