/*
 * Bridges the C interface of the Adjust SDK to a Java class, in both directions. Calls from the
 * game go through a table of functions, most of them plain forwards to the Java method of the same
 * name; adjust_Start also registers the wanted callbacks. In the other direction Java calls native
 * functions, where sendJson turns a JSON object into a record of texts for the matching callback
 * and sendText serves the notifications without a record. RegisterExt ties both directions
 * together.
 */
#include "extensions/adjust/extAdjust.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include <rapidjson/document.h>

using namespace tessarine::extensions;

namespace {

// The records are rows of pointers, so at 4 bytes each the 28 bytes are the 7 texts of an
// attribution and the 16 are the 4 of a session success. A field added or dropped fails the build
// here.
static_assert(has32BitSize<adjust_attribution_data>(28) && has32BitSize<adjust_event_success_data>(20) &&
              has32BitSize<adjust_event_failure_data>(24) && has32BitSize<adjust_session_success_data>(16) &&
              has32BitSize<adjust_session_failure_data>(20));

// Sent in place of a delay or revenue that was not given; a given value of -1 looks the same to
// Java.
constexpr double kNotGiven = -1;

/// A slot whose Java method gives nothing back, and which therefore always succeeds.
template <Name name, typename... Arguments>
s3eResult tell(Arguments... arguments) {
    callJava<name>(arguments...);
    return S3E_RESULT_SUCCESS;
}

template <typename Value>
Value valueOr(const Value* given, Value fallback = {}) {
    // A null pointer stands for an optional value left out. Without a fallback it becomes false,
    // zero or an empty struct.
    return given ? *given : fallback;
}

/// Gives the flag, for Java.
bool registerIfSet(const bool* flag, s3eAdjustCallback notification, auto* delegate) {
    // A flag that is null or false registers nothing, and it does not undo an earlier
    // registration.
    if (valueOr(flag))
        s3eEdkCallbacksRegister(notification, asCallback<s3eCallback>(delegate), nullptr);
    return valueOr(flag);
}

s3eResult adjust_Start(adjust_config* given) {
    // Null is taken as a config with nothing set. Otherwise the reference is to the caller's own
    // struct, so the prefix set below is written into that.
    adjust_config empty{};
    adjust_config& config = given ? *given : empty;
    config.set_sdk_prefix("marmalade4.10.0");
    // All arguments are evaluated before the call, in no fixed order, so the callbacks are
    // registered by the time Java starts and an early answer finds them in place. The arguments
    // have to match the parameters of the Java method by position.
    return tell<"adjust_Start">(
        config.app_token, config.environment, config.log_level, config.sdk_prefix,
        valueOr(config.delay_start, kNotGiven), valueOr(config.is_event_buffering_enabled),
        valueOr(config.is_sending_in_background_enabled), valueOr(config.should_deferred_deeplink_be_opened),
        config.process_name, config.default_tracker, config.user_agent,
        registerIfSet(config.is_attribution_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_ATTRIBUTION_DATA,
                      config.attribution_callback),
        registerIfSet(config.is_session_success_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_SESSION_SUCCESS_DATA,
                      config.session_success_callback),
        registerIfSet(config.is_session_failure_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_SESSION_FAILURE_DATA,
                      config.session_failure_callback),
        registerIfSet(config.is_event_success_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_EVENT_SUCCESS_DATA,
                      config.event_success_callback),
        registerIfSet(config.is_event_failure_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_EVENT_FAILURE_DATA,
                      config.event_failure_callback),
        registerIfSet(config.is_deeplink_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_DEEPLINK_DATA,
                      config.deeplink_callback),
        registerIfSet(config.is_deferred_deeplink_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_DEFERRED_DEEPLINK_DATA,
                      config.deferred_deeplink_callback),
        registerIfSet(config.is_google_ad_id_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_GOOGLE_AD_ID_DATA,
                      config.google_ad_id_callback),
        registerIfSet(config.is_idfa_delegate_set, S3E_ADJUST_CALLBACK_ADJUST_IDFA_DATA, config.idfa_callback));
}

/// Null for null.
Local<Object<"java/util/Map">> javaMap(const Jni& jni, const adjust_param_type* parameters) {
    const Local<jclass> type = jni.findClass("java/util/HashMap");
    const jmethodID constructor = jni.method(type, "<init>", "(I)V");
    const jmethodID put = jni.method(type, "put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;");
    // The number of entries serves as the initial capacity. Without parameters or a constructor
    // the map stays null.
    auto map = jni.adopt<Object<"java/util/Map">>(
        parameters && constructor ? jni->NewObject(type, constructor, static_cast<jint>(parameters->size())) : nullptr);
    if (map) {
        // A map exists only when the parameters are not null, so they can be dereferenced here. Of
        // two entries with the same key, the later value remains.
        for (const auto& [key, value] : *parameters)
            callMethod<Local<>>(jni, map, put, key, value);
    }
    return map;
}

s3eResult adjust_TrackEvent(adjust_event* given) {
    // Null gives an event with nothing set, which still goes to Java, with a revenue of -1.
    const adjust_event event = valueOr(given);
    const Jni jni;
    // The maps are temporaries that live to the end of this statement, so the raw references from
    // get() hold during the whole call.
    return tell<"adjust_TrackEvent">(event.event_token, event.currency, event.transaction_id, event.receipt,
                                     valueOr(event.revenue, kNotGiven), javaMap(jni, event.callback_params).get(),
                                     javaMap(jni, event.partner_params).get(), valueOr(event.is_receipt_set));
}

s3eResult adjust_IsEnabled(bool& isEnabled) {
    isEnabled = callJava<"adjust_IsEnabled", bool>();
    return S3E_RESULT_SUCCESS;
}

/// Every record is a row of texts, each from the JSON member of its name.
template <typename Record, s3eAdjustCallback notification, Name subject, Name... keys>
void sendJson(Jni jni, jstring json) {
    // Catches a key too few or too many, but not a wrong order: the keys must stand in the order
    // of the record's fields.
    static_assert(sizeof(Record) == sizeof...(keys) * sizeof(char*));
    rapidjson::Document document;
    // The iterative parser does not recurse, so deeply nested JSON cannot exhaust the stack. Parse
    // copies the strings into the document, so the temporary text may go at the end of the line.
    document.Parse<rapidjson::kParseIterativeFlag>(jni.text(json).value_or("").c_str());
    // FindMember needs an object, so valid JSON such as an array or a number is turned away too,
    // and no callback is sent.
    if (document.HasParseError() || !document.IsObject())
        return trace("Error parsing %s data json string!", subject.text);

    Answer answer(jni);
    const auto textOf = [&](const char* key) {
        // A member that is missing or not a string becomes null. A "will_retry" given as the JSON
        // value true would therefore arrive as null, not as a text.
        const auto member = document.FindMember(key);
        return member != document.MemberEnd() && member->value.IsString() ? answer.text(member->value.GetString())
                                                                          : nullptr;
    };
    // Braces evaluate from left to right and fill the fields in the order of the keys. The texts
    // come from the answer, which has to live until they are sent.
    const Record record{textOf(keys.text)...};
    answer.send(notification, &record, sizeof record);
}

constexpr auto onAttribution =
    sendJson<adjust_attribution_data, S3E_ADJUST_CALLBACK_ADJUST_ATTRIBUTION_DATA, "attribution", "tracker_token",
             "tracker_name", "network", "campaign", "ad_group", "creative", "click_label">;
constexpr auto onEventSuccess =
    sendJson<adjust_event_success_data, S3E_ADJUST_CALLBACK_ADJUST_EVENT_SUCCESS_DATA, "event success", "message",
             "timestamp", "event_token", "adid", "json_response">;
// Six keys make up the 24 bytes of this record; "will_retry" sets it apart from the five of a
// success.
constexpr auto onEventFailure =
    sendJson<adjust_event_failure_data, S3E_ADJUST_CALLBACK_ADJUST_EVENT_FAILURE_DATA, "event failure", "message",
             "timestamp", "event_token", "adid", "will_retry", "json_response">;
constexpr auto onSessionSuccess = sendJson<adjust_session_success_data, S3E_ADJUST_CALLBACK_ADJUST_SESSION_SUCCESS_DATA,
                                           "session success", "message", "timestamp", "adid", "json_response">;
constexpr auto onSessionFailure =
    sendJson<adjust_session_failure_data, S3E_ADJUST_CALLBACK_ADJUST_SESSION_FAILURE_DATA, "session failure", "message",
             "timestamp", "adid", "will_retry", "json_response">;

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // The slots are filled by position. Two forwards with the same signature could be swapped
    // without a compile error, and each would then call the other's Java method.
    const extAdjustFunctions table{
        adjust_Start,
        adjust_TrackEvent,
        tell<"adjust_SetEnabled">,
        adjust_IsEnabled,
        tell<"adjust_SetOfflineMode">,
        tell<"adjust_SetReferrer">,
        tell<"adjust_SetDeviceToken">,
        tell<"adjust_SendFirstPackages">,
        tell<"adjust_AddSessionCallbackParameter">,
        tell<"adjust_AddSessionPartnerParameter">,
        tell<"adjust_RemoveSessionCallbackParameter">,
        tell<"adjust_RemoveSessionPartnerParameter">,
        tell<"adjust_ResetSessionCallbackParameters">,
        tell<"adjust_ResetSessionPartnerParameters">,
        tell<"adjust_GetGoogleAdId">,
        tell<"adjust_GetIdfa">,
    };
    // Each native name has to match a native method of the Java class and stand with the handler
    // for its data: the first five expect a JSON object, the last four do not go through the JSON
    // parser here.
    registerBridge(
        funcs, {"extAdjust", 0x01066434, S3E_ADJUST_CALLBACK_MAX, "EXTADJUST", /*globalDataSize=*/1}, table,
        {.javaClass = "extAdjust",
         .natives = {native<onAttribution>("attributionCallback"), native<onEventSuccess>("eventSuccessCallback"),
                     native<onEventFailure>("eventFailureCallback"), native<onSessionSuccess>("sessionSuccessCallback"),
                     native<onSessionFailure>("sessionFailureCallback"),
                     native<sendText<S3E_ADJUST_CALLBACK_ADJUST_DEEPLINK_DATA>>("deeplinkCallback"),
                     native<sendText<S3E_ADJUST_CALLBACK_ADJUST_DEFERRED_DEEPLINK_DATA>>("deferredDeeplinkCallback"),
                     native<sendText<S3E_ADJUST_CALLBACK_ADJUST_GOOGLE_AD_ID_DATA>>("googleAdIdCallback"),
                     native<sendText<S3E_ADJUST_CALLBACK_ADJUST_IDFA_DATA>>("idfaCallback")},
         .traces = {{InitStep::Succeeded, "EXTADJUST initialization successful!"},
                    {InitStep::ExceptionLeft, "Error: One or more java methods could not be found!", "extAdjust"}},
         .terminate = releaseInstance});
}
