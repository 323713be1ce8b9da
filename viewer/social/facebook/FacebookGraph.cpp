/*
 * Turns each Facebook task into a Graph request and puts the answer where later tasks find it.
 * Reading tasks pass their answers to the tree; publishing tasks first take their parameters from
 * the current task, and scores and stories also need a permission. The session sends the request
 * and calls the given function with the answer, after the method has returned. Achievements add an
 * order of their own: the set of achieved addresses is filled by a check task before an
 * achievement story is sent, and it keeps the same one from being posted twice.
 */
#include "viewer/social/facebook/FacebookGraph.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::social {
namespace {

using Task = FacebookTask;

// Shared by the player and his friends, so the tree can read both alike.
constexpr const char* kPersonFields = "id,name,first_name,last_name,picture,scores,installed";
constexpr int kFriendsLimit = 64;
constexpr int kAchievementsLimit = 100;

} // namespace

void FacebookGraph::fbGetMe() {
    std::string fields = kPersonFields;
    // The address is asked for the player alone, not for friends.
    fields += ",email";
    m_session.send({Task::GetMe, "onFBGetMe", "me", "GET", {{"fields", fields}}},
                   [this](const JsonView& answer) { m_tree.storeMe(answer); });
}

void FacebookGraph::fbGetFriends(bool invitable) {
    // Without the permission nothing is requested in this run; the check is told which task
    // obtains it.
    if (!m_permissions.fbCheckCyrclePermission("user_friends", Task::GetReadPermissions))
        return;
    // Both kinds of friends share one callback name, so the flag is captured to tell the tree
    // which kind the answer holds.
    m_session.send({.task = invitable ? Task::GetInvitableFriends : Task::GetFriends,
                    .callback = "onFBGetFriends",
                    .path = invitable ? "me/invitable_friends" : "me/friends",
                    .parameters = {{"fields", kPersonFields}},
                    .limit = kFriendsLimit},
                   [this, invitable](const JsonView& answer) { m_tree.storeFriends(answer, invitable); });
}

void FacebookGraph::fbGetRequests() {
    m_session.send({Task::GetRequests, "onFBGetRequests", "me/apprequests"},
                   [this](const JsonView& answer) { m_tree.storeRequests(answer); });
}

void FacebookGraph::fbGetGroups() {
    if (m_permissions.fbCheckCyrclePermission("user_groups", Task::GetReadPermissions))
        m_session.send({Task::GetGroups, "onFBGetGroups", "me/groups"},
                       [this](const JsonView& answer) { m_tree.storeGroups(answer); });
}

void FacebookGraph::fbGetIsLike() {
    m_session.send({Task::GetIsLike, "onFBGetIsLike", "me/og.likes"},
                   [this](const JsonView& answer) { m_tree.storeIsLike(answer); });
}

bool FacebookGraph::mayPublish(const ParamBase& params) {
    return m_permissions.fbCheckCyrclePermission("publish_actions", Task::GetWritePermissions, !params.forcedLogin);
}

void FacebookGraph::fbPostScore() {
    // The null test has to come first, because mayPublish reads the parameters.
    if (const auto* params = m_owner.requireParams<ParamPostScore>("fbPostScore"); params && mayPublish(*params))
        m_session.send(
            {Task::PostScore, "onFBPostScore", "me/scores", "POST", {{"score", std::to_string(params->score)}}});
}

void FacebookGraph::fbDeleteRequest() {
    // The message's id is itself the path to delete.
    if (const auto* params = m_owner.requireParams<ParamDeleteRequest>("fbDeleteRequest"))
        m_session.send({Task::DeleteRequest, "onFBDeleteRequest", params->messageId, "DELETE", {{"empty", "empty"}}});
}

