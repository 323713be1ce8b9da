/*
 * Links the host's Chartboost table to Java and leaves a trace of most calls on the way. Calls
 * that take a text go through `announced`, which writes a line before calling Java, except for the
 * signature, whose line omits the value. Java reports back through two natives, one with a number
 * and one with a location's record.
 */
#include "extensions/ads/chartboost/extChartboost.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include <cstdio>

using namespace tessarine::extensions;

namespace {

// Writes the line to both the trace and standard output. It is passed as an argument to "%s",
// since it can hold the host's text, in which a percent sign must not be read as a format.
void announce(const std::string& line) {
    s3eEdkTvmTrace(identity().name, "%s", line.c_str());
    std::printf("[extChartboost] %s", line.c_str());
}

// One name serves for both the line and the Java method. For `extChartboostCacheInterstitial` and
// the text "home" the line is "extChartboostCacheInterstitial_platform home ".
template <Name name>
void announced(const char* text) {
    announce(name.text + ("_platform " + std::string(printable(text)) + ' '));
    callJava<name>(text);
}

/// The signature is a secret.
void setAppSignature(const char* signature) {
    // Only the call's name is written, which is why this slot cannot use `announced`.
    announce("extChartboostSetAppSignature_platform ");
    callJava<"extChartboostSetAppSignature">(signature);
}

void onInitComplete(Jni, jint result) {
    s3eEdkTvmTrace(identity().name, "extChartboostInitCompleteCallback %i", result);
    enqueueCopy(EXTCHARTBOOST_CALLBACK_INIT_COMPLETE, result);
}

void onLocationState(Jni jni, extChartboostLocationState state, jstring location, jstring text) {
    Answer answer(jni);
    answer.sendRecord(EXTCHARTBOOST_CALLBACK_AD_LOCATION_STATE_CHANGED,
                      extChartboostLocationInfo{state, answer.text(location), answer.text(text)});
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // Showing a rewarded video stands before caching one, the reverse of the interstitial pair.
    // All these slots take one text, so a wrong order would compile.
    const extChartboostFunctions table{
        registerCallback,
        unregisterCallback,
        announced<"extChartboostSetAppID">,
        setAppSignature,
        forward<"extChartboostStartSession">,
        forward<"extChartboostRequestAd">,
        announced<"extChartboostCacheInterstitial">,
        announced<"extChartboostShowInterstitial">,
        announced<"extChartboostShowRewarded">,
        announced<"extChartboostCacheRewarded">,
        announced<"extChartboostCacheMoreApps">,
        announced<"extChartboostShowMoreApps">,
    };
    // The names in `lateMethods` repeat two of those given to `announced` above, so a renamed
    // method has to change in both places.
    registerBridge(funcs, {"extChartboost", 0x19E0CCBA, EXTCHARTBOOST_CALLBACK_MAX, "CHARTBOOST"}, table,
                   {.javaClass = "com/zazidezadaz/extChartboost",
                    .instanceField = "m_Activity",
                    .natives = {native<onInitComplete>("extChartboostInitCompleteCallback"),
                                native<onLocationState>("extChartboostLocationStateChanged")},
                    .traces = {{InitStep::Succeeded, "CHARTBOOST init success"}},
                    .lateMethods = {"extChartboostCacheRewarded", "extChartboostShowRewarded"}});
}
