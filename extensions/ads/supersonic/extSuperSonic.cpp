/*
 * Carries the host's SuperSonic calls to a Java object and Java's news back to the host. Most
 * natives are bare signals that are sent only if the host has registered for them. Changes of
 * availability also bring a value, and the start of a session is traced in detail. At the end,
 * `terminate` detaches the natives before it lets go of the Java object.
 */
#include "extensions/ads/supersonic/extSuperSonic.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

namespace {

// Does what `signalIfRegistered` is used for elsewhere, with traces around it. The registration is
// read once, so the trace and the decision cannot disagree.
void onSessionStarted(Jni jni) {
    s3eEdkTvmTrace("TEST", "EXT_SUPERSONIC_CALLBACK_SESSION_STARTED called ");
    const bool registered = s3eEdkCallbacksIsRegistered(EXT_SUPERSONIC_CALLBACK_SESSION_STARTED);
    // The inserted text is empty or "NOT ", which gives "is registered" or "is NOT registered".
    s3eEdkTvmTrace("TEST", "EXT_SUPERSONIC_CALLBACK_SESSION_STARTED is %sregistered", registered ? "" : "NOT ");
    if (registered)
        sendNothing<EXT_SUPERSONIC_CALLBACK_SESSION_STARTED>(jni);
}

// One body for rewarded videos and interstitials, told apart by the template argument. The flag is
// mapped and not cast, because the enum counts the other way: true becomes
// `EXT_SUPERSONIC_AVAILABILITY`, 0, and false becomes `EXT_SUPERSONIC_NOT_AVAILABILITY`, 1.
template <extSuperSonicCallback notification>
void onAvailability(Jni, jboolean available) {
    if (s3eEdkCallbacksIsRegistered(notification))
        enqueueCopy(notification, available ? EXT_SUPERSONIC_AVAILABILITY : EXT_SUPERSONIC_NOT_AVAILABILITY);
}

// Has one entry for each of the 14 notifications. A trace line in `RegisterExt` states that number
// as fixed text, so a new entry means editing it there as well.
std::vector<Native> adNatives() {
    return {
        native<onSessionStarted>("native_SESSION_STARTED"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_INIT_FAIL>("native_REWARDED_VIDEO_INIT_FAIL"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_OPENED>("native_REWARDED_VIDEO_OPENED"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_CLOSED>("native_REWARDED_VIDEO_CLOSED"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_START>("native_REWARDED_VIDEO_START"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_END>("native_REWARDED_VIDEO_END"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_REWARDED>("native_REWARDED_VIDEO_REWARDED"),
        native<onAvailability<EXT_SUPERSONIC_CALLBACK_REWARDED_VIDEO_AVAILABILITY_CHANGED>>(
            "native_REWARDED_VIDEO_AVAILABILITY_CHANGED"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_INIT_FAIL>("native_INTERSTITIAL_INIT_FAIL"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_SHOW_SUCCESS>("native_INTERSTITIAL_SHOW_SUCCESS"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_SHOW_FAIL>("native_INTERSTITIAL_SHOW_FAIL"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_AD_CLICKED>("native_INTERSTITIAL_AD_CLICKED"),
        signalIfRegistered<EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_AD_CLOSED>("native_INTERSTITIAL_AD_CLOSED"),
        native<onAvailability<EXT_SUPERSONIC_CALLBACK_INTERSTITIAL_AVAILABILITY_CHANGED>>(
            "native_INTERSTITIAL_AVAILABILITY_CHANGED"),
    };
}

// The natives go first, while the instance is still held. A failure to remove them is only traced,
// and the instance is released all the same.
void terminate() {
    if (!unregisterNatives())
        s3eEdkTvmTrace("TEST", "TEST failed to unregister natives");
    releaseInstance();
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // Keep the spelling "Awalable" in the names given to `forward`: they are matched as text, and
    // a corrected one would be a different name. The two such slots share a signature, so their
    // order matters too.
    const extSuperSonicFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extSuperSonicStartSession">,
        forward<"extSuperSonicIsRewardedVideoAwalable">,
        forward<"extSuperSonicShowRewardedVideo">,
        forward<"extSuperSonicIsInterstitialAwalable">,
        forward<"extSuperSonicShowInterstitial">,
        forward<"extSuperSonicSetAppId">,
        forward<"extSuperSonicSetPlacement">,
    };
    registerBridge(funcs, {"extSuperSonic", 0x4E2D827B, EXT_SUPERSONIC_CALLBACK_MAX, "SUPERSONIC"}, table,
                   {.javaClass = "com/tarvelmont/extensions/extSuperSonic",
                    .instanceField = "sInstance",
                    .natives = adNatives(),
                    .traces = {{InitStep::Begun, "SUPERSONIC start to init extension"},
                               {InitStep::WayToInstanceFound, "SUPERSONIC sInstance field is gotten"},
                               {InitStep::InstanceFound, "SUPERSONIC objest is gotten"},
                               {InitStep::MethodsFound, "SUPERSONIC methods is gotten"},
                               {InitStep::MethodsFound, "SUPERSONIC methods is gotten 2 !"},
                               {InitStep::MethodsFound, "SUPERSONIC call back methods = 14"},
                               kTestChannelRefusal,
                               {InitStep::Succeeded, "SUPERSONIC init success"}},
                    .terminate = terminate});
}
