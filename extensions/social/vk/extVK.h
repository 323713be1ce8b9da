#pragma once

// VK: authorisation and requests.

#include "extensions/glue/s3eTypes.h"

#include "extensions/social/SocialResponse.h"

/// A request comes with a response, and the others with a text.
enum extVKCallback : int32 {
    EXT_VK_AUTORIZE_CB = 0,
    EXT_VK_REQUEST_CB = 1,
    EXT_VK_INFO_REQUEST_CB = 2,
    EXT_VK_INFO_REQUEST_ERROR_CB = 3,
    EXT_VK_CALLBACK_MAX = 4
};

using extVKResponse = extSocialResponse;

/// The slots, in the order in which the host gets them.
struct extVKFunctions {
    s3eResult (*extVKRegister)(extVKCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extVKUnRegister)(extVKCallback cbid, s3eCallback fn);
    void (*extVKAutorize)(const char** permissions, int numPermissions);
    void (*extVKCheckInitURL)();
    void (*extVKInitSDK)(int appID);
    void (*extVKSendRequest)(const char* method, const char* params, const char* photos);
    void (*extVKLogout)();
};
