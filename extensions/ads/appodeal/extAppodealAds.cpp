/*
 * Exposes Appodeal's Java methods to the host as a table of plain functions and passes Java's
 * events back. No slot needs code of its own beyond `forward`, and a single native carries all
 * events.
 */
#include "extensions/ads/appodeal/extAppodealAds.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

namespace {

// Java's number is used as the notification itself, so 4 arrives as
// `EXT_APPODEALADS_INTERSTITIAL_LOADED`. Renumbering the enum means changing the Java side too.
void onEvent(Jni, jint notification) {
    s3eEdkCallbacksEnqueue({notification});
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // Positions decide which slot is which: show, is-loaded and is-precache share one signature,
    // and the compiler would not notice a swap.
    const extAppodealAdsFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"s3eAppodealInitialize">,
        forward<"s3eAppodealShow">,
        forward<"s3eAppodealConfirm">,
        forward<"s3eAppodealHide">,
        forward<"s3eAppodealCache">,
        forward<"s3eAppodealIsLoaded">,
        forward<"s3eAppodealIsPrecache">,
        forward<"s3eAppodealSetAutoCache">,
        forward<"s3eAppodealSetOnLoadedTriggerBoth">,
        forward<"s3eAppodealDisableNetwork">,
        forward<"s3eAppodealDisableLocationCheck">,
        forward<"s3eAppodealDisableWriteExternalStorageCheck">,
        forward<"s3eAppodealSetTesting">,
    };
    registerBridge(funcs, {"extAppodealAds", 0x826071CE, EXT_APPODEALADS_CALLBACK_MAX, "APPODEALADS"}, table,
                   {.javaClass = "com/tarvelmont/extAppodealAds/extAppodealAds",
                    .natives = {native<onEvent>("nativeCallback")},
                    .traces = {{InitStep::Succeeded, "APPODEALADS init success"}},
                    .terminate = releaseInstance});
}
