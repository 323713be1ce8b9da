/*
 * Runs the wall post and the app request through Facebook's dialogs and turns the address each
 * ends with into the end of the current task. Both tasks collect their parameters and hand them to
 * show, which opens the dialog and returns at once. The answer comes later through the session: an
 * error ends the task there, and an address goes to onWallUrl or onRequestUrl, which decide
 * between complete, cancelled and failed. A direct request to a known user skips the dialog and is
 * left to another task.
 */
#include "viewer/social/facebook/FacebookDialogs.h"

#include "viewer/base/Log.h"
#include "viewer/social/common/JsonWriter.h"
#include "viewer/social/common/Links.h"

namespace tessarine::viewer::social {
namespace {

// In bytes; a text of exactly this size still passes.
constexpr std::size_t kLongestAttachment = 10239;
// Kept as text because it is compared with a value from the address's query.
constexpr std::string_view kCancelledByPlayer = "4201";

} // namespace

// The answer arrives after this method has returned, so the lambda copies the dialog, the
// callback's name and the outcome. The name is copied as a bare pointer and must outlive the
// dialog, as a string literal does.
void FacebookDialogs::show(FacebookTask task, const char* callback, const std::string& action,
                           const IAnalytics::Parameters& parameters, Outcome onUrl) {
    IFacebookExtension& extension = m_session.extension();
    const auto made = extension.s3eFBDialog_WithAction(action);
    if (!made)
        return m_owner.tasks().sendTaskError(TaskError::Failed);
    const IFacebookExtension::Dialog dialog = *made;
    for (const auto& [name, value] : parameters)
        extension.s3eFBDialog_AddParamString(dialog, name, value);
    const auto onAnswer = [this, &extension, dialog, callback, onUrl](int result) {
        if (result != 0) {
            const unsigned code = extension.s3eFBDialog_ErrorCode(dialog);
            logMessage("\nGFacebook::%s: ERROR = %u", callback, code);
            // A failed result with error code 0 counts as the player closing the dialog; other
            // codes are failures.
            return m_owner.tasks().sendTaskError(code == 0 ? TaskError::Cancelled : TaskError::Failed);
        }
        const std::string url = extension.s3eFBDialog_DidCompleteWithUrl(dialog);
        logMessage("\nGFacebook::%s: url = %s", callback, url.c_str());
        onUrl(url);
    };
    // Deleting is handed to the session instead of being done here, since onAnswer still has to
    // read the error code or the address from the dialog.
    extension.s3eFBDialog_Show(dialog, m_session.await(task, callback, onAnswer,
                                                       [&extension, dialog] { extension.s3eFBDialog_Delete(dialog); }));
}

void FacebookDialogs::fbPostToWall() {
    m_owner.logSocialEvent("social_share_init");
    show(FacebookTask::SendToWall, "onFBPostToWall", "stream.publish",
         {{"app_id", m_session.app().id},
          {"attachment", readPostToWallParams()},
          {"access_token", m_session.extension().s3eFBSession_AccessToken()}},
         [this](const std::string& url) { onWallUrl(url); });
}

std::string FacebookDialogs::readPostToWallParams() const {
    // True only if each of the named parameters holds a row of 0 or above, so a part of the post
    // is written whole or left out.
    const auto given = [this](auto... keys) { return ((m_owner.getParamInt(keys, kNoId) >= 0) && ...); };
    const auto text = [this](std::string_view key) { return textOfParam(m_owner, key, true); };
    JsonWriter json;
    if (given("name", "href"))
        json.text("name", text("name")).text("href", text("href"));
    if (given("caption"))
        json.text("caption", text("caption"));
    const StateTask* task = m_owner.tasks().currentTask();
    // Another kind of parameters gives null here. The description then comes from the text row,
    // and failing that from "description_txt".
    const auto* shared = task ? dynamic_cast<const ParamPostToWall*>(task->params.get()) : nullptr;
    json.text("description", shared                 ? shared->text
                             : given("description") ? text("description")
                                                    : m_owner.getParamStr("description_txt"));
    // Gives "media":[{"type":"image","src":...,"href":...}]; the first end closes the object, the
    // second the array.
    if (given("btnImHref", "btnHref"))
        json.array("media")
            .object()
            .text("type", "image")
            .text("src", text("btnImHref"))
            .text("href", text("btnHref"))
            .end()
            .end();
    // Its objects are left open, so it has to stay the last part: a field added after it would
    // land inside the link.
    if (given("anLnkTxt", "lnkNm", "lnkHref"))
        json.object("properties").object(text("anLnkTxt")).text("text", text("lnkNm")).text("href", text("lnkHref"));

    std::string attachment = json.str();
    // A text that is too long is dropped whole, since JSON cut short could not be read. The dialog
    // still opens, with an empty attachment.
    if (attachment.size() > kLongestAttachment) {
        logMessage("\nGFacebook::readPostToWallParams: ERROR small buffer");
        attachment.clear();
    }
    logMessage("\nGFacebook::readPostToWallParams: new attachment format text size: %zu", attachment.size());
    logMessage("\nGFacebook::readPostToWallParams: new attachment format text: %s", attachment.c_str());
    return attachment;
}

void FacebookDialogs::onWallUrl(const std::string& url) const {
    GData query;
    query.fromUrlQuery(url);
    logMessage("\nGFacebook::onFBPostToWall: %s", query.has("post_id") ? "OK" : "USER_CANCEL");
    // An address without "post_id" means that nothing was posted, which counts as a cancel.
    query.has("post_id") ? m_owner.tasks().sendComplete() : m_owner.tasks().sendTaskError(TaskError::Cancelled);
}

void FacebookDialogs::fbPostRequest() {
    const auto* params = m_owner.requireParams<ParamPostRequest>("fbPostRequest");
    if (!params)
        return;
    const AppRequest& request = params->request;
    // The inserted task sends to one user and takes him off userIds, so an empty list means that
    // the work is done.
    if (request.type == AppRequest::Type::Direct && !request.userId.empty()) {
        TaskStack& tasks = m_owner.tasks();
        return params->userIds.empty() ? tasks.sendComplete()
                                       : tasks.insertTask(static_cast<int>(FacebookTask::PostAppRequest));
    }
    IAnalytics::Parameters parameters{{"app_id", m_session.app().id},
                                      {"frictionless", request.frictionless ? "1" : "0"},
                                      {"access_token", m_session.extension().s3eFBSession_AccessToken()}};
    const IAnalytics::Parameters optional{{"title", request.title},
                                          {"message", request.message},
                                          {"data", request.data},
                                          {"to", request.userId},
                                          {"exclude_ids", request.excludeUserIds}};
    // Optional values that are empty are left out, not sent as empty parameters.
    std::ranges::copy_if(optional, std::back_inserter(parameters),
                         [](const auto& each) { return !each.second.empty(); });
    show(FacebookTask::PostRequest, "onFBPostRequest", "apprequests", parameters,
         [this](const std::string& url) { onRequestUrl(url); });
}

void FacebookDialogs::onRequestUrl(const std::string& url) const {
    GData query;
    query.fromUrlQuery(url);
    // The error is looked for first, because an address with an error would otherwise pass for a
    // dialog closed without a choice.
    if (const std::string error = query.getStr("error_code"); !error.empty()) {
        logMessage("\nGFacebook::onFBPostRequest: ERROR = %s", error.c_str());
        return m_owner.tasks().sendTaskError(error == kCancelledByPlayer ? TaskError::Cancelled : TaskError::Failed);
    }
    if (url.empty())
        logMessage("\nGFacebook::onFBPostRequest: failed 'url' is empty");
    std::vector<std::string> ids;
    // The number of ids found so far is the next index: to[0]=5 and to[1]=7 give two ids, and the
    // missing to[2] ends the loop. Ids after a gap would not be read.
    for (std::string id; !(id = query.getStr(formatText("to[%zu]", ids.size()))).empty();)
        ids.push_back(id);
    // The player has closed the dialog without choosing anybody.
    if (ids.empty())
        return m_owner.tasks().sendTaskError(TaskError::Cancelled);
    // The friends are marked before the task completes, so whatever follows it finds them marked.
    m_tree.markRequested(ids, "onFBPostRequest");
    logMessage("\nGFacebook::onFBPostRequest: OK");
    m_owner.tasks().sendComplete();
}

} // namespace tessarine::viewer::social
