/*
 * Connects the task stack to the Facebook extension, for the login as well as for graph requests.
 * A request goes out through send, its answer comes back through the callback that await builds,
 * and receive then completes or fails the task. That callback holds back answers for an owner that
 * is gone or a request that is no longer open. fbInit has to run first, as it fills the
 * application data that logins, tokens and paths are made of. When the session turns out to be
 * invalid, logout clears what was learned under it before the error is reported.
 */
#include "viewer/social/facebook/FacebookSession.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/facebook/DesktopFacebook.h"

namespace tessarine::viewer::social {
namespace {

constexpr std::size_t kLongestAppText = 255;
constexpr int kLastConfiguredPermission = 10;
/// The extension's codes for a session that is no longer valid.
constexpr int kSessionErrors[] = {3, 5};

/// These only prepare another task, and have no line of their own for a failure.
bool isCheck(FacebookTask task) {
    return task == FacebookTask::CheckUserPermissions || task == FacebookTask::CheckAppPermissions ||
           task == FacebookTask::CheckUserAchievements;
}

// Adds the configured names behind the built-in ones. For "read" the keys run from
// read_permission_0 to read_permission_10, eleven in number, and a gap between them does not end
// the search. Duplicates are kept.
IFacebookExtension::Permissions withConfigured(IFacebookExtension::Permissions permissions, const GameConfig& config,
                                               const char* kind) {
    for (int i = 0; i <= kLastConfiguredPermission; ++i) {
        if (std::string name = config.getIcfValue("extFacebook", formatText("%s_permission_%d", kind, i));
            !name.empty())
            permissions.push_back(std::move(name));
    }
    return permissions;
}

} // namespace

// Looked up on each call, with the desktop implementation registered as the fallback when the
// platform has brought none.
IFacebookExtension& FacebookSession::extension() const {
    ServiceRegistry& services = m_owner.engine().services;
    auto* platforms = services.find<IFacebookExtension>();
    return platforms ? *platforms : services.registerService<DesktopFacebook>();
}

bool FacebookSession::fbInit() {
    const Engine& engine = m_owner.engine();
    const auto appText = [this](std::string_view key) {
        const std::string text = m_owner.getParamStr(key);
        // A text that is too long is dropped, not cut: 255 characters are kept, 256 give an empty
        // string.
        return text.size() <= kLongestAppText ? text : std::string();
    };
    // Filled by position, so the order must follow the fields of App. The first three are all
    // strings, and the compiler would not notice a swap.
    m_app = {appText("appID"), appText("appSecr"), appText("namespace"),
             withConfigured({"user_friends", "user_games_activity"}, engine.config, "read"),
             withConfigured({"publish_actions"}, engine.config, "write")};
    const GOptions* options = engine.options();
    if (!extension().s3eFBInit(m_app.id, options ? options->getStr("Version", "1.0.0") : "1.0.0")) {
        logMessage("\nGFacebook::fbInit: ERROR in s3eFBInit");
        return false;
    }
    // isLoggedIn also writes "fb_login", so taking out this log line would take out that write.
    logMessage("\nGFacebook::fbInit: loggedIn = %d", isLoggedIn());
    return true;
}

// The offline test comes first, so the extension is not asked when the object is offline.
bool FacebookSession::isLoggedIn() const {
    const bool loggedIn = !m_owner.isOffline() && extension().s3eFBSession_LoggedIn();
    m_owner.params().setValueInt("fb_login", loggedIn);
    return loggedIn;
}

void FacebookSession::login() {
    TaskStack& tasks = m_owner.tasks();
    // Tested before the network, so a session that is still valid completes the task without a
    // connection.
    if (isLoggedIn())
        return tasks.sendComplete();
    if (!m_owner.engine().host.isOnline())
        return tasks.sendTaskError(TaskError::NoNetwork);
    const auto onAnswer = [this, &tasks](int result) {
        if (result != 0) {
            // Clears the permissions and the login flag before the failure is reported, so whoever
            // handles it finds the logged-out state.
            logout();
            return tasks.sendTaskError(TaskError::LoginFailed);
        }
        m_owner.params().setValueInt("fb_login", 1);
        tasks.sendComplete();
    };
    logMessage("\nGFacebook::fbLogin: with read permissions");
    // await is evaluated as an argument, so the task is already marked waiting when the extension
    // starts, even if the answer were to come at once.
    extension().s3eFBSession_Login(await(FacebookTask::Login, "onFBLoginRead", onAnswer), m_app.readPermissions);
}

void FacebookSession::logout() const {
    extension().s3eFBSession_Logout();
    GData& tree = m_owner.params();
    tree.removeChildren("user_permissions");
    tree.removeChildren("app_permissions");
    tree.setValueInt("fb_login", 0);
    if (GOptions* options = m_owner.engine().options()) {
        // -1 reads as never asked in FacebookPermissions::cycleOf, so an ask made under the old
        // login does not count against the next one.
        options->setPlayerInt("facebook_permissions.user_friends", -1);
        options->setPlayerInt("facebook_permissions.publish_actions", -1);
    }
    m_owner.dropPictureRequests();
}

IFacebookExtension::Callback FacebookSession::await(FacebookTask task, const char* callback,
                                                    IFacebookExtension::Callback handle,
                                                    std::function<void()> always) const {
    // The number ties the callback to this one wait. An answer that comes after the request has
    // been closed is logged and otherwise ignored.
    const int request = m_owner.tasks().markWaiting();
    return [=, owner = Handle<GSocialCommon>(&m_owner)](int result) {
        if (owner && owner->tasks().isRequestOpen(request)) {
            const char* name = task == FacebookTask::GetWritePermissions ? "onFBWritePermissions" : callback;
            logMessage("\nGFacebook::%s: %p %p %p", name, static_cast<void*>(owner.get()), static_cast<void*>(&result),
                       static_cast<void*>(nullptr));
            handle(result);
        } else {
            logMessage("\nGFacebook::%s: not valid callback", callback);
        }
        // Comes last because `handle` may still read the response from the request that `always`
        // deletes. It also runs when the owner is gone, so it must not touch the owner.
        if (always)
            always();
    };
}

void FacebookSession::send(const GraphRequest& request, std::function<void(const JsonView&)> store) {
    IFacebookExtension& graph = extension();
    const auto made = graph.s3eFBRequest_WithGraphPath(request.path, request.method);
    if (!made)
        return m_owner.tasks().sendTaskError(TaskError::Failed);
    const IFacebookExtension::Request handle = *made;
    for (const auto& [name, value] : request.parameters)
        graph.s3eFBRequest_AddParamString(handle, name, value);
    if (request.limit)
        graph.s3eFBRequest_AddParamNumber(handle, "limit", *request.limit);
    // The request is copied into the callback, since the caller's object is gone by the time the
    // answer arrives.
    const auto onAnswer = [this, request, handle, store](int result) { receive(request, handle, result, store); };
    const auto release = [&graph, handle] { graph.s3eFBRequest_Delete(handle); };
    // await has marked the task waiting by now. If sending fails, the handle must be released and
    // the failure reported here, or the task would go on waiting.
    if (!graph.s3eFBRequest_Send(handle, await(request.task, request.callback, onAnswer, release))) {
        release();
        m_owner.tasks().sendTaskError(TaskError::Failed);
    }
}

void FacebookSession::receive(const GraphRequest& sent, IFacebookExtension::Request request, int result,
                              const std::function<void(const JsonView&)>& store) const {
    // Has to come before the task is completed or failed below, as both of them report.
    if (sent.task == FacebookTask::PostStory)
        m_owner.tasks().silenceNextReport();
    // Parsed for a failed result too, because handleRequestError reads the error type from it.
    const JsonView answer = JsonView::parse(extension().s3eFBRequest_ResponseRaw(request));
    if (result == 0) {
        logMessage("\nGFacebook::%s: OK", sent.callback);
    } else if (!isCheck(sent.task)) {
        logMessage("\nGFacebook::%s: ERROR = %d(%s)", sent.callback, extension().s3eFBRequest_ErrorCode(request),
                   extension().s3eFBRequest_ErrorString(request).c_str());
    }
    // A result of 0 is not enough: an answer that carries an "error" member fails as well, even
    // though "OK" has just been logged.
    if (result != 0 || !answer["error"].isEmpty())
        return handleRequestError(answer, request);
    // Stored before the task completes, so whatever follows the completion finds the new data in
    // the tree.
    if (store)
        store(answer);
    m_owner.tasks().sendComplete();
}

void FacebookSession::handleRequestError(const JsonView& answer, IFacebookExtension::Request request) const {
    // Either sign is enough for an expired session. An "OAuthException" logs out whatever its
    // code, and so does code 3 or 5 with another type. Another type with code 1 only fails the
    // task.
    if (answer["error"]["type"].text() != "OAuthException" &&
        std::ranges::count(kSessionErrors, extension().s3eFBRequest_ErrorCode(request)) == 0)
        return m_owner.tasks().sendTaskError(TaskError::Failed);
    // The task stays, and logs in first when it is tried again.
    logout();
    m_owner.tasks().sendTaskError(TaskError::SessionExpired);
}

} // namespace tessarine::viewer::social
