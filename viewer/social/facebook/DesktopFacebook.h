#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/social/facebook/IFacebookExtension.h"

namespace tessarine::viewer::social {

/// The desktop has no Facebook: nobody is logged in and no callback ever runs. Each function logs the call that a build
/// with a bridge would make.
class DesktopFacebook final : public IGService, public IFacebookExtension {
public:
    // Reports success, so start-up goes on as if Facebook were there.
    bool s3eFBInit(const std::string& appId, const std::string& appVersion) override;
    bool s3eFBSession_LoggedIn() override;
    void s3eFBSession_Login(Callback callback, const Permissions& permissions) override;
    void s3eFBSession_Logout() override;
    std::string s3eFBSession_AccessToken() override;
    void s3eFBSession_ReauthorizeWithPublishPermissions(Callback callback, const Permissions& permissions) override;

    std::optional<Dialog> s3eFBDialog_WithAction(const std::string& action) override;
    void s3eFBDialog_AddParamString(Dialog dialog, const std::string& name, const std::string& value) override;
    // What a caller leaves to the callback, such as deleting the dialog, does not happen through
    // it here.
    void s3eFBDialog_Show(Dialog dialog, Callback callback) override;
    std::string s3eFBDialog_DidCompleteWithUrl(Dialog dialog) override;
    unsigned s3eFBDialog_ErrorCode(Dialog dialog) override;
    void s3eFBDialog_Delete(Dialog dialog) override;

    // Does not return an empty optional, so the failure path of callers is not exercised on the
    // desktop.
    std::optional<Request> s3eFBRequest_WithGraphPath(const std::string& path, const std::string& method) override;
    void s3eFBRequest_AddParamString(Request request, const std::string& name, const std::string& value) override;
    void s3eFBRequest_AddParamNumber(Request request, const std::string& name, std::int64_t value) override;
    bool s3eFBRequest_Send(Request request, Callback callback) override;
    std::string s3eFBRequest_ResponseRaw(Request request) override;
    int s3eFBRequest_ErrorCode(Request request) override;
    std::string s3eFBRequest_ErrorString(Request request) override;
    void s3eFBRequest_Delete(Request request) override;

private:
    // The number of the next dialog. Deleting one does not lower it, so numbers are not handed out
    // again.
    int m_dialogsMade = 0;
    int m_requestsMade = 0;
};

} // namespace tessarine::viewer::social
