/*
 * Runs the Facebook object's tasks. Script states and the social layer's jobs both become codes of
 * one enum, which go through the task stack and come back to executeTask one at a time. Login and
 * logout are handled there directly, while other tasks must pass the preamble before they are
 * handed to the dialogs, the graph requests or the permissions. Whether the extension started is
 * settled once, when the parameters are first read, and an object that is offline from then on
 * fails its tasks.
 */
#include "viewer/social/facebook/GFacebook.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"

namespace tessarine::viewer::social {
namespace {

using Task = FacebookTask;

/// The player may take as long as they like.
bool waitsForPlayer(Task task) {
    // These get a time-out of 0. Only tasks whose callback is sure to depend on the player belong
    // here, since the others rely on the time-out to end when no answer comes.
    return task == Task::Login || task == Task::SendToWall || task == Task::PostRequest ||
           task == Task::GetWritePermissions;
}

} // namespace

StateNames GFacebook::stateNames() const {
    // enterState passes a state's code on as a task code unchanged, so the two numberings must
    // agree: get_me is 3 in both. A new state therefore needs its place among the first values of
    // FacebookTask.
    static constexpr StateName kStates[] = {
        {Task::Login, "login", "Logs the player in"},
        {Task::Logout, "logout", "Logs the player out"},
        {Task::SendToWall, "send_to_wall", "Offers to post on the player's wall"},
        {Task::GetMe, "get_me", "Asks for the player's name and picture"},
        {Task::GetFriends, "get_friends", "Asks for the friends who play"},
        {Task::GetInvitableFriends, "get_invitable_friends", "Asks for the friends who do not play yet"},
        {Task::GetRequests, "get_requests", "Asks for requests from friends"},
        {Task::GetGroups, "get_groups", "Asks for the player's groups"},
        {Task::GetIsLike, "get_is_like", "Asks whether the player likes the game"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

int GFacebook::taskOf(Job job) const {
    // Indexed by the value of Job without a range check, so the order and length must follow that
    // enum. Index 4, for example, gives PostScore, which is task 9.
    constexpr Task kTasks[] = {Task::GetMe,     Task::GetFriends,  Task::GetInvitableFriends, Task::GetRequests,
                               Task::PostScore, Task::PostRequest, Task::DeleteRequest,       Task::PostStory};
    return static_cast<int>(kTasks[static_cast<int>(job)]);
}

void GFacebook::onLoaded() {
    if (engine().singletons.facebook) {
        logMessage("\nGFacebook:: ERROR -> Facebook already exists");
        flushLog();
    }
    // Also reached after the error above, so the object loaded last is the one that others find.
    engine().singletons.facebook = {this, lifeToken()};
}

void GFacebook::readParams() {
    // -1 tells a missing value from a stored 0 or 1, so a value that is already there is not
    // overwritten.
    if (getParamInt("fb_login", -1) == -1)
        params().setValueInt("fb_login", 0);
    // The parameters can be read more than once, but the extension is started only the first time.
    if (initCount() == 1)
        m_offline = !m_session.fbInit();
}

void GFacebook::enterState(int code) {
    ensureInit();
    tasks().add(code);
}

void GFacebook::stPostStory(const Story& story, bool forced) {
    ensureInit();
    GSocialCommon::stPostStory(story, forced);
}

void GFacebook::logEventCustom(const std::string& name, const IAnalytics::Parameters& parameters) {
    if (m_offline)
        logMessage("\nGFacebook::logEventCustom: ERROR-invalid-session (eventName: %s, numKeys: %zu)\n", name.c_str(),
                   parameters.size());
}

// The order of the tests matters. An unknown code is rejected before anything acts on it, and
// being offline fails even a login. Login and logout skip the preamble, because a login has to be
// possible while nobody is logged in.
void GFacebook::executeTask(const StateTask& task) {
    logMessage("\nGFacebook::executeTask: task: %d, inner: %d", task.task, task.inner);
    const auto code = static_cast<Task>(task.task);
    // Set anew for each task, so the unlimited wait of a dialog does not carry over to the next
    // one.
    tasks().setTimeout(waitsForPlayer(code) ? 0 : kTaskTimeoutMs);
    // The code arrives as a plain number. The upper bound names the last value of the enum and
    // must move when a task is added behind it.
    if (code < Task::Login || code > Task::CheckUserAchievements) {
        logMessage("\nGFacebook::executeTask: unknown task: %d", task.task);
        tasks().sendTaskError(TaskError::UnknownTask);
    } else if (m_offline) {
        tasks().sendTaskError(TaskError::Offline);
    } else if (code == Task::Login) {
        m_session.login();
    } else if (code == Task::Logout) {
        m_session.logout();
        tasks().sendComplete();
    } else if (passesPreamble()) {
        executeLoggedIn(code);
    }
}

void GFacebook::executeLoggedIn(Task task) {
    // There is no default, so the compiler can point out a task that has been added to the enum
    // but not here.
    switch (task) {
    case Task::SendToWall:
        return m_dialogs.fbPostToWall();
    case Task::GetMe:
        return m_graph.fbGetMe();
    case Task::GetFriends:
    case Task::GetInvitableFriends:
        // Both friend tasks share one method, and the flag tells it which list to ask for.
        return m_graph.fbGetFriends(task == Task::GetInvitableFriends);
    case Task::GetRequests:
        return m_graph.fbGetRequests();
    case Task::GetGroups:
        return m_graph.fbGetGroups();
    case Task::GetIsLike:
        return m_graph.fbGetIsLike();
    case Task::PostScore:
        return m_graph.fbPostScore();
    case Task::PostRequest:
        return m_dialogs.fbPostRequest();
    case Task::DeleteRequest:
        return m_graph.fbDeleteRequest();
    case Task::PostStory:
        return m_graph.fbPostStory();
    case Task::CheckUserPermissions:
        return m_permissions.readUserPermissions();
    case Task::CheckAppPermissions:
        return m_permissions.readAppPermissions();
    case Task::GetWritePermissions:
        return m_permissions.askToWrite();
    case Task::GetReadPermissions:
        return m_permissions.askToRead();
    case Task::PostAppRequest:
        return m_graph.fbPostAppRequest();
    case Task::CheckUserAchievements:
        return m_graph.fbCheckUserAchievements();
    // executeTask has dealt with these two already, and they are listed only to complete the
    // switch.
    case Task::Login:
    case Task::Logout:
        return;
    }
}

void GFacebook::taskCompleted(int task) {
    if (static_cast<Task>(task) == Task::SendToWall) {
        setStateObjects("succst");
        logSocialEvent("social_share_accept");
    } else if (task == kLoginTask) {
        logSocialEvent("social_login");
    }
}

void GFacebook::taskFailed(int task, TaskError error) {
    // Only the wall post has objects to switch on failure. The shared handling follows for this
    // task as for the others.
    if (static_cast<Task>(task) == Task::SendToWall)
        setStateObjects("errst");
    GSocialCommon::taskFailed(task, error);
}

} // namespace tessarine::viewer::social
