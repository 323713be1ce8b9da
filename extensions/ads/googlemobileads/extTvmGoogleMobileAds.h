/*
 * Declares the notifications and calls of the Google Mobile Ads bridge. Loading names an ad unit
 * and returns nothing, so the host learns from a notification whether it may go on to show the ad.
 * Interstitials and rewarded videos have separate sets of notifications.
 */
#pragma once

// Google Mobile Ads: interstitials and rewarded videos.

#include "extensions/glue/s3eTypes.h"

/// None comes with data, and an interstitial's failure to show never comes.
enum extTvmGoogleMobileAdsCallback : int32 {
    EXT_TVMGOOGLEMOBILEADS_AD_CLOSED_CALLBACK = 0,
    EXT_TVMGOOGLEMOBILEADS_AD_FAILED_TO_LOAD_CALLBACK = 1,
    EXT_TVMGOOGLEMOBILEADS_AD_LEFT_APPLICATION_CALLBACK = 2,
    EXT_TVMGOOGLEMOBILEADS_AD_OPENED_CALLBACK = 3,
    EXT_TVMGOOGLEMOBILEADS_AD_LOADED_CALLBACK = 4,
    // Its number has to stay taken: without it `EXT_TVMGOOGLEMOBILEADS_REWARDED_CALLBACK` would
    // move from 6 to 5, and so would all that follow by one.
    EXT_TVMGOOGLEMOBILEADS_AD_FAILED_TO_SHOW_CALLBACK = 5,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_CALLBACK = 6,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_CLOSED_CALLBACK = 7,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_FAILED_TO_LOAD_CALLBACK = 8,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_LEFT_APPLICATION_CALLBACK = 9,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_LOADED_CALLBACK = 10,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_OPENED_CALLBACK = 11,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_STARTED_CALLBACK = 12,
    EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_FAILED_TO_SHOW_CALLBACK = 13,
    EXT_TVMGOOGLEMOBILEADS_CALLBACK_MAX = 14
};

/// The slots, in the order in which the host gets them.
struct extTvmGoogleMobileAdsFunctions {
    s3eResult (*extTvmGoogleMobileAdsRegister)(extTvmGoogleMobileAdsCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extTvmGoogleMobileAdsUnRegister)(extTvmGoogleMobileAdsCallback cbid, s3eCallback fn);
    // `numTestDevices` is the length of `testDeviceIds`.
    void (*extTvmGoogleMobileAdsSetup)(const char** testDeviceIds, int numTestDevices);
    void (*extTvmGoogleMobileAdsLoadAd)(const char* unitId);
    void (*s3eTvmGoogleMobileLoadRewardedVideoAd)(const char* unitId);
    // Takes no unit, so the choice of ad is made when loading.
    void (*s3eTvmGoogleMobileShowRewardedVideoAd)();
    void (*s3eTvmGoogleMobileShowInterstitialAd)();
};
