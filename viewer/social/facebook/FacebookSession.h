#pragma once

#include "viewer/social/common/JsonView.h"
#include "viewer/social/facebook/IFacebookExtension.h"
#include "viewer/social/networks/GSocialCommon.h"

namespace tessarine::viewer::social {

/// The Facebook object's task codes. The first nine are also its states.
enum class FacebookTask {
    Login,
    Logout,
    SendToWall,
    GetMe,
    GetFriends,
    GetInvitableFriends,
    GetRequests,
    GetGroups,
    GetIsLike,
    PostScore,
    PostRequest,
    DeleteRequest,
    PostStory,
    CheckUserPermissions,
    CheckAppPermissions,
    GetWritePermissions,
    GetReadPermissions,
    PostAppRequest,
    CheckUserAchievements,
};

/// The Facebook object's line to the extension: the login, and the frame that every request and answer goes through.
class FacebookSession {
public:
    struct App {
        std::string id;
        std::string secret;
        std::string space;
        IFacebookExtension::Permissions readPermissions;
        IFacebookExtension::Permissions writePermissions;

        [[nodiscard]] std::string token() const { return id + '|' + secret; }
    };
    struct GraphRequest {
        FacebookTask task;
        /// Under which the log knows the answer.
        const char* callback;
        std::string path;
        const char* method = "GET";
        IAnalytics::Parameters parameters;
        std::optional<int> limit;
    };

    explicit FacebookSession(GSocialCommon& owner) : m_owner(owner) {}

    /// Reads the application from the owner's parameters and the settings. False when the extension does not start.
    [[nodiscard]] bool fbInit();
    [[nodiscard]] GSocialCommon& owner() const { return m_owner; }
    [[nodiscard]] const App& app() const { return m_app; }
    [[nodiscard]] IFacebookExtension& extension() const;

    /// Also stores the answer as "fb_login".
    [[nodiscard]] bool isLoggedIn() const;
    void login();
    /// Forgets the permissions too.
    void logout() const;

    /// The task waits for the answer, and completes after `store` has seen one that is no failure.
    void send(const GraphRequest& request, std::function<void(const JsonView&)> store = {});
    /// Marks the task waiting. The callback runs `handle` only while the task still waits, and `always` in any case.
    [[nodiscard]] IFacebookExtension::Callback await(FacebookTask task, const char* callback,
                                                     IFacebookExtension::Callback handle,
                                                     std::function<void()> always = {}) const;

private:
    void receive(const GraphRequest& sent, IFacebookExtension::Request request, int result,
                 const std::function<void(const JsonView&)>& store) const;
    void handleRequestError(const JsonView& answer, IFacebookExtension::Request request) const;

    GSocialCommon& m_owner;
    App m_app;
};

} // namespace tessarine::viewer::social
