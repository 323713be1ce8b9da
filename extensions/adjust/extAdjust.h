/*
 * Declares the records and the function table through which a host drives attribution and event
 * tracking. The host fills an `adjust_config` with its settings and delegates and hands it to
 * `adjust_Start`; later events travel as `adjust_event` records to `adjust_TrackEvent`. Answers
 * return through the configuration's delegates, either as one of the answer structs or as plain
 * text. The table has no slot for registering callbacks, so the delegates have to be in the
 * configuration before the start.
 */
#pragma once

// Adjust: attribution and event tracking.

#include "extensions/glue/s3eTypes.h"

#include <utility>
#include <vector>

enum s3eAdjustCallback : int32 {
    // The events stand before the sessions here, while the delegates of `adjust_config` run
    // sessions first. Pair the two by name and not by position.
    S3E_ADJUST_CALLBACK_ADJUST_ATTRIBUTION_DATA = 0,
    S3E_ADJUST_CALLBACK_ADJUST_EVENT_SUCCESS_DATA = 1,
    S3E_ADJUST_CALLBACK_ADJUST_EVENT_FAILURE_DATA = 2,
    S3E_ADJUST_CALLBACK_ADJUST_SESSION_SUCCESS_DATA = 3,
    S3E_ADJUST_CALLBACK_ADJUST_SESSION_FAILURE_DATA = 4,
    S3E_ADJUST_CALLBACK_ADJUST_DEEPLINK_DATA = 5,
    S3E_ADJUST_CALLBACK_ADJUST_DEFERRED_DEEPLINK_DATA = 6,
    S3E_ADJUST_CALLBACK_ADJUST_GOOGLE_AD_ID_DATA = 7,
    S3E_ADJUST_CALLBACK_ADJUST_IDFA_DATA = 8,
    // One past the last notification, so it doubles as their count, 9 for the values 0 to 8. A new
    // notification goes before it and raises it.
    S3E_ADJUST_CALLBACK_MAX = 9
};

// The answers. A text that the SDK has not given is null.

struct adjust_attribution_data {
    char* tracker_token;
    char* tracker_name;
    char* network;
    char* campaign;
    char* ad_group;
    char* creative;
    char* click_label;
};

struct adjust_event_success_data {
    char* message;
    char* timestamp;
    char* event_token;
    char* adid;
    char* json_response;
};

struct adjust_event_failure_data {
    char* message;
    char* timestamp;
    char* event_token;
    char* adid;
    // A text and not a flag: a plain test of the pointer tells only whether a value was given, not
    // whether the SDK will retry.
    char* will_retry;
    char* json_response;
};

struct adjust_session_success_data {
    char* message;
    char* timestamp;
    char* adid;
    char* json_response;
};

struct adjust_session_failure_data {
    char* message;
    char* timestamp;
    char* adid;
    char* will_retry;
    char* json_response;
};

using adjust_attribution_delegate = void (*)(adjust_attribution_data*);
using adjust_session_success_delegate = void (*)(adjust_session_success_data*);
using adjust_session_failure_delegate = void (*)(adjust_session_failure_data*);
using adjust_event_success_delegate = void (*)(adjust_event_success_data*);
using adjust_event_failure_delegate = void (*)(adjust_event_failure_data*);
using adjust_text_delegate = void (*)(const char*);

/// Every pointer may be null, for a value that is not given.
struct adjust_config {
    // Keeps the pointer and copies no characters, so the text must outlive every use of the
    // configuration.
    void set_sdk_prefix(const char* prefix) { sdk_prefix = prefix; }

    // A pointer so that no delay given (null) differs from a delay of 0.0.
    double* delay_start;
    const char* app_token;
    const char* environment;
    const char* log_level;
    const char* process_name;
    const char* default_tracker;
    const char* sdk_prefix;
    const char* user_agent;
    // Each flag has three states: null for not given, or a pointer to false or to true. Test the
    // pointer before reading through it.
    bool* is_event_buffering_enabled;
    bool* is_sending_in_background_enabled;
    bool* should_deferred_deeplink_be_opened;
    // These nine flags match the nine callbacks below, in the same order. Setting a callback here
    // does not set its flag, so whoever fills the record handles both.
    bool* is_attribution_delegate_set;
    bool* is_session_success_delegate_set;
    bool* is_session_failure_delegate_set;
    bool* is_event_success_delegate_set;
    bool* is_event_failure_delegate_set;
    bool* is_deeplink_delegate_set;
    bool* is_deferred_deeplink_delegate_set;
    bool* is_google_ad_id_delegate_set;
    bool* is_idfa_delegate_set;
    adjust_attribution_delegate attribution_callback;
    adjust_session_success_delegate session_success_callback;
    adjust_session_failure_delegate session_failure_callback;
    adjust_event_success_delegate event_success_callback;
    adjust_event_failure_delegate event_failure_callback;
    adjust_text_delegate deeplink_callback;
    adjust_text_delegate deferred_deeplink_callback;
    adjust_text_delegate google_ad_id_callback;
    adjust_text_delegate idfa_callback;
};

using adjust_param_type = std::vector<std::pair<const char*, const char*>>;

struct adjust_event {
    // Null means an event without revenue, which is not the same as a revenue of 0.0.
    double* revenue;
    bool* is_receipt_set;
    const char* event_token;
    const char* currency;
    const char* transaction_id;
    const char* receipt;
    // The pairs hold bare pointers, so the key and value texts must stay alive as long as the list
    // is read. As a `std::vector` crosses this boundary, both sides need the same library layout
    // for it.
    adjust_param_type* callback_params;
    adjust_param_type* partner_params;
};

/// The slots, in the order in which the host gets them.
struct extAdjustFunctions {
    /// Also registers the configuration's delegates.
    s3eResult (*adjust_Start)(adjust_config* config);
    s3eResult (*adjust_TrackEvent)(adjust_event* event);
    s3eResult (*adjust_SetEnabled)(bool is_enabled);
    // The answer goes to the reference, and the returned `s3eResult` tells only how the call went.
    // Read them apart: a disabled SDK is not a failed call.
    s3eResult (*adjust_IsEnabled)(bool& is_enabled_out);
    s3eResult (*adjust_SetOfflineMode)(bool is_offline_mode_enabled);
    s3eResult (*adjust_SetReferrer)(const char* referrer);
    s3eResult (*adjust_SetDeviceToken)(const char* device_token);
    s3eResult (*adjust_SendFirstPackages)();
    s3eResult (*adjust_AddSessionCallbackParameter)(const char* key, const char* value);
    s3eResult (*adjust_AddSessionPartnerParameter)(const char* key, const char* value);
    s3eResult (*adjust_RemoveSessionCallbackParameter)(const char* key);
    s3eResult (*adjust_RemoveSessionPartnerParameter)(const char* key);
    s3eResult (*adjust_ResetSessionCallbackParameters)();
    s3eResult (*adjust_ResetSessionPartnerParameters)();
    // Returns a result and no id. The text has its own way back, `google_ad_id_callback`, as the
    // one from `adjust_GetIdfa` has `idfa_callback`.
    s3eResult (*adjust_GetGoogleAdId)();
    s3eResult (*adjust_GetIdfa)();
};
