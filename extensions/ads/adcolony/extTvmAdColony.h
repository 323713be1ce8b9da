/*
 * Declares what the host and the AdColony bridge exchange: notification numbers, the record that
 * goes with each, and the table of calls. Configuring and loading return nothing, so their outcome
 * is read from the records.
 */
#pragma once

// AdColony: video advertisements by zone.

#include "extensions/glue/s3eTypes.h"

enum extTvmAdColonyCallback : int32 {
    EXT_TVMADCOLONY_CALLBACK_INIT_RESULT = 0,
    EXT_TVMADCOLONY_CALLBACK_ZONE_STATE_CHANGED = 1,
    EXT_TVMADCOLONY_CALLBACK_MAX = 2
};

// Loading and showing each have a success and an error value, so one notification covers a zone's
// whole course.
enum extTvmAdColonyZoneState : int32 {
    S3E_TVM_AD_COLONY_ZONE_STATE_IDLE = 0,
    S3E_TVM_AD_COLONY_ZONE_STATE_LOADING = 1,
    S3E_TVM_AD_COLONY_ZONE_STATE_LOAD_SUCCESS = 2,
    S3E_TVM_AD_COLONY_ZONE_STATE_LOAD_ERROR = 3,
    S3E_TVM_AD_COLONY_ZONE_STATE_SHOW_SUCCESS = 4,
    S3E_TVM_AD_COLONY_ZONE_STATE_SHOW_ERROR = 5
};

// Built by position in `onInitResult`, so the order of the members matters.
struct extTvmAdColonyInitInfo {
    s3eResult res;
    char* str;
};

struct extTvmAdColonyZoneInfo {
    extTvmAdColonyZoneState state;
    char* zoneID;
    char* str;
};

/// The slots, in the order in which the host gets them.
struct extTvmAdColonyFunctions {
    s3eResult (*extTvmAdColonyRegister)(extTvmAdColonyCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extTvmAdColonyUnRegister)(extTvmAdColonyCallback cbid, s3eCallback fn);
    // `numZones` is the length of `zoneIds`.
    void (*extTvmAdColonyConfigure)(const char* clientOptions, const char* appId, const char** zoneIds, int numZones);
    void (*extTvmAdColonyLoadAd)(const char* zoneId);
    void (*extTvmAdColonyShowAd)(const char* zoneId);
};
