#pragma once

// Facebook: login, dialogs, Graph requests and app events. A text that a slot gives is good until the next that gives
// one.

#include "extensions/glue/s3eTypes.h"

enum extFacebookError : int32 { EXT_FACEBOOK_ERR_NONE = 0, EXT_FACEBOOK_ERR_PARAM = 1, EXT_FACEBOOK_ERR_UNAVAIL = 5 };

enum extFacebookCallback : int32 {
    EXT_FACEBOOK_LOGIN = 0,
    EXT_FACEBOOK_DIALOG = 1,
    EXT_FACEBOOK_REQUEST = 2,
    EXT_FACEBOOK_PERMISSIONS = 3,
    EXT_FACEBOOK_CALLBACK_MAX = 4
};

enum s3eFBSessionLoginBehaviour : int32 {
    s3eFBSessionBehaviourWithFallbackToWebView = 0,
    s3eFBSessionBehaviourWithNoFallbackToWebView = 1,
    s3eFBSessionBehaviourForcingWebView = 2,
    s3eFBSessionBehaviourUseSystemAccountIfPresent = 3
};

enum s3eFBSessionDefaultAudience : int32 {
    s3eFBSessionDefaultAudienceNone = 0,
    s3eFBSessionDefaultAudienceOnlyMe = 10,
    s3eFBSessionDefaultAudienceFriends = 20,
    s3eFBSessionDefaultAudienceEveryone = 30
};

enum extFacebookDialogResult : int32 {
    extFacebookDialogSuccess = 0,
    extFacebookDialogFailed = 1,
    extFacebookDialogCanceled = 2
};

enum s3eFBResponseType : int32 { STRING_TYPE = 0, NUMBER_TYPE = 1, ARRAY_TYPE = 2, DICTIONARY_TYPE = 3, UNKNOWN = 4 };

// Handles. Only the first 64 that live at one time get their answers.
struct s3eFBSession;
struct s3eFBDialog;
struct s3eFBRequest;
/// Android has none.
struct s3eFBSLComposeViewController;

using s3eFBLoginCallbackFn = void (*)(s3eFBSession*, s3eResult*, void* cbData);
using s3eFBReauthorizeCallbackFn = s3eFBLoginCallbackFn;
using s3eFBDialogCallbackFn = void (*)(s3eFBDialog*, extFacebookDialogResult*, void* cbData);
using s3eFBRequestCallbackFn = void (*)(s3eFBRequest*, s3eResult*, void* cbData);
using s3eFBSLComposeViewControllerCallbackFn = void (*)(s3eFBSLComposeViewController*, s3eResult*, void* cbData);

