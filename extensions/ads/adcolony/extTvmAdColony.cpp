/*
 * Connects the host's AdColony table to a Java class in both directions. Calls go down through
 * `configure` or a `forward` slot, and Java answers through two natives that pack their arguments
 * into records for the host's callbacks. `RegisterExt` ties both halves together.
 */
#include "extensions/ads/adcolony/extTvmAdColony.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

namespace {

// Not a plain `forward`, because the array and its length have to be joined into one `TextList`
// argument for Java.
void configure(const char* clientOptions, const char* appId, const char** zoneIds, int count) {
    callJava<"extTvmAdColonyConfigure">(clientOptions, appId, TextList{zoneIds, count});
}

void onInitResult(Jni jni, s3eResult result, jstring text) {
    Answer answer(jni);
    answer.sendRecord(EXT_TVMADCOLONY_CALLBACK_INIT_RESULT, extTvmAdColonyInitInfo{result, answer.text(text)});
}

// Both texts are taken from the same `Answer` that sends the record.
void onZoneState(Jni jni, extTvmAdColonyZoneState state, jstring zone, jstring text) {
    Answer answer(jni);
    answer.sendRecord(EXT_TVMADCOLONY_CALLBACK_ZONE_STATE_CHANGED,
                      extTvmAdColonyZoneInfo{state, answer.text(zone), answer.text(text)});
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // Filled by position. The load and show slots have the same signature, so swapping them would
    // still compile.
    const extTvmAdColonyFunctions table{
        registerCallback,
        unregisterCallback,
        configure,
        forward<"extTvmAdColonyLoadAd">,
        forward<"extTvmAdColonyShowAd">,
    };
    registerBridge(
        funcs, {"extTvmAdColony", 0xB7FB735F, EXT_TVMADCOLONY_CALLBACK_MAX, "TVMADCOLONY"}, table,
        {.javaClass = "com/ideaworks3d/marmalade/extTvmAdColony/extTvmAdColony",
         .instanceField = "sInstance",
         .natives = {native<onInitResult>("native_INIT_RESULT"), native<onZoneState>("native_ZONE_STATE_CHANGED")},
         .traces = {{InitStep::NativesRefused, "TVMADCOLONY RegisterNatives failed error:%d"},
                    {InitStep::Succeeded, "TVMADCOLONY init success"}},
         .terminate = releaseInstance});
}
