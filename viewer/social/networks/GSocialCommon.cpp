/*
 * Holds what the social networks have in common: a stack of tasks, the checks before a task runs,
 * and the pictures of people. Each st... method packs its arguments into a parameter object and
 * requests a job with it. passesPreamble() then decides whether the current task may go on, fails,
 * is passed over or has to wait for a login. Results and errors go to the handler, if there is
 * one. Pictures arrive later through the loader's callbacks, and their clips belong to this object
 * until it drops them or is destroyed.
 */
#include "viewer/social/networks/GSocialCommon.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IErrorManager.h"
#include "viewer/media/images/IGResImg.h"

namespace tessarine::viewer::social {
namespace {

// The flag travels with the task, where checkBackgroundTask() reads it: a task that is not forced
// does not bring up a login.
template <typename Params>
std::shared_ptr<Params> makeParams(bool forced) {
    auto params = std::make_shared<Params>();
    params->forcedLogin = forced;
    return params;
}

} // namespace

GSocialCommon::GSocialCommon(Engine& engine, GDataPtr params, const char* className)
    : GObject(engine, std::move(params)), m_tasks(*this, className) {}

// The requests are dropped before the clips, so that no picture still on its way is added to a set
// that has already been emptied.
void GSocialCommon::onDestroy() {
    m_tasks.stackClear();
    dropPictureRequests();
    for (const int picture : std::exchange(m_pictures, {}))
        engine().images.destroyClip(picture);
}

void GSocialCommon::timer(float dt) {
    GObject::timer(dt);
    m_tasks.timer(dt);
}

void GSocialCommon::stPostScore(std::int64_t score, const std::string& data, bool forced) {
    logMessage("\n%s::stPostScore -> score = %lld, data = %s\n", getClassName(), static_cast<long long>(score),
               data.c_str());
    const auto params = makeParams<ParamPostScore>(forced);
    params->score = score;
    params->data = data;
    request(Job::PostScore, params);
}

void GSocialCommon::stPostRequest(const AppRequest& appRequest, bool forced, std::any purpose) {
    logMessage("\n%s::stPostRequest -> title = %s, message = %s, data = %s, userId = %s, excludeUserIds = %s, "
               "frictionless = %d, type = %d\n",
               getClassName(), appRequest.title.c_str(), appRequest.message.c_str(), appRequest.data.c_str(),
               appRequest.userId.c_str(), appRequest.excludeUserIds.c_str(), appRequest.frictionless,
               static_cast<int>(appRequest.type));
    const auto params = makeParams<ParamPostRequest>(forced);
    params->purpose = std::move(purpose);
    params->request = appRequest;
    // One text can name several receivers: "12,34" gives the ids "12" and "34". The request keeps
    // the whole text as well.
    for (const std::string_view id : strTok(appRequest.userId, ","))
        params->userIds.emplace_back(id);
    request(Job::PostRequest, params);
}

void GSocialCommon::stDeleteRequest(const std::string& messageId, bool forced) {
    logMessage("\n%s::stDeleteRequest -> messageId = %s\n", getClassName(), messageId.c_str());
    const auto params = makeParams<ParamDeleteRequest>(forced);
    params->messageId = messageId;
    request(Job::DeleteRequest, params);
}

void GSocialCommon::stPostStory(const Story& story, bool forced) {
    logMessage("\n%s::stPostStory -> action_name = %s, object_name = %s, object_url = %s, user_message = %s, "
               "image_url = %s, explicitly_shared = %d\n",
               getClassName(), story.action.c_str(), story.objectName.c_str(), story.objectUrl.c_str(),
               story.userMessage.c_str(), story.imageUrl.c_str(), story.explicitlyShared);
    const auto params = makeParams<ParamPostStory>(forced);
    params->story = story;
    request(Job::PostStory, params);
}

// True lets the caller go on; with false the task has already been dealt with here. The order
// matters: the background check comes before those for network and login, so a task that is not
// forced is passed over without a network error or a login when nobody is logged in.
bool GSocialCommon::passesPreamble() {
    if (m_offline)
        m_tasks.sendTaskError(TaskError::Offline);
    else if (!checkBackgroundTask())
        m_tasks.stackContinue();
    else if (!engine().host.isOnline())
        m_tasks.sendTaskError(TaskError::NoNetwork);
    else if (!isLoggedIn())
        askForLogin();
    else
        return true;
    return false;
}

// A task whose login was refused fails here. Without this check it would put another login on the
// stack each time it came round.
void GSocialCommon::askForLogin() {
    if (const StateTask* task = m_tasks.currentTask(); task && task->loginRefused)
        m_tasks.sendTaskError(TaskError::LoginFailed);
    else
        m_tasks.insertTask(kLoginTask);
}

// False without a task, or for one that is not forced while nobody is logged in. A task without
// parameters passes, as there is no flag to read.
bool GSocialCommon::checkBackgroundTask() {
    const StateTask* task = m_tasks.currentTask();
    if (!task || !task->params)
        return task != nullptr;
    const bool loggedIn = isLoggedIn();
    logMessage("\nGSocialCommon(%s)::checkBackgroundTask: forcedLogin = %d, isLogged=%d\n", getClassName(),
               task->params->forcedLogin, loggedIn);
    return task->params->forcedLogin || loggedIn;
}

void GSocialCommon::failWithoutParams(const char* operation) {
    logMessage("\n%s::%s: no task%s", getClassName(), operation, m_tasks.currentTask() ? " params" : "");
    m_tasks.sendTaskError(TaskError::NoParams);
}

void GSocialCommon::taskFailed(int task, TaskError) {
    // The qualifier is needed because the member reportError() hides the function of the
    // namespace.
    viewer::reportError(*this, task);
}

int GSocialCommon::currentPlayer() const {
    const GOptions* options = engine().options();
    return options ? options->currentPlayer() : kNoId;
}

void GSocialCommon::reportComplete(const StateTask& task) {
    if (handler)
        handler->onTaskComplete(*this, task);
}

bool GSocialCommon::reportError(const StateTask& task, TaskError error) {
    // Read before the call, so the result tells whether somebody heard the error even if
    // onTaskError() changes the handler.
    SocialHandler* present = handler;
    if (present)
        present->onTaskError(*this, task, error);
    // What fails only because another task's login was refused does not wait for a decision of its own.
    return present != nullptr && !task.loginRefused;
}

void GSocialCommon::logSocialEvent(const std::string& name) const {
    engine().logEvent(name, {{"network", std::to_string(static_cast<int>(network()))}});
}

// Refuses after destruction, because onDestroy() has already cleared the loader's requests and a
// new one would outlast that.
void GSocialCommon::loadPicture(const GDataPtr& person, const std::string& url) {
    if (auto* loader = engine().services.find<IPictureLoaderService>(); loader && !isDestroyed())
        loader->push(*this, person, url, 0);
}

// Withdraws a request that may still be waiting, then destroys the clip if this object owns it.
void GSocialCommon::dropPicture(const GData& person) {
    if (auto* loader = engine().services.find<IPictureLoaderService>())
        loader->remove(person);
    // A script may have written any image's id there.
    if (const int picture = person.getInt("picture", kNoId); m_pictures.erase(picture) > 0)
        engine().images.destroyClip(picture);
}

void GSocialCommon::dropPictureRequests() const {
    if (auto* loader = engine().services.find<IPictureLoaderService>())
        loader->clear(this);
}

// The pictures go first, since their ids are read from the records that are removed afterwards. In
// the other order the clips would stay until onDestroy().
void GSocialCommon::forgetPeople() {
    for (const char* path : {"me", "friends.friend"}) {
        for (const GDataPtr& person : params().getGroupAt(path))
            dropPicture(*person);
    }
    for (const char* group : {"me", "friends"})
        params().removeChildren(group);
}

// Entering the clip in m_pictures makes this object its owner; the id in the person's record alone
// would not get it destroyed.
void GSocialCommon::OnPictureLoadComplete(GData& target, const std::string&, int clipId) {
    logMessage("\nGSocialCommon(%s)::OnPictureLoadComplete: data = %d", getClassName(), clipId);
    m_pictures.insert(clipId);
    target.setValueInt("picture", clipId);
}

// The person's record stays as it was, and the picture is not requested again from here.
void GSocialCommon::OnPictureLoadError(GData&, const std::string&, int errorCode) {
    logMessage("\nGSocialCommon(%s)::OnPictureLoadError: %d", getClassName(), errorCode);
}

} // namespace tessarine::viewer::social
