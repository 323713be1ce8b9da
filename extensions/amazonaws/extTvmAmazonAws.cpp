/*
 * Lets the host send analytics events and receive messages through a Java class. `sendEvent`
 * rebuilds the host's event as a Java object, with its attributes and metrics added one by one,
 * and then passes it on in a single call. The token can be fetched with `getToken` or arrive by
 * notification, and messages and launch data come up through natives as texts.
 */
#include "extensions/amazonaws/extTvmAmazonAws.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include <span>

using namespace tessarine::extensions;

namespace {

// Pins the 32-bit sizes of records that the host fills, 16 and 976 bytes. A member added or
// resized by mistake stops the build here.
static_assert(has32BitSize<extTvmAmazonAwsMetric>(16) && has32BitSize<extTvmAmazonAwsEvent>(976));

// The other class names are built from this one at compile time, so they can serve as template
// arguments and follow it if it changes.
constexpr Name kClass = "com/tarvelmont/amazonaws/extTvmAmazonAws";
constexpr Name kEventClass = kClass + "Event";
constexpr Name kAttributeClass = kClass + "Attribute";
constexpr Name kMetricClass = kClass + "Metric";
constexpr int kFrameCapacity = 64;

// A field that is not found is skipped, and the object keeps what its constructor gave it.
void setField(const Jni& jni, jobject object, jclass type, const char* name, const char* text) {
    if (const jfieldID field = jni.field(type, name, "Ljava/lang/String;"))
        jni->SetObjectField(object, field, jni.newString(text));
}

// The type of an entry's `value` chooses between this and the text overload, which lets
// `forEachEntry` treat attributes and metrics alike.
void setField(const Jni& jni, jobject object, jclass type, const char* name, double number) {
    if (const jfieldID field = jni.field(type, name, "D"))
        jni->SetDoubleField(object, field, number);
}

/// Makes a Java object of each attribute or metric and hands it to `add`.
template <Name classPath, typename Entry>
void forEachEntry(const Jni& jni, const Entry* entries, int count, auto add) {
    const Local<jclass> type = jni.findClass(classPath.text);
    // Brings the count into the range of the record's arrays: -1 becomes 0, and anything above
    // `kMostEntries` becomes `kMostEntries`. Without the class it is 0, so the loop below does
    // nothing.
    count = type ? std::clamp(count, 0, extTvmAmazonAwsEvent::kMostEntries) : 0;
    if (std::is_same_v<Entry, extTvmAmazonAwsMetric> && count > 0)
        trace("TVMAMAZONAWS add metric");
    for (const Entry& entry : std::span(entries, static_cast<std::size_t>(count))) {
        // An entry whose object cannot be made is left out, and the rest still go on.
        if (const Local<> object = jni.construct(type)) {
            setField(jni, object, type, "name", entry.name);
            setField(jni, object, type, "value", entry.value);
            // Runs after both fields are set, so `add` gets a complete object. The cast puts the
            // Java class into the C++ type.
            add(entry, static_cast<Object<classPath>>(object.get()));
        }
    }
}

void sendEvent(extTvmAmazonAwsEvent* event) {
    const Jni jni;
    // Declared before the local references, so it is destroyed after them.
    const LocalFrame frame(jni, kFrameCapacity);
    if (!frame)
        return trace("TVMAMAZONAWS out of memory in local reference table");
    const Local<jclass> type = jni.findClass(kEventClass.text);
    trace("TVMAMAZONAWS founs class extTvmAmazonAwsEvent");
    const Local<> object = jni.construct(type);
    // Has to stay ahead of the first use of `event`. For a null event, or if the Java object could
    // not be made, nothing is sent.
    if (!event || !object)
        return;
    setField(jni, object, type, "eventName", event->eventName);
    trace("TVMAMAZONAWS eventName is added = %s ", printable(event->eventName));

    forEachEntry<kAttributeClass>(jni, event->attributes, event->attributesNum, [&](const auto& entry, auto attribute) {
        trace("TVMAMAZONAWS Attribute is added = %s value = %s", printable(entry.name), printable(entry.value));
        callMethod(jni, object, type, "addAttribute", attribute);
        trace("TVMAMAZONAWS addAttribute is called");
    });
    // The entry itself is not needed here, as its name and value are already in `metric`.
    forEachEntry<kMetricClass>(jni, event->metrics, event->metricsNum,
                               [&](const auto&, auto metric) { callMethod(jni, object, type, "addMetric", metric); });
    trace("TVMAMAZONAWS calling g_extTvmAmazonAwsAnalyticsSendEvent");
    callJava<"extTvmAmazonAwsAnalyticsSendEvent">(static_cast<Object<kEventClass>>(object.get()));
}

const char* getToken() {
    // The `Local` lives until the whole expression is done, so the Java string is still held while
    // it is converted.
    return Jni().JStringToChar(callJava<"extTvmAmazonAwsGetToken", Local<jstring>>());
}

// Serves both the token and the launch data, which differ only in their notification.
template <extTvmAmazonAwsCallback notification>
void onText(Jni jni, jstring text) {
    Answer answer(jni);
    answer.send(notification, answer.text(text));
}

void onMessage(Jni jni, jstring title, jstring message, jstring userData) {
    Answer answer(jni);
    answer.sendRecord(
        S3E_AMAZONAWS_MESSAGE_RECIEVED,
        extTvmAmazonAwsMessageRecievedData{answer.text(title), answer.text(message), answer.text(userData)});
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // `sendEvent` and `getToken` stand in for `forward` where an argument or a result needs
    // converting.
    const extTvmAmazonAwsFunctions table{
        registerCallback,
        unregisterCallback,
        sendEvent,
        forward<"extTvmAmazonAwsAnalyticsStart">,
        forward<"extTvmAmazonAwsStartMessaging">,
        getToken,
    };
    registerBridge(
        funcs, {"extTvmAmazonAws", 0x85A42697, S3E_EXT_TVMAMAZONAWS_CALLBACK_MAX, "TVMAMAZONAWS"}, table,
        {.javaClass = kClass.text,
         .natives = {native<onText<S3E_AMAZONAWS_TOKEN_RECIEVED>>("ext_TVMAMAZONAWS_TOKEN_RECIEVED_CALLBACK"),
                     native<onMessage>("ext_TVMAMAZONAWS_MESSAGE_RECIEVED_CALLBACK"),
                     native<onText<EXT_TVMAMAZONAWS_APP_LAUNCHED_WITH_DATA>>(
                         "ext_TVMAMAZONAWS_APP_LAUNCHED_WITH_DATA_CALLBACK")},
         .traces = {{InitStep::Begun, "TVMAMAZONAWS try to find class"},
                    {InitStep::ClassFound, "TVMAMAZONAWS tried to find class"},
                    {InitStep::NativesRefused, "TVMAMAZONAWS RegisterNatives failed error:%d"},
                    {InitStep::Succeeded, "TVMAMAZONAWS init success"}},
         .terminate = releaseInstance});
}
