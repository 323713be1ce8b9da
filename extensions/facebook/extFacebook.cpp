#include "extensions/facebook/extFacebook.h"

#include "extensions/facebook/KnownObjects.h"
#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

#include <clocale>
#include <cstdlib>

using namespace tessarine::extensions;

namespace {

/// Never destroyed, since Java may answer while the game exits.
KnownObjects& knownObjects = *new KnownObjects;

} // namespace

/// Java gets the object that the handle stands for.
template <typename Handle>
requires signatures::isAnyOf<Handle, s3eFBSession, s3eFBDialog, s3eFBRequest>
struct tessarine::extensions::PassedAs<Handle*> {
    using As = AnyObject;
    static As convert(Handle* handle) { return static_cast<As>(knownObjects.objectOf(handle)); }
};

namespace {

/// Sets the error unless every pointer among the arguments is set.
bool areGiven(auto... arguments) {
    [[maybe_unused]] const auto isGiven = [](auto argument) {
        if constexpr (std::is_pointer_v<decltype(argument)>)
            return argument != nullptr;
        return true;
    };
    const bool given = (isGiven(arguments) && ...);
    if (!given)
        s3eEdkErrorSet(EXT_FACEBOOK_ERR_PARAM);
    return given;
}

template <typename Result>
Result failure() {
    if constexpr (std::is_same_v<Result, s3eResult>)
        return S3E_RESULT_ERROR;
    else if constexpr (std::is_same_v<Result, s3eFBResponseType>)
        return UNKNOWN;
    else
        return Result();
}

const char* getCString(Text text) {
    static std::string returned;
    return text ? (returned = *std::move(text)).c_str() : nullptr;
}

/// `callJava` for this library's results: texts in its one buffer, and objects as handles.
template <Name name, typename Result>
Result ask(auto... arguments) {
    if constexpr (std::is_same_v<Result, const char*>)
        return getCString(callJava<name, Text>(arguments...));
    else if constexpr (std::is_pointer_v<Result>)
        return static_cast<Result>(knownObjects.addKnownObject(Jni(), callJava<name, Local<AnyObject>>(arguments...)));
    else
        return callJava<name, Result>(arguments...);
}

/// A slot that forwards its arguments when all are given.
template <Name name, typename Result, typename... Arguments>
Result checked(Arguments... arguments) {
    return areGiven(arguments...) ? ask<name, Result>(arguments...) : failure<Result>();
}

template <Name name, typename Handle>
s3eResult release(Handle* handle) {
    const s3eResult result = checked<name, s3eResult>(handle);
    knownObjects.removeKnownObject(Jni(), handle);
    return result;
}

/// Begins what Java answers later, through the callback.
template <Name name, extFacebookCallback notification>
s3eResult start(auto* handle, auto* callback, void* callbackData, auto... more) {
    if (!areGiven(handle))
        return S3E_RESULT_ERROR;
    const bool awaitsAnother = s3eEdkCallbacksIsRegistered(notification, handle);
    s3eEdkCallbacksRegisterSpecific(notification, asCallback<s3eEdkCallbackSpecific>(callback), callbackData, handle);
    if (notification == EXT_FACEBOOK_REQUEST)
        trace("Calling send");
    const auto result = callJava<name, s3eResult>(handle, more...);
    // Or the answer to the next try would come to both. The host may drop every callback of the handle.
    if (result == S3E_RESULT_ERROR && !awaitsAnother)
        s3eEdkCallbacksUnRegister(notification, asCallback<s3eCallback>(callback), handle);
    return result;
}

s3eFBSession* s3eFBInit(const char* appId, const char* appVersion) {
    return areGiven(appId) ? ask<"s3eFBInit", s3eFBSession*>(appId, appVersion) : nullptr;
}

s3eResult login(s3eFBSession* session, s3eFBLoginCallbackFn callback, void* data, const char** permissions, int count,
                s3eFBSessionLoginBehaviour) {
    return start<"s3eFBSession_Login", EXT_FACEBOOK_LOGIN>(session, callback, data, TextList{permissions, count});
}

s3eResult askToRead(s3eFBSession* session, const char** permissions, int count, s3eFBReauthorizeCallbackFn callback,
                    void* data) {
    return start<"s3eFBSession_ReauthorizeWithReadPermissions", EXT_FACEBOOK_PERMISSIONS>(session, callback, data,
                                                                                          TextList{permissions, count});
}

s3eResult askToPublish(s3eFBSession* session, const char** permissions, int count, s3eFBSessionDefaultAudience,
                       s3eFBReauthorizeCallbackFn callback, void* data) {
    return start<"s3eFBSession_ReauthorizeWithPublishPermissions", EXT_FACEBOOK_PERMISSIONS>(
        session, callback, data, TextList{permissions, count});
}

s3eResult showDialog(s3eFBDialog* dialog, s3eFBDialogCallbackFn callback, void* data) {
    return start<"s3eFBDialog_Show", EXT_FACEBOOK_DIALOG>(dialog, callback, data);
}

s3eResult sendRequest(s3eFBRequest* request, s3eFBRequestCallbackFn callback, void* data) {
    return start<"s3eFBRequest_Send", EXT_FACEBOOK_REQUEST>(request, callback, data);
}

template <Name name>
s3eFBRequest* newRequest(s3eFBSession* session, const char* target, const char* httpMethod) {
    return checked<name, s3eFBRequest*>(session, target, httpMethod ? httpMethod : "GET");
}

s3eResult addRequestText(s3eFBRequest* request, const char* name, const char* value) {
    if (!areGiven(request, name, value))
        return S3E_RESULT_ERROR;
    trace("s3eFBRequest_AddParamString %s %s", name, value);
    return callJava<"s3eFBRequest_AddParamString", s3eResult>(request, name, value);
}

template <typename Handle>
s3eResult addInternalText(Handle* handle, const char* name, const char* value) {
    areGiven(handle, name, value);
    return S3E_RESULT_ERROR;
}

template <typename Result, typename... Arguments>
Result compose(Arguments... arguments) {
    if (areGiven(arguments...))
        trace("3eFBSLComposeViewControlleris not supported on Android.");
    return failure<Result>();
}

s3eResult showComposed(s3eFBSLComposeViewController* controller, s3eFBSLComposeViewControllerCallbackFn, void*) {
    return compose<s3eResult>(controller);
}

/// The number that a price begins with, in any locale. A stream would not do: it fails at the "E" of "0.99EUR".
float amountOf(const char* price) {
    static const locale_t kPlain = newlocale(LC_ALL_MASK, "C", nullptr);
    return price && kPlain ? strtof_l(price, nullptr, kPlain) : 0;
}

s3eBool reportPurchase(const char* price, const char* currency) {
    s3eEdkTvmTrace(kVerboseChannel, "calling extFacebook[51] func: s3eFBAppEvents_Purchase %s, %s", printable(price),
                   printable(currency));
    return checked<"s3eFBAppEvents_Purchase", s3eBool>(amountOf(price), currency);
}

s3eBool reportEvent(const char* name, int count, const char** keys, const char** values) {
    return checked<"s3eFBAppEvents_Custom", s3eBool>(name, TextList{keys, count}, TextList{values, count});
}

/// `result` is 0 for a success, in both of its enumerations.
void answer(const Jni& jni, extFacebookCallback notification, jobject object, int32 result) {
    constexpr const char* kSubjects[] = {"login", "dialog", "request", "permissions"};
    const char* failed = notification == EXT_FACEBOOK_LOGIN ? "failed" : "failed ";
    trace("Sending %s %scallback", kSubjects[notification], result == 0 ? "success " : failed);
    s3eEdkCallbacksEnqueue({.notification = notification,
                            .data = &result,
                            .size = sizeof result,
                            .instance = knownObjects.getKnownObject(jni, object),
                            .oneShot = true});
}

template <extFacebookCallback notification>
void onOutcome(Jni jni, AnyObject object, jboolean succeeded) {
    answer(jni, notification, object, succeeded ? S3E_RESULT_SUCCESS : S3E_RESULT_ERROR);
}

void onDialog(Jni jni, AnyObject dialog, jint outcome) {
    const bool ended = outcome == extFacebookDialogFailed || outcome == extFacebookDialogCanceled;
    answer(jni, EXT_FACEBOOK_DIALOG, dialog, ended ? outcome : extFacebookDialogSuccess);
}

void terminate() {
    releaseInstance();
    trace("extFacebook terminate success");
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extFacebookFunctions table{
        always<nullptr>, // GetErrorString
        lastError,
        s3eFBInit,
        release<"s3eFBTerminate">,
        login,
        askToRead,
        askToPublish,
        checked<"s3eFBSession_Logout">,
        checked<"s3eFBSession_LoggedIn">,
        checked<"s3eFBSession_AccessToken">,
        checked<"s3eFBDialog_WithAction">,
        release<"s3eFBDialog_Delete">,
        checked<"s3eFBDialog_AddParamString">,
        addInternalText,
        checked<"s3eFBDialog_AddParamNumber">,
        showDialog,
        checked<"s3eFBDialog_Error">,
        checked<"s3eFBDialog_ErrorCode">,
        checked<"s3eFBDialog_ErrorString">,
        checked<"s3eFBDialog_Complete">,
        checked<"s3eFBDialog_DidCompleteWithUrl">,
        checked<"s3eFBDialog_DidNotCompleteWithUrl">,
        newRequest<"s3eFBRequest_WithMethodName">,
        newRequest<"s3eFBRequest_WithGraphPath">,
        release<"s3eFBRequest_Delete">,
        addRequestText,
        checked<"s3eFBRequest_AddParamNumber">,
        addInternalText,
        sendRequest,
        checked<"s3eFBRequest_Error">,
        checked<"s3eFBRequest_ErrorCode">,
        checked<"s3eFBRequest_ErrorString">,
        checked<"s3eFBRequest_Complete">,
        checked<"s3eFBRequest_ResponseType">,
        checked<"s3eFBRequest_ResponseRaw">,
        checked<"s3eFBRequest_ResponseAsString">,
        checked<"s3eFBRequest_ResponseAsNumber">,
        checked<"s3eFBRequest_ResponseArrayCount">,
        checked<"s3eFBRequest_ResponseArrayItemAsString">,
        checked<"s3eFBRequest_ResponseDictionaryContainsItem">,
        checked<"s3eFBRequest_ResponseDictionaryItemAsString">,
        always<false>, // The compose view: IsAvailable,
        compose,       // Create,
        compose,       // Delete,
        compose,       // SetInitialText,
        compose,       // AddURL,
        compose,       // RemoveAllURLs,
        compose,       // AddImageWithData,
        compose,       // AddImageWithFilePath,
        compose,       // RemoveAllImages
        showComposed,
        reportPurchase,
        reportEvent,
        [](const char* appId) { return appId; },
        newRequest<"s3eFBRequest_WithURL">,
    };
    registerBridge(
        funcs, {"extFacebook", 0xD2988F0A, EXT_FACEBOOK_CALLBACK_MAX, "FACEBOOK"}, table,
        {.javaClass = "com/ideaworks3d/marmalade/extFacebook",
         .instanceField = "m_Activity",
         .natives = {native<onOutcome<EXT_FACEBOOK_LOGIN>>("LoginCallback"), native<onDialog>("DialogCallback"),
                     native<onOutcome<EXT_FACEBOOK_REQUEST>>("RequestCallback"),
                     native<onOutcome<EXT_FACEBOOK_PERMISSIONS>>("PermissionsCallback")},
         .traces = {{InitStep::Succeeded, "extFacebook init success"}, {InitStep::ExceptionLeft, kMethodsMissing}},
         .terminate = terminate});
}
