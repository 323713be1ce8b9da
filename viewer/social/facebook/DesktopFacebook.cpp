/*
 * Stands in for the Facebook extension by writing to the log, for each function, the C++ source
 * line that would pass the call over a bridge. The three helpers at the top build that line, for
 * integer results, success codes and data. The methods then return fixed answers: not logged in,
 * empty strings, error code 0, and fresh numbers for dialogs and requests. Callbacks are dropped,
 * so a task that waits for one gets no answer from here.
 */
#include "viewer/social/facebook/DesktopFacebook.h"

#include "viewer/base/Log.h"

namespace tessarine::viewer::social {
namespace {

// Text for the end of a logged line. It is printed, not evaluated.
constexpr const char* kAsResult = "==0?S3E_RESULT_SUCCESS:S3E_RESULT_ERROR";

// The callback is the last parameter so that it can default to "0", but it is printed before the
// closing text. With "return ", "f" and ";" the line ends in
// s3eCommonInt(fbExtName,"f",0,params);.
void logIntCall(const char* before, const char* function, const char* after, const char* callback = "0") {
    logMessage("\n FLASH_INSTRUCTIONS %sCPPASBridge::Instance()->s3eCommonInt(fbExtName,\"%s\",%s,params)%s", before,
               function, callback, after);
}

void logResultCall(const char* function, const char* callback = "0") {
    logIntCall("return ", function, kAsResult, callback);
}

// The empty string is the result that the data functions hand to their callers.
std::string logDataCall(const char* function) {
    logMessage("\n FLASH_INSTRUCTIONS CPPASBridge::Instance()->s3eCommonData(fbExtName,\"%s\",0,params,(void**)&data,"
               "dataSize)",
               function);
    return {};
}

} // namespace

bool DesktopFacebook::s3eFBInit(const std::string&, const std::string&) {
    // __func__ is the bare method name, so renaming a method also changes the name in the log.
    logIntCall("", __func__, "");
    return true;
}

bool DesktopFacebook::s3eFBSession_LoggedIn() {
    logIntCall("return ", __func__, "==0?S3E_FALSE:S3E_TRUE");
    return false;
}

// The callback's name goes into the log as text, while the callback itself is neither kept nor
// run.
void DesktopFacebook::s3eFBSession_Login(Callback, const Permissions&) {
    logResultCall(__func__, "&s3eFBSession_LoginCB");
}

void DesktopFacebook::s3eFBSession_Logout() {
    logResultCall("s3eFBSession_LoggedIn");
}

std::string DesktopFacebook::s3eFBSession_AccessToken() {
    return logDataCall(__func__);
}

void DesktopFacebook::s3eFBSession_ReauthorizeWithPublishPermissions(Callback, const Permissions&) {
    logResultCall(__func__, "&s3eFBSession_ReauthorizeCB");
}

// A dialog is made for whatever action is asked, so callers go on past their check for a missing
// one. The numbers run 0, 1, 2, and 0 is a valid dialog.
std::optional<IFacebookExtension::Dialog> DesktopFacebook::s3eFBDialog_WithAction(const std::string&) {
    logIntCall("", __func__, ";");
    return Dialog{m_dialogsMade++};
}

void DesktopFacebook::s3eFBDialog_AddParamString(Dialog, const std::string&, const std::string&) {
    logResultCall(__func__);
}

void DesktopFacebook::s3eFBDialog_Show(Dialog, Callback) {
    logResultCall(__func__, "&s3eFBDialogCB");
}

std::string DesktopFacebook::s3eFBDialog_DidCompleteWithUrl(Dialog) {
    return logDataCall(__func__);
}

unsigned DesktopFacebook::s3eFBDialog_ErrorCode(Dialog) {
    logIntCall("return ", __func__, "");
    return 0;
}

// Nothing has to be released, since a dialog is just a number here.
void DesktopFacebook::s3eFBDialog_Delete(Dialog) {
    logIntCall("res = ", __func__, kAsResult);
}

// Requests have their own counter, so a request and a dialog may both be number 0.
std::optional<IFacebookExtension::Request> DesktopFacebook::s3eFBRequest_WithGraphPath(const std::string&,
                                                                                       const std::string&) {
    logIntCall("", __func__, "");
    return Request{m_requestsMade++};
}

void DesktopFacebook::s3eFBRequest_AddParamString(Request, const std::string&, const std::string&) {
    logResultCall(__func__);
}

void DesktopFacebook::s3eFBRequest_AddParamNumber(Request, const std::string&, std::int64_t) {
    logResultCall(__func__);
}

// Reports the request as sent, although no answer will follow.
bool DesktopFacebook::s3eFBRequest_Send(Request, Callback) {
    logResultCall(__func__, "&s3eFBRequestCB");
    return true;
}

std::string DesktopFacebook::s3eFBRequest_ResponseRaw(Request) {
    return logDataCall(__func__);
}

int DesktopFacebook::s3eFBRequest_ErrorCode(Request) {
    logIntCall("return ", __func__, "");
    return 0;
}

std::string DesktopFacebook::s3eFBRequest_ErrorString(Request) {
    return logDataCall(__func__);
}

void DesktopFacebook::s3eFBRequest_Delete(Request) {
    logIntCall("res = ", __func__, kAsResult);
}

} // namespace tessarine::viewer::social
