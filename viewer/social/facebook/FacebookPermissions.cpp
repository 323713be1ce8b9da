/*
 * Tells a task whether it may use a permission, and if not, either starts the inner task that will
 * find out more or fails the task. What is known lies outside the class: statuses in two elements
 * of the owner's parameters, and the launch at which the player was last asked in the player
 * options. A check builds a fresh snapshot from these and from the task stack, and PermissionCycle
 * picks the next step from it. The two reads fill the elements, while the asks stamp the launch
 * before anything is shown to the player.
 */
#include "viewer/social/facebook/FacebookPermissions.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/social/common/Numbers.h"

namespace tessarine::viewer::social {
namespace {

using Step = PermissionCycle::Step;

// FacebookSession::logout removes both elements by these same names, spelled out there, so a
// rename has to be made in both places.
constexpr const char* kUserElement = "user_permissions";
constexpr const char* kAppElement = "app_permissions";

// For user_friends this gives "facebook_permissions.user_friends". FacebookSession::logout resets
// such keys as literals, so the prefix must stay the same in both.
std::string askKey(const std::string& permission) {
    return "facebook_permissions." + permission;
}

// Called only for steps that end the task. The default covers the refusal that has no case of its
// own.
const char* reasonOf(Step refusal) {
    switch (refusal) {
    case Step::Declined:
        return "permission is declined by user";
    case Step::NotApproved:
        return "application permission isn't approved by facebook";
    case Step::AlreadyAsked:
        return "already tried to get permission";
    case Step::AskedRecently:
        return "limited request for ask permission";
    default:
        return "user denied obtaining permission";
    }
}

} // namespace

// Gathers the facts without judging them. `limited` is not among them, so the caller sets it
// afterwards.
PermissionCycle FacebookPermissions::cycleOf(const std::string& permission, FacebookTask askTask) const {
    using Answer = PermissionCycle::Answer;
    const TaskStack& tasks = m_owner.tasks();
    const int ask = static_cast<int>(askTask);
    // No stored status means Unknown, "granted" means Granted, and any other text counts as
    // Declined.
    const std::string status = m_owner.params().addChild(kUserElement, true).getStr(permission);
    // A logout removes this element, and it is then read again.
    const GData* approvals = m_owner.params().findChild(kAppElement);
    const int readApp = static_cast<int>(FacebookTask::CheckAppPermissions);
    const GOptions* options = m_owner.engine().options();
    // -1 stands for never asked. Logout writes the same value, and missing options give it too.
    const int askedAt = options ? options->getPlayerInt(askKey(permission), -1) : -1;
    // An ask at launch 12 seen from launch 15 gives launchesSinceAsk = 3. Negating askedAt cannot
    // overflow, as it is at least 0 there. An app permission counts as approved only with the
    // status "live".
    return {.answer = status.empty()        ? Answer::Unknown
                      : status == "granted" ? Answer::Granted
                                            : Answer::Declined,
            .appPermissionsRead = (approvals && tasks.wasTaskCompleted(readApp)) || tasks.isInnerTaskDone(readApp),
            .appApproved = approvals && approvals->getStr(permission) == "live",
            .askedForEarlierTask = tasks.wasTaskCompleted(ask),
            .launchesSinceAsk =
                askedAt >= 0 ? std::optional(addClamped(m_owner.engine().host.launchCount(), -askedAt)) : std::nullopt,
            .userPermissionsRead = tasks.isInnerTaskDone(static_cast<int>(FacebookTask::CheckUserPermissions)),
            .asked = tasks.isInnerTaskDone(ask),
            .askedLast = tasks.lastInnerTask() == ask};
}

// Takes a single step per call. After an inner task the waiting task runs again and comes back
// here, where the new snapshot shows what that inner task has changed. A caller must therefore
// stop at once on false and leave the reporting to this method.
bool FacebookPermissions::fbCheckCyrclePermission(const std::string& permission, FacebookTask askTask, bool limited) {
    PermissionCycle cycle = cycleOf(permission, askTask);
    cycle.limited = limited;
    const auto insert = [this](FacebookTask task) { m_owner.tasks().insertTask(static_cast<int>(task)); };
    switch (const Step step = cycle.next()) {
    case Step::GoOn:
        return true;
    case Step::ReadAppPermissions:
        insert(FacebookTask::CheckAppPermissions);
        break;
    case Step::ReadUserPermissions:
        insert(FacebookTask::CheckUserPermissions);
        break;
    case Step::Ask:
        insert(askTask);
        break;
    // Whatever step has no case above is treated as a refusal, so a new step that is meant to
    // continue needs its own case.
    default:
        logMessage("\nGFacebook::fbCheckCyrclePermission: %s: %s", reasonOf(step), permission.c_str());
        m_owner.tasks().sendTaskError(TaskError::NoPermission);
    }
    return false;
}

// Asks with the player's own token, as the answer is about the player. The app permissions below
// are read with the application's token instead.
void FacebookPermissions::readUserPermissions() {
    read({.task = FacebookTask::CheckUserPermissions,
          .callback = "onFBCheckUserPermissions",
          .path = "me/permissions",
          .parameters = {{"access_token", m_session.extension().s3eFBSession_AccessToken()}}},
         kUserElement);
}

void FacebookPermissions::readAppPermissions() {
    read({.task = FacebookTask::CheckAppPermissions,
          .callback = "onFBCheckAppPermissions",
          .path = m_session.app().id + "/permissions",
          .parameters = {{"access_token", m_session.app().token()}}},
         kAppElement);
}

// `element` and the callback name are kept as bare pointers until the answer arrives, so both must
// outlive this call, as string literals do.
void FacebookPermissions::read(FacebookSession::GraphRequest request, const char* element) {
    m_session.send(request, [this, element, callback = request.callback](const JsonView& answer) {
        GData& known = m_owner.params().addChild(element, true);
        // An entry with permission "user_friends" and status "granted" becomes the attribute
        // user_friends="granted". Attributes that the answer does not mention are left as they
        // were.
        for (const JsonView& entry : answer["data"].items()) {
            const std::string permission = entry["permission"].text();
            const std::string status = entry["status"].text();
            if (permission.empty() || entry["status"].isNull())
                continue;
            logMessage("\nnGFacebook::%s: permission=%s, status=%s", callback, permission.c_str(), status.c_str());
            known.setAttr(permission, status);
        }
    });
}

// Stamps the whole list, because one dialog asks for all of its permissions together.
void FacebookPermissions::recordAsk(const IFacebookExtension::Permissions& permissions) const {
    if (GOptions* options = m_owner.engine().options()) {
        for (const std::string& permission : permissions)
            options->setPlayerInt(askKey(permission), m_owner.engine().host.launchCount());
    }
}

void FacebookPermissions::askToWrite() {
    // Completes only the ask. The stored status changes no sooner than with the next answer to
    // CheckUserPermissions. The reference to the task stack holds because await runs this only
    // while the owner is alive.
    const auto onAnswer = [&tasks = m_owner.tasks()](int result) {
        logMessage("\nGFacebook::onFBGetWritePermissions: %s", result == 0 ? "OK" : "ERROR");
        result == 0 ? tasks.sendComplete() : tasks.sendTaskError(TaskError::Failed);
    };
    const IFacebookExtension::Permissions& permissions = m_session.app().writePermissions;
    // Written before the dialog opens, so an ask that is never answered counts as well.
    recordAsk(permissions);
    m_session.extension().s3eFBSession_ReauthorizeWithPublishPermissions(
        m_session.await(FacebookTask::GetWritePermissions, "onFBGetWritePermissions", onAnswer), permissions);
}

void FacebookPermissions::askToRead() {
    recordAsk(m_session.app().readPermissions);
    m_owner.tasks().markWaiting();
}

} // namespace tessarine::viewer::social
