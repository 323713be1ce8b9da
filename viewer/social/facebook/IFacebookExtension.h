#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace tessarine::viewer::social {

/// What a platform offers of Facebook: a session, dialogs and graph requests. A platform that has it puts it among the
/// engine's services. Callbacks run in a later frame, with 0 for success.
class IFacebookExtension {
public:
    using Callback = std::function<void(int result)>;
    using Permissions = std::vector<std::string>;
    enum class Dialog : int {};
    enum class Request : int {};

    virtual ~IFacebookExtension() = default;

    /// Opens the one session, or finds it open. False when that cannot be done.
    [[nodiscard]] virtual bool s3eFBInit(const std::string& appId, const std::string& appVersion) = 0;
    [[nodiscard]] virtual bool s3eFBSession_LoggedIn() = 0;
    virtual void s3eFBSession_Login(Callback callback, const Permissions& permissions) = 0;
    virtual void s3eFBSession_Logout() = 0;
    [[nodiscard]] virtual std::string s3eFBSession_AccessToken() = 0;
    virtual void s3eFBSession_ReauthorizeWithPublishPermissions(Callback callback, const Permissions& permissions) = 0;

    [[nodiscard]] virtual std::optional<Dialog> s3eFBDialog_WithAction(const std::string& action) = 0;
    virtual void s3eFBDialog_AddParamString(Dialog dialog, const std::string& name, const std::string& value) = 0;
    virtual void s3eFBDialog_Show(Dialog dialog, Callback callback) = 0;
    [[nodiscard]] virtual std::string s3eFBDialog_DidCompleteWithUrl(Dialog dialog) = 0;
    [[nodiscard]] virtual unsigned s3eFBDialog_ErrorCode(Dialog dialog) = 0;
    virtual void s3eFBDialog_Delete(Dialog dialog) = 0;

    [[nodiscard]] virtual std::optional<Request> s3eFBRequest_WithGraphPath(const std::string& path,
                                                                            const std::string& method) = 0;
    virtual void s3eFBRequest_AddParamString(Request request, const std::string& name, const std::string& value) = 0;
    virtual void s3eFBRequest_AddParamNumber(Request request, const std::string& name, std::int64_t value) = 0;
    /// False when it was not sent; the callback then never runs.
    [[nodiscard]] virtual bool s3eFBRequest_Send(Request request, Callback callback) = 0;
    [[nodiscard]] virtual std::string s3eFBRequest_ResponseRaw(Request request) = 0;
    [[nodiscard]] virtual int s3eFBRequest_ErrorCode(Request request) = 0;
    [[nodiscard]] virtual std::string s3eFBRequest_ErrorString(Request request) = 0;
    virtual void s3eFBRequest_Delete(Request request) = 0;
};

} // namespace tessarine::viewer::social
