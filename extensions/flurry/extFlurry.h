#pragma once

// Flurry: analytics and advertisements.

#include "extensions/glue/s3eTypes.h"

/// A failed interstitial comes with an `int32`, and the others with nothing.
enum extFlurryCallback : int32 {
    EXT_FLURRY_CALLBACK_BANNER_FAILED = 0,
    EXT_FLURRY_CALLBACK_BANNER_CLICKED = 1,
    EXT_FLURRY_CALLBACK_INTERSTITIAL_FAILED = 2,
    EXT_FLURRY_CALLBACK_INTERSTITIAL_CLICKED = 3,
    EXT_FLURRY_CALLBACK_INTERSTITIAL_DISPLAY = 4,
    EXT_FLURRY_CALLBACK_INTERSTITIAL_REWARDED = 5,
    EXT_FLURRY_CALLBACK_INTERSTITIAL_CLOSED = 6,
    EXT_FLURRY_CALLBACK_MAX = 7
};

enum extFlurryUserGender : int32 { EXT_FLURRY_MALE = 1, EXT_FLURRY_FEMALE = 2 };

enum extFlurryAdSize : int32 {
    EXT_FLURRY_AD_BANNER_TOP = 1,
    EXT_FLURRY_AD_BANNER_BOTTOM = 2,
    EXT_FLURRY_AD_FULLSCREEN = 3
};

/// Only the space and the size reach Java.
struct extFlurryAdInfo {
    const char* mSpace;
    extFlurryAdSize mSize;
    float mFrame[4];
    int mCountdown;
};

struct s3eLocation {
    int64 m_TimeStampUTC;
    double m_Latitude;
    double m_Longitude;
    double m_Altitude;
    double m_HorizontalAccuracy;
    double m_VerticalAccuracy;
};

/// The slots, in the order in which the host gets them.
struct extFlurryFunctions {
    s3eResult (*extFlurryRegister)(extFlurryCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extFlurryUnRegister)(extFlurryCallback cbid, s3eCallback fn);
    void (*extFlurryStart)(const char* id);
    void (*extFlurryEndSession)();
    void (*extFlurrySetCrashReportingEnabled)(s3eBool value);
    void (*extFlurryLogEvent)(const char* eventName, s3eBool timed);
    void (*extFlurryLogEventParams)(const char* eventName, int numKeys, const char** keys, const char** values,
                                    s3eBool timed);
    void (*extFlurryEndTimedEvent)(const char* eventName);
    void (*extFlurryLogError)(const char* errorName, const char* errorMessage);
    void (*extFlurrySetUserID)(const char* userID);
    void (*extFlurrySetUserAge)(std::uint8_t age);
    void (*extFlurrySetUserGender)(extFlurryUserGender gender);
    /// The arguments of these three do not reach Java.
    void (*extFlurrySetLocation)(s3eLocation* location);
    void (*extFlurrySetSessionReportOnClose)(s3eBool sendReportOnClose);
    void (*extFlurrySetSessionReportOnPause)(s3eBool sendReportOnPause);
    void (*extFlurryAppCircleEnable)();
    void (*extFlurrySetDefaultText)(const char* text);
    void (*extFlurryShowAdBanner)(s3eBool show);
    void (*extFlurryShowOfferWall)();
    void (*s3eDebugAdEnabled)(s3eBool value);
    void (*extFlurryShowAd)(const extFlurryAdInfo* info);
    void (*extFlurryShowAdInterstitial)(const char* space, s3eBool preload);
    void (*extFlurryHideAd)(const char* space);
    void (*extFlurryHideAllAds)();
};
