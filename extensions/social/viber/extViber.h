#pragma once

// Viber: authorisation.

#include "extensions/glue/s3eTypes.h"

#include "extensions/social/SocialResponse.h"

/// The first comes with a text, the second with a response.
enum extViberCallback : int32 { EXT_VIBER_AUTORIZE_CB = 0, EXT_VIBER_REQUEST_CB = 1, EXT_VIBER_CALLBACK_MAX = 2 };

using extViberResponse = extSocialResponse;

/// The slots, in the order in which the host gets them.
struct extViberFunctions {
    s3eResult (*extViberRegister)(extViberCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extViberUnRegister)(extViberCallback cbid, s3eCallback fn);
    void (*extViberAutorize)(const char* appId, const char* bundleId, const char* permissions);
    void (*extViberCheckInitURL)();
};