/// The slots, in the order in which the host gets them.
struct extFacebookFunctions {
    const char* (*extFacebookGetErrorString)();
    extFacebookError (*extFacebookGetError)();
    s3eFBSession* (*s3eFBInit)(const char* appId, const char* appVersion);
    s3eResult (*s3eFBTerminate)(s3eFBSession*);
    s3eResult (*s3eFBSession_Login)(s3eFBSession*, s3eFBLoginCallbackFn cb, void* cbData, const char** permissions,
                                    int numPermissions, s3eFBSessionLoginBehaviour);
    s3eResult (*s3eFBSession_ReauthorizeWithReadPermissions)(s3eFBSession*, const char** permissions,
                                                             int numPermissions, s3eFBReauthorizeCallbackFn cb,
                                                             void* cbData);
    s3eResult (*s3eFBSession_ReauthorizeWithPublishPermissions)(s3eFBSession*, const char** permissions,
                                                                int numPermissions, s3eFBSessionDefaultAudience,
                                                                s3eFBReauthorizeCallbackFn cb, void* cbData);
    s3eResult (*s3eFBSession_Logout)(s3eFBSession*);
    s3eBool (*s3eFBSession_LoggedIn)(s3eFBSession*);
    const char* (*s3eFBSession_AccessToken)(s3eFBSession*);
    s3eFBDialog* (*s3eFBDialog_WithAction)(s3eFBSession*, const char* action);
    s3eResult (*s3eFBDialog_Delete)(s3eFBDialog*);
    s3eResult (*s3eFBDialog_AddParamString)(s3eFBDialog*, const char* name, const char* value);
    s3eResult (*s3eFBDialog_AddParamStringInternal)(s3eFBDialog*, const char* name, const char* value);
    s3eResult (*s3eFBDialog_AddParamNumber)(s3eFBDialog*, const char* name, int64 value);
    s3eResult (*s3eFBDialog_Show)(s3eFBDialog*, s3eFBDialogCallbackFn cb, void* cbData);
    s3eBool (*s3eFBDialog_Error)(s3eFBDialog*);
    uint32 (*s3eFBDialog_ErrorCode)(s3eFBDialog*);
    const char* (*s3eFBDialog_ErrorString)(s3eFBDialog*);
    s3eBool (*s3eFBDialog_Complete)(s3eFBDialog*);
    const char* (*s3eFBDialog_DidCompleteWithUrl)(s3eFBDialog*);
    const char* (*s3eFBDialog_DidNotCompleteWithUrl)(s3eFBDialog*);
    s3eFBRequest* (*s3eFBRequest_WithMethodName)(s3eFBSession*, const char* methodName, const char* httpMethod);
    s3eFBRequest* (*s3eFBRequest_WithGraphPath)(s3eFBSession*, const char* graphPath, const char* httpMethod);
    s3eResult (*s3eFBRequest_Delete)(s3eFBRequest*);
    s3eResult (*s3eFBRequest_AddParamString)(s3eFBRequest*, const char* name, const char* value);
    s3eResult (*s3eFBRequest_AddParamNumber)(s3eFBRequest*, const char* name, int64 value);
    s3eResult (*s3eFBRequest_AddParamStringInternal)(s3eFBRequest*, const char* name, const char* value);
    s3eResult (*s3eFBRequest_Send)(s3eFBRequest*, s3eFBRequestCallbackFn cb, void* cbData);
    s3eBool (*s3eFBRequest_Error)(s3eFBRequest*);
    uint32 (*s3eFBRequest_ErrorCode)(s3eFBRequest*);
    const char* (*s3eFBRequest_ErrorString)(s3eFBRequest*);
    s3eBool (*s3eFBRequest_Complete)(s3eFBRequest*);
    s3eFBResponseType (*s3eFBRequest_ResponseType)(s3eFBRequest*);
    const char* (*s3eFBRequest_ResponseRaw)(s3eFBRequest*);
    const char* (*s3eFBRequest_ResponseAsString)(s3eFBRequest*);
    int64 (*s3eFBRequest_ResponseAsNumber)(s3eFBRequest*);
    int (*s3eFBRequest_ResponseArrayCount)(s3eFBRequest*);
    const char* (*s3eFBRequest_ResponseArrayItemAsString)(s3eFBRequest*, int index);
    s3eBool (*s3eFBRequest_ResponseDictionaryContainsItem)(s3eFBRequest*, const char* key);
    const char* (*s3eFBRequest_ResponseDictionaryItemAsString)(s3eFBRequest*, const char* key);
    s3eBool (*s3eFBSLComposeViewController_IsAvailable)();
    s3eFBSLComposeViewController* (*s3eFBSLComposeViewController_Create)();
    s3eResult (*s3eFBSLComposeViewController_Delete)(s3eFBSLComposeViewController*);
    s3eResult (*s3eFBSLComposeViewController_SetInitialText)(s3eFBSLComposeViewController*, const char* text);
    s3eResult (*s3eFBSLComposeViewController_AddURL)(s3eFBSLComposeViewController*, const char* url);
    s3eResult (*s3eFBSLComposeViewController_RemoveAllURLs)(s3eFBSLComposeViewController*);
    s3eResult (*s3eFBSLComposeViewController_AddImageWithData)(s3eFBSLComposeViewController*, void* imageData,
                                                               int width, int height);
    s3eResult (*s3eFBSLComposeViewController_AddImageWithFilePath)(s3eFBSLComposeViewController*,
                                                                   const char* imagePath);
    s3eResult (*s3eFBSLComposeViewController_RemoveAllImages)(s3eFBSLComposeViewController*);
    s3eResult (*s3eFBSLComposeViewController_Show)(s3eFBSLComposeViewController*,
                                                   s3eFBSLComposeViewControllerCallbackFn cb, void* cbData);
    s3eBool (*s3eFBAppEvents_Purchase)(const char* price, const char* currency);
    s3eBool (*s3eFBAppEvents_Custom)(const char* eventName, int numKeys, const char** keys, const char** values);
    const char* (*s3eFBGetAppID)(const char* internalAppId);
    s3eFBRequest* (*s3eFBRequest_WithURL)(s3eFBSession*, const char* url, const char* httpMethod);
};
