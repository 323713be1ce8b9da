#pragma once

// Amazon's mobile analytics and push messages.

#include "extensions/glue/s3eTypes.h"

/// The token and the launch come with a text.
enum extTvmAmazonAwsCallback : int32 {
    S3E_AMAZONAWS_TOKEN_RECIEVED = 0,
    S3E_AMAZONAWS_MESSAGE_RECIEVED = 1,
    EXT_TVMAMAZONAWS_APP_LAUNCHED_WITH_DATA = 2,
    S3E_EXT_TVMAMAZONAWS_CALLBACK_MAX = 3
};

struct extTvmAmazonAwsMessageRecievedData {
    const char* title;
    const char* message;
    const char* userData;
};

struct extTvmAmazonAwsAttribute {
    const char* name;
    const char* value;
};

struct extTvmAmazonAwsMetric {
    const char* name;
    double value;
};

struct extTvmAmazonAwsEvent {
    static constexpr int32 kMostEntries = 40;

    const char* eventName;
    int32 attributesNum;
    int32 metricsNum;
    extTvmAmazonAwsAttribute attributes[kMostEntries];
    extTvmAmazonAwsMetric metrics[kMostEntries];
};

/// The slots, in the order in which the host gets them.
struct extTvmAmazonAwsFunctions {
    s3eResult (*extTvmAmazonAwsRegister)(extTvmAmazonAwsCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extTvmAmazonAwsUnRegister)(extTvmAmazonAwsCallback cbid, s3eCallback fn);
    void (*extTvmAmazonAwsAnalyticsSendEvent)(extTvmAmazonAwsEvent* event);
    void (*extTvmAmazonAwsAnalyticsStart)(const char* appId, const char* identityPoolId);
    void (*extTvmAmazonAwsStartMessaging)(bool passMessageToApp);
    /// The caller frees it with `delete[]`.
    const char* (*extTvmAmazonAwsGetToken)();
};
