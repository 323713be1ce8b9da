/*
 * Declares the events and the function table of the Appodeal bridge. The host registers for events
 * by number, initializes with a key and an ad type, and then passes an ad type to the calls that
 * cache, show or hide. Questions such as `s3eAppodealIsLoaded` are answered at once by a `bool`,
 * while the course of an ad is told by events.
 */
#pragma once

// Appodeal: banners, interstitials and videos. The ad types are the Java side's numbers.

#include "extensions/glue/s3eTypes.h"

/// None comes with data.
enum extAppodealAdsCallback : int32 {
    // The groups differ in what they contain, so an event cannot be computed from a group's start
    // and a fixed offset. Offset 3 is a click for banners (0 + 3) but a close for interstitials (4
    // + 3 = 7), and the videos have a finish where interstitials have a click.
    EXT_APPODEALADS_BANNER_LOADED = 0,
    EXT_APPODEALADS_BANNER_FAILED_TO_LOAD = 1,
    EXT_APPODEALADS_BANNER_SHOWN = 2,
    EXT_APPODEALADS_BANNER_CLICKED = 3,
    EXT_APPODEALADS_INTERSTITIAL_LOADED = 4,
    EXT_APPODEALADS_INTERSTITIAL_FAILED_TO_LOAD = 5,
    EXT_APPODEALADS_INTERSTITIAL_SHOWN = 6,
    EXT_APPODEALADS_INTERSTITIAL_CLOSED = 7,
    EXT_APPODEALADS_INTERSTITIAL_CLICKED = 8,
    EXT_APPODEALADS_NON_SKIPPABLE_VIDEO_LOADED = 9,
    EXT_APPODEALADS_NON_SKIPPABLE_VIDEO_FAILED_TO_LOAD = 10,
    EXT_APPODEALADS_NON_SKIPPABLE_VIDEO_SHOWN = 11,
    EXT_APPODEALADS_NON_SKIPPABLE_VIDEO_CLOSED = 12,
    EXT_APPODEALADS_NON_SKIPPABLE_VIDEO_FINISHED = 13,
    EXT_APPODEALADS_REWARDED_VIDEO_LOADED = 14,
    EXT_APPODEALADS_REWARDED_VIDEO_FAILED_TO_LOAD = 15,
    EXT_APPODEALADS_REWARDED_VIDEO_SHOWN = 16,
    EXT_APPODEALADS_REWARDED_VIDEO_CLOSED = 17,
    EXT_APPODEALADS_REWARDED_VIDEO_FINISHED = 18,
    EXT_APPODEALADS_SKIPPABLE_VIDEO_LOADED = 19,
    EXT_APPODEALADS_SKIPPABLE_VIDEO_FAILED_TO_LOAD = 20,
    EXT_APPODEALADS_SKIPPABLE_VIDEO_SHOWN = 21,
    EXT_APPODEALADS_SKIPPABLE_VIDEO_CLOSED = 22,
    EXT_APPODEALADS_SKIPPABLE_VIDEO_FINISHED = 23,
    // The count of events, 24 for the values 0 to 23, which the bridge gets at registration.
    EXT_APPODEALADS_CALLBACK_MAX = 24
};

/// The slots, in the order in which the host gets them.
struct extAppodealAdsFunctions {
    s3eResult (*extAppodealAdsRegister)(extAppodealAdsCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extAppodealAdsUnRegister)(extAppodealAdsCallback cbid, s3eCallback fn);
    void (*s3eAppodealInitialize)(const char* appKey, int adType);
    // The returned flag is the call's direct answer; shown, closed and finished come separately as
    // events.
    bool (*s3eAppodealShow)(int adType);
    void (*s3eAppodealConfirm)(int adType);
    void (*s3eAppodealHide)(int adType);
    void (*s3eAppodealCache)(int adType);
    bool (*s3eAppodealIsLoaded)(int adType);
    bool (*s3eAppodealIsPrecache)(int adType);
    void (*s3eAppodealSetAutoCache)(int adType, bool autoCache);
    void (*s3eAppodealSetOnLoadedTriggerBoth)(int adType, bool onLoadedTriggerBoth);
    void (*s3eAppodealDisableNetwork)(const char* network);
    void (*s3eAppodealDisableLocationCheck)();
    void (*s3eAppodealDisableWriteExternalStorageCheck)();
    void (*s3eAppodealSetTesting)(bool enable);
};
