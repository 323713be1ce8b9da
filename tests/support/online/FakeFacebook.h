/*
 * Plays the Facebook extension from fields that a test fills in, and records what the game asks of
 * it. A dialog or request is opened, given parameters, and then shown or sent; its handle is its
 * index in `calls`, and its text there selects its answer and failure. Callbacks are queued
 * instead of being run inside the call, and `update` runs those that are due. Calls named in
 * `unanswered` wait in a second queue until the test releases them. Logins and requests for
 * publishing rights are recorded too, but have no handle.
 */
#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/social/facebook/IFacebookExtension.h"

#include <map>
#include <set>
#include <utility>

namespace tessarine::test {

/// A Facebook that follows the test's script, and answers in the next frame.
class FakeFacebook final : public viewer::IGService, public viewer::social::IFacebookExtension {
public:
    /// A graph request, as "GET me", or a dialog, as its action.
    struct Call {
        std::string what;
        // Filled in after the call was recorded, so complete only once it is shown or sent.
        // Numbers are kept as decimal text.
        std::map<std::string, std::string> parameters;
    };

    bool starts = true;
    bool loggedIn = false;
    bool acceptsLogin = true;
    /// By `Call::what`: a request's JSON, which is "{}" unless given, or the address that a dialog ends with.
    std::map<std::string, std::string> answers{
        {"GET me/permissions", R"({"data":[{"permission":"user_friends","status":"granted"}]})"},
        {"GET 77/permissions", R"({"data":[{"permission":"user_friends","status":"live"},
                                           {"permission":"publish_actions","status":"live"}]})"}};
    /// Until `answerLate`.
    std::set<std::string> unanswered;
    /// They end with a result other than 0 and this error code.
    std::map<std::string, int> failures;
    /// What the player's permissions are after they were asked to let the game publish.
    std::string permissionsAfterAsking = R"({"data":[{"permission":"publish_actions","status":"granted"}]})";

    std::vector<Call> calls;
    Permissions loginPermissions;
    // Raised for each dialog or request opened and lowered for each one deleted; 0 means that they
    // balance.
    int openHandles = 0;

    /// The calls since the last time, by `Call::what`.
    std::vector<std::string> takeCalls() {
        std::vector<std::string> names;
        // Only the mark moves on. The calls themselves stay, because handles are indices into
        // them.
        while (m_taken < calls.size())
            names.push_back(calls[m_taken++].what);
        return names;
    }

    /// The oldest call that was left unanswered.
    void answerLate() {
        // The callback does not run here but in the next `update`. There must be a late call, as
        // `front` needs an element.
        m_due.push_back(m_late.front());
        m_late.erase(m_late.begin());
    }

    void update(int) override {
        // The queue is emptied before the callbacks run, so a callback that asks for something new
        // adds to a fresh queue, which is answered a frame later, and does not disturb this loop.
        for (const auto& callback : std::exchange(m_due, {}))
            callback();
    }

    bool s3eFBInit(const std::string&, const std::string&) override { return starts; }
    bool s3eFBSession_LoggedIn() override { return loggedIn; }
    void s3eFBSession_Login(Callback callback, const Permissions& permissions) override {
        calls.push_back({"login"});
        loginPermissions = permissions;
        // The condition also assigns: `loggedIn` has its new value before the game hears the
        // result, 0 for accepted or 1 for refused. `acceptsLogin` is read only now, so a test may
        // change it until the frame of the answer.
        m_due.emplace_back([this, callback] { callback((loggedIn = acceptsLogin) ? 0 : 1); });
    }
    void s3eFBSession_Logout() override { loggedIn = false; }
    std::string s3eFBSession_AccessToken() override { return "token"; }
    void s3eFBSession_ReauthorizeWithPublishPermissions(Callback callback, const Permissions&) override {
        calls.push_back({"ask"});
        // Takes effect at once. The callback reports 0 whatever the new permissions are, so the
        // game learns of a refusal only by requesting them again.
        answers["GET me/permissions"] = permissionsAfterAsking;
        m_due.emplace_back([callback] { callback(0); });
    }

    std::optional<Dialog> s3eFBDialog_WithAction(const std::string& action) override { return Dialog{open(action)}; }
    void s3eFBDialog_AddParamString(Dialog dialog, const std::string& name, const std::string& value) override {
        callOf(dialog).parameters[name] = value;
    }
    void s3eFBDialog_Show(Dialog dialog, Callback callback) override { answerLater(callOf(dialog), callback); }
    std::string s3eFBDialog_DidCompleteWithUrl(Dialog dialog) override { return answers[callOf(dialog).what]; }
    unsigned s3eFBDialog_ErrorCode(Dialog dialog) override { return static_cast<unsigned>(errorOf(callOf(dialog))); }
    void s3eFBDialog_Delete(Dialog) override { --openHandles; }

    std::optional<Request> s3eFBRequest_WithGraphPath(const std::string& path, const std::string& method) override {
        return Request{open(method + ' ' + path)};
    }
    void s3eFBRequest_AddParamString(Request request, const std::string& name, const std::string& value) override {
        callOf(request).parameters[name] = value;
    }
    void s3eFBRequest_AddParamNumber(Request request, const std::string& name, std::int64_t value) override {
        callOf(request).parameters[name] = std::to_string(value);
    }
    bool s3eFBRequest_Send(Request request, Callback callback) override {
        // Sending itself succeeds even for a scripted failure, which arrives through the callback.
        return answerLater(callOf(request), callback), true;
    }
    std::string s3eFBRequest_ResponseRaw(Request request) override {
        // Adds "{}" only where the test has given no answer. The answer is looked up when the game
        // reads it, so it can still be changed after the request was sent.
        return answers.emplace(callOf(request).what, "{}").first->second;
    }
    int s3eFBRequest_ErrorCode(Request request) override { return errorOf(callOf(request)); }
    std::string s3eFBRequest_ErrorString(Request) override { return "failed"; }
    void s3eFBRequest_Delete(Request) override { --openHandles; }

private:
    // After a login as call 0, the first request gets handle 1. Removing entries from `calls`
    // would make open handles point to other calls.
    int open(const std::string& what) {
        ++openHandles;
        calls.push_back({what});
        return static_cast<int>(calls.size()) - 1;
    }
    template <typename Handle>
    Call& callOf(Handle handle) {
        // A handle outside the list throws.
        return calls.at(static_cast<std::size_t>(handle));
    }
    int errorOf(const Call& call) const { return failures.contains(call.what) ? failures.at(call.what) : 0; }
    // The queue and the result are both fixed at this moment: taking a name out of `unanswered` or
    // `failures` later does not change a call already sent. The error code, in contrast, is looked
    // up when the game asks for it.
    void answerLater(const Call& call, const Callback& callback) {
        (unanswered.contains(call.what) ? m_late : m_due)
            .emplace_back([callback, failed = failures.contains(call.what)] { callback(failed ? 1 : 0); });
    }

    std::vector<std::function<void()>> m_due;
    std::vector<std::function<void()>> m_late;
    std::size_t m_taken = 0;
};

} // namespace tessarine::test
