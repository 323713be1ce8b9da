/*
 * Declares the notifications, the availability values and the calls of the SuperSonic bridge. The
 * host can ask for availability directly, which returns a `bool`, or wait for a change, which
 * brings an `extSuperSonicAvailability`. The two forms use opposite numbers.
 */
#pragma once

// SuperSonic: rewarded videos and interstitials.

#include "extensions/glue/s3eTypes.h"

/// A change of availability comes with the new one, and the others with nothing.
enum extSuperSonicCallback : int32 {
    EXT_SUPERSONIC_CALLBACK_SESSION_STARTED = 0,
    EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_INIT_FAIL = 1,
    EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_OPENED = 2,
    EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_CLOSED = 3,
    EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_START = 4,
    EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_END = 5,
    EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_REWARDED = 6,
    EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_AVAILABILITY_CHANGED = 7,
    EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_INIT_FAIL = 8,
    EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_SHOW_SUCCESS = 9,
    EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_SHOW_FAIL = 10,
    EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_AD_CLICKED = 11,
    EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_AD_CLOSED = 12,
    EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_AVAILABILITY_CHANGED = 13,
    // The count of notifications, 14 for the values 0 to 13.
    EXT_SUPERSONIC_CALLBACK_MAX = 14
};

// Zero means available, so a receiver must compare with the names and not test for non-zero.
enum extSuperSonicAvailability : int32 { EXT_SUPERSONIC_AVAILABILITY = 0, EXT_SUPERSONIC_NOT_AVAILABILITY = 1 };

/// The slots, in the order in which the host gets them.
struct extSuperSonicFunctions {
    s3eResult (*extSuperSonicRegister)(extSuperSonicCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extSuperSonicUnRegister)(extSuperSonicCallback cbid, s3eCallback fn);
    void (*extSuperSonicStartSession)();
    // A true answer here corresponds to `EXT_SUPERSONIC_AVAILABILITY`, whose value is 0, so the
    // result must not be cast to that enum.
    bool (*extSuperSonicIsRewardedVideoAwalable)();
    void (*extSuperSonicShowRewardedVideo)();
    bool (*extSuperSonicIsInterstitialAwalable)();
    void (*extSuperSonicShowInterstitial)();
    void (*extSuperSonicSetAppId)(const char* appId);
    void (*extSuperSonicSetPlacement)(const char* placement);
};
