#include "extensions/flurry/extFlurry.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

namespace {

constexpr int kFrameCapacity = 64;

void logEventParams(const char* name, int count, const char** keys, const char** values, s3eBool timed) {
    if (const LocalFrame frame(Jni(), kFrameCapacity); frame)
        callJava<"extFlurryLogEventParams">(name, TextList{keys, count}, TextList{values, count}, timed);
    else
        s3eEdkTvmTrace(identity().name, "extFlurryLogEventParams_platform out of memory in local reference table");
}

void setUserAge(std::uint8_t age) {
    callJava<"extFlurrySetUserAge">(int{age});
}

void setUserGender(extFlurryUserGender gender) {
    if (gender == EXT_FLURRY_MALE || gender == EXT_FLURRY_FEMALE)
        callJava<"extFlurrySetUserGender">(gender == EXT_FLURRY_MALE);
}

template <Name name, typename Argument>
void withoutArgument(Argument) {
    callJava<name>();
}

void showAdBanner(s3eBool show) {
    if (show <= 1)
        callJava<"extFlurryShowAdBanner">(show);
}

void showAd(const extFlurryAdInfo* info) {
    if (info)
        callJava<"extFlurryShowAd">(info->mSpace, info->mSize);
}

void showAdInterstitial(const char* space, s3eBool preload) {
    if (preload <= 1)
        callJava<"extFlurryShowAdInterstitial">(space, preload);
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extFlurryFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extFlurryStart">,
        forward<"extFlurryEndSession">,
        forward<"extFlurrySetCrashReportingEnabled">,
        forward<"extFlurryLogEvent">,
        logEventParams,
        forward<"extFlurryEndTimedEvent">,
        forward<"extFlurryLogError">,
        forward<"extFlurrySetUserID">,
        setUserAge,
        setUserGender,
        withoutArgument<"extFlurrySetLocation">,
        withoutArgument<"extFlurrySetSessionReportOnClose">,
        withoutArgument<"extFlurrySetSessionReportOnPause">,
        forward<"extFlurryAppCircleEnable">,
        forward<"extFlurrySetDefaultText">,
        showAdBanner,
        forward<"extFlurryShowOfferWall">,
        forward<"s3eDebugAdEnabled">,
        showAd,
        showAdInterstitial,
        forward<"extFlurryHideAd">,
        forward<"extFlurryHideAllAds">,
    };
    constexpr int kFailed = EXT_FLURRY_CALLBACK_INTERSTITIAL_FAILED;
    registerBridge(
        funcs, {"extFlurry", 0xABAD5214, EXT_FLURRY_CALLBACK_MAX, "FLURRY"}, table,
        {.javaClass = "extFlurry",
         .natives = {signalIfRegistered<EXT_FLURRY_CALLBACK_BANNER_FAILED>("native_CALLBACK_BANNER_FAILED"),
                     signalIfRegistered<EXT_FLURRY_CALLBACK_BANNER_CLICKED>("native_CALLBACK_BANNER_CLICKED"),
                     nativeIfRegistered<kFailed, sendValue<kFailed, jint>>("native_INTERSTITIAL_FAILED"),
                     signalIfRegistered<EXT_FLURRY_CALLBACK_INTERSTITIAL_CLICKED>("native_INTERSTITIAL_CLICKED"),
                     signalIfRegistered<EXT_FLURRY_CALLBACK_INTERSTITIAL_DISPLAY>("native_INTERSTITIAL_DISPLAY"),
                     signalIfRegistered<EXT_FLURRY_CALLBACK_INTERSTITIAL_REWARDED>("native_INTERSTITIAL_REWARDED"),
                     signalIfRegistered<EXT_FLURRY_CALLBACK_INTERSTITIAL_CLOSED>("native_INTERSTITIAL_CLOSED")},
         .traces = {kTestChannelRefusal, {InitStep::Succeeded, "FLURRY init success"}}});
}
