#pragma once

// Chartboost: interstitials, rewarded videos and the page of more apps.

#include "extensions/glue/s3eTypes.h"

/// The first comes with an `int32`, the second with a location's record.
enum extChartboostCallback : int32 {
    EXTCHARTBOOST_CALLBACK_INIT_COMPLETE = 0,
    EXTCHARTBOOST_CALLBACK_AD_LOCATION_STATE_CHANGED = 1,
    EXTCHARTBOOST_CALLBACK_MAX = 2
};

enum extChartboostLocationState : int32 {
    S3E_TVM_CHARTBOOST_LOCATION_STATE_IDLE = 0,
    S3E_TVM_CHARTBOOST_LOCATION_STATE_LOADING = 1,
    S3E_TVM_CHARTBOOST_LOCATION_STATE_LOAD_SUCCESS = 2,
    S3E_TVM_CHARTBOOST_LOCATION_STATE_LOAD_ERROR = 3,
    S3E_TVM_CHARTBOOST_LOCATION_STATE_AD_CLOSED = 4,
    S3E_TVM_CHARTBOOST_LOCATION_STATE_AD_CLICKED = 5,
    S3E_TVM_CHARTBOOST_LOCATION_STATE_AD_DISMISSED = 6,
    S3E_TVM_CHARTBOOST_LOCATION_STATE_AD_DIDDISPLAY = 7
};

struct extChartboostLocationInfo {
    extChartboostLocationState state;
    char* location;
    char* str;
};

/// The slots, in the order in which the host gets them.
struct extChartboostFunctions {
    s3eResult (*extChartboostRegister)(extChartboostCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extChartboostUnRegister)(extChartboostCallback cbid, s3eCallback fn);
    void (*extChartboostSetAppID)(const char* id);
    void (*extChartboostSetAppSignature)(const char* signature);
    void (*extChartboostStartSession)();
    void (*extChartboostRequestAd)();
    void (*extChartboostCacheInterstitial)(const char* name);
    void (*extChartboostShowInterstitial)(const char* name);
    void (*extChartboostShowRewarded)(const char* name);
    void (*extChartboostCacheRewarded)(const char* name);
    void (*extChartboostCacheMoreApps)(const char* name);
    void (*extChartboostShowMoreApps)(const char* name);
};