void FacebookGraph::fbPostStory() {
    const auto* params = m_owner.requireParams<ParamPostStory>("fbPostStory");
    if (!params || !mayPublish(*params))
        return;
    const Story& story = params->story;
    const bool isAchievement = story.action == "achieve";
    TaskStack& tasks = m_owner.tasks();
    const int check = static_cast<int>(Task::CheckUserAchievements);
    // Until the check has been completed or done as an inner task, it is inserted and the story is
    // not sent in this run.
    if (isAchievement && !tasks.wasTaskCompleted(check) && !tasks.isInnerTaskDone(check))
        return tasks.insertTask(check);
    // The achievement is already known, so the task succeeds without a request.
    if (isAchievement && m_achievedUrls.contains(story.objectUrl))
        return tasks.sendComplete();
    // With the space "game" and the action "cook" the path is "me/game:cook?"; achievements share
    // a fixed path.
    const std::string path =
        isAchievement ? "me/achievements" : "me/" + m_session.app().space + ':' + story.action + '?';
    // The address is copied into the function because story is a reference into the task's
    // parameters, which may be gone when the answer comes.
    m_session.send({Task::PostStory, "onFBPostStory", path, "POST", parametersOf(story)},
                   [this, isAchievement, url = story.objectUrl](const JsonView&) {
                       // Remembered on the answer, not on sending, so a post that got none is not
                       // taken for achieved.
                       if (isAchievement)
                           m_achievedUrls.insert(url);
                   });
}

IAnalytics::Parameters FacebookGraph::parametersOf(const Story& story) const {
    const GOptions* options = m_owner.engine().options();
    // The story's object name serves as the parameter's name and its address as the value. Without
    // options the locale is "en".
    IAnalytics::Parameters parameters{{"access_token", m_session.extension().s3eFBSession_AccessToken()},
                                      {story.objectName, story.objectUrl},
                                      {"locale", options ? options->language() : "en"}};
    if (story.explicitlyShared)
        parameters.emplace_back("fb:explicitly_shared", "true");
    if (!story.userMessage.empty())
        parameters.emplace_back("message", story.userMessage);
    if (!story.imageUrl.empty()) {
        parameters.emplace_back("image[0][url]", story.imageUrl);
        parameters.emplace_back("image[0][user_generated]", "true");
    }
    return parameters;
}

void FacebookGraph::fbCheckUserAchievements() {
    const auto store = [this](const JsonView& answer) {
        for (const JsonView& entry : answer["data"].items()) {
            const std::string url = entry["data"]["achievement"]["url"].text();
            // Entries of other apps are skipped, or their achievements would count as ones already
            // posted here.
            if (url.empty() || !m_tree.isOfThisApp(entry))
                continue;
            logMessage("\nnGFacebook::onFBCheckUserAchievements: achievement=%s", url.c_str());
            m_achievedUrls.insert(url);
        }
    };
    m_session.send({.task = Task::CheckUserAchievements,
                    .callback = "onFBCheckUserAchievements",
                    .path = "me/achievements",
                    .limit = kAchievementsLimit},
                   store);
}

// Sends to one recipient per run, the first of userIds. The list shrinks as answers come in, and
// once it is empty the task completes without a request.
void FacebookGraph::fbPostAppRequest() {
    const auto* params = m_owner.requireParams<ParamPostRequest>("fbPostAppRequest");
    if (!params)
        return;
    if (params->userIds.empty()) {
        logMessage("\nGFacebook::fbPostAppRequest: send the request does not need to");
        return m_owner.tasks().sendComplete();
    }
    const std::string recipient = params->userIds.front();
    // Shares ownership of the parameters, so the list can still be changed when the answer
    // arrives. The plain pointer above would not keep them alive.
    const auto sent = std::dynamic_pointer_cast<ParamPostRequest>(m_owner.tasks().currentTask()->params);
    const auto store = [this, sent, recipient](const JsonView& answer) {
        std::vector<std::string> ids;
        // Reads the ids until an index gives an empty text, so an answer without "to" yields none.
        for (std::size_t i = 0; !answer["to"].at(i).text().empty(); ++i)
            ids.push_back(answer["to"].at(i).text());
        m_tree.markRequested(ids, "onFBPostAppRequest");
        // Removes each entry equal to the recipient, so an id listed twice gets one request.
        // Without an answer he stays on the list.
        std::erase(sent->userIds, recipient);
    };
    // Uses the app's own token, where the story uses the player's access token.
    m_session.send({Task::PostAppRequest,
                    "onFBPostAppRequest",
                    recipient + "/apprequests",
                    "POST",
                    {{"message", params->request.message},
                     {"data", params->request.data},
                     {"access_token", m_session.app().token()}}},
                   store);
}

} // namespace tessarine::viewer::social
