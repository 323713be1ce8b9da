/*
 * Joins the host's Google Mobile Ads table to a Java object. Requests to set up, load and show go
 * down to Java, and each thing that happens to an ad comes back through a native of its own. Those
 * natives carry no data and reach only a notification that the host has registered. `RegisterExt`
 * hands the table, the natives and the trace lines to the bridge together.
 */
#include "extensions/ads/googlemobileads/extTvmGoogleMobileAds.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

namespace {

// Java gets the list and its length as two arguments. A negative count is raised to 0, so -1 is
// passed as 0 and 3 stays 3.
void setup(const char** testDeviceIds, int count) {
    callJava<"extTvmGoogleMobileAdsSetup">(TextList{testDeviceIds, count}, std::max(count, 0));
}

// Ties each Java method name to a notification number fixed at compile time. The order of the list
// is free, as the number comes from the template argument, but a name paired with the wrong
// enumerator would still compile. There are 13 entries for 14 notifications:
// `EXT_TVMGOOGLEMOBILEADS_AD_FAILED_TO_SHOW_CALLBACK` has none.
std::vector<Native> adNatives() {
    return {
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_AD_CLOSED_CALLBACK>("native_AD_CLOSED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_AD_FAILED_TO_LOAD_CALLBACK>("native_AD_FAILED_TO_LOAD_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_AD_LEFT_APPLICATION_CALLBACK>("native_AD_LEFT_APPLICATION_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_AD_OPENED_CALLBACK>("native_AD_OPENED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_AD_LOADED_CALLBACK>("native_AD_LOADED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_CALLBACK>("native_REWARDED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_CLOSED_CALLBACK>(
            "native_REWARDED_VIDEO_AD_CLOSED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_FAILED_TO_LOAD_CALLBACK>(
            "native_REWARDED_VIDEO_AD_FAILED_TO_LOAD_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_LEFT_APPLICATION_CALLBACK>(
            "native_REWARDED_VIDEO_AD_LEFT_APPLICATION_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_LOADED_CALLBACK>(
            "native_REWARDED_VIDEO_AD_LOADED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_AD_OPENED_CALLBACK>(
            "native_REWARDED_VIDEO_AD_OPENED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_STARTED_CALLBACK>(
            "native_REWARDED_VIDEO_STARTED_CALLBACK"),
        signalIfRegistered<EXT_TVMGOOGLEMOBILEADS_REWARDED_VIDEO_FAILED_TO_SHOW_CALLBACK>(
            "native_REWARDED_VIDEO_FAILED_TO_SHOW_CALLBACK"),
    };
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // The two loading slots share a signature, and so do the two showing slots, so keep them in
    // the order of the struct: the interstitial is loaded first but shown last.
    const extTvmGoogleMobileAdsFunctions table{
        registerCallback,
        unregisterCallback,
        setup,
        forward<"extTvmGoogleMobileAdsLoadAd">,
        forward<"s3eTvmGoogleMobileLoadRewardedVideoAd">,
        forward<"s3eTvmGoogleMobileShowRewardedVideoAd">,
        forward<"s3eTvmGoogleMobileShowInterstitialAd">,
    };
    // The traces are keyed by step, and a step may have more than one line, as `MethodsFound` has
    // here. The line for `NativesRefused` holds a "%d" for the error number, so its text must keep
    // exactly that one placeholder.
    registerBridge(
        funcs, {"extTvmGoogleMobileAds", 0xFC0E8773, EXT_TVMGOOGLEMOBILEADS_CALLBACK_MAX, "TVMGOOGLEMOBILEADS"}, table,
        {.javaClass = "com/tarvelmont/extensions/extTvmGoogleMobileAds/extTvmGoogleMobileAds",
         .instanceField = "m_Activity",
         .natives = adNatives(),
         .traces = {{InitStep::Begun, "TVMGOOGLEMOBILEADS extTvmGoogleMobileAdsInit_platform"},
                    {InitStep::ClassFound, "TVMGOOGLEMOBILEADS cls is gotten"},
                    {InitStep::MethodsFound, "TVMGOOGLEMOBILEADS g_s3eTvmGoogleMobileShowRewardedVideoAd"},
                    {InitStep::MethodsFound, "TVMGOOGLEMOBILEADS calbbacks"},
                    {InitStep::NativesRefused, "TVMGOOGLEMOBILEADS RegisterNatives failed error:%d"},
                    {InitStep::Succeeded, "TVMGOOGLEMOBILEADS init success"},
                    {InitStep::Failed, "TVMGOOGLEMOBILEADS fail"},
                    {InitStep::ExceptionLeft, "t", "extTvmGoogleMobileAds"}}});
}
