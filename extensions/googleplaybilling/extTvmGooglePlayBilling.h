/*
 * Defines what a game and the billing library exchange: a table of functions to call, notification
 * numbers to register for, and the records that callbacks receive. Most requests return nothing,
 * and results arrive later through a callback whose systemData points at the matching response.
 * The records, with their strings and lists, may be read only during that callback, so a game must
 * copy what it wants to keep.
 */
#pragma once

// In-app purchases on Google Play.

#include "extensions/glue/s3eTypes.h"

/// A lost service comes with no data, and each of the others with its response below.
enum extTvmGooglePlayBillingCallback : int32 {
    EXT_TVMGOOGLEPLAYBILLING_SETUP_FINISHED_CALLBACK = 0,
    EXT_TVMGOOGLEPLAYBILLING_SERVICE_DISCONNECTED_CALLBACK = 1,
    EXT_TVMGOOGLEPLAYBILLING_PURCHASE_CALLBACK = 2,
    EXT_TVMGOOGLEPLAYBILLING_LIST_PRODUCTS_CALLBACK = 3,
    EXT_TVMGOOGLEPLAYBILLING_RESTORE_CALLBACK = 4,
    EXT_TVMGOOGLEPLAYBILLING_CONSUME_CALLBACK = 5,
    // One past the last notification. It is given to the host bridge at registration, so a new
    // notification goes before it and raises it.
    EXT_TVMGOOGLEPLAYBILLING_CALLBACK_MAX = 6
};

// The value comes from Java as it is, without a check against this list, so a switch over it needs
// a default. Cancelling appears twice, as 1 and as -1005, and a test for one misses the other.
enum extTvmGooglePlayBillingResult : int32 {
    EXT_TVMGOOGLEPLAYBILLING_RESULT_OK = 0,
    EXT_TVMGOOGLEPLAYBILLING_RESULT_USER_CANCELED = 1,
    EXT_TVMGOOGLEPLAYBILLING_RESULT_BILLING_UNAVAILABLE = 3,
    EXT_TVMGOOGLEPLAYBILLING_RESULT_ITEM_UNAVAILABLE = 4,
    EXT_TVMGOOGLEPLAYBILLING_RESULT_DEVELOPER_ERROR = 5,
    EXT_TVMGOOGLEPLAYBILLING_RESULT_ERROR = 6,
    EXT_TVMGOOGLEPLAYBILLING_RESULT_ITEM_ALREADY_OWNED = 7,
    EXT_TVMGOOGLEPLAYBILLING_RESULT_ITEM_NOT_OWNED = 8,
    EXT_TVMGOOGLEPLAYBILLING_REMOTE_EXCEPTION = -1001,
    EXT_TVMGOOGLEPLAYBILLING_BAD_RESPONSE = -1002,
    EXT_TVMGOOGLEPLAYBILLING_VERIFICATION_FAILED = -1003,
    EXT_TVMGOOGLEPLAYBILLING_SEND_INTENT_FAILED = -1004,
    EXT_TVMGOOGLEPLAYBILLING_USER_CANCELLED = -1005,
    EXT_TVMGOOGLEPLAYBILLING_UNKNOWN_PURCHASE_RESPONSE = -1006,
    EXT_TVMGOOGLEPLAYBILLING_MISSING_TOKEN = -1007,
    EXT_TVMGOOGLEPLAYBILLING_UNKNOWN_ERROR = -1008,
    EXT_TVMGOOGLEPLAYBILLING_SUBSCRIPTIONS_NOT_AVAILABLE = -1009,
    EXT_TVMGOOGLEPLAYBILLING_INVALID_CONSUMPTION = -1010
};

/// The time is the low 32 bits of Java's.
struct extTvmGooglePlayBillingPurchase {
    char* m_OrderID;
    char* m_PackageID;
    char* m_ProductId;
    // A Java value of 4294967301 arrives as 5, since 4294967296 is lost with the upper half.
    uint32 m_PurchaseTime;
    int32 m_PurchaseState;
    char* m_PurchaseToken;
    char* m_DeveloperPayload;
    char* m_JSON;
    char* m_Signature;
};

struct extTvmGooglePlayBillingItemInfo {
    char* m_ProductID;
    char* m_Type;
    char* m_Price;
    char* m_Title;
    char* m_Description;
    // Text, unlike a number field, so a game must parse it before calculating.
    char* m_PriceAmountMicros;
    char* m_PriceCurrencyCode;
};

// Sent both when setup finishes and when a consumption does. Only the notification tells the two
// apart.
struct extTvmGooglePlayBillingSetupFinishedResponse {
    char* m_ErrorMsg;
    extTvmGooglePlayBillingResult m_Status;
};

using extTvmGooglePlayBillingConsumeResponse = extTvmGooglePlayBillingSetupFinishedResponse;

struct extTvmGooglePlayBillingPurchaseResponse {
    char* m_ErrorMsg;
    extTvmGooglePlayBillingResult m_Status;
    // Null when Java passes no purchase, so check it before reading, whatever the status.
    extTvmGooglePlayBillingPurchase* m_PurchaseDetails;
};

struct extTvmGooglePlayBillingSkuResponse {
    char* m_ErrorMsg;
    extTvmGooglePlayBillingResult m_Status;
    int32 m_NumProducts;
    // Points at m_NumProducts records in a row, and is null when there are none.
    extTvmGooglePlayBillingItemInfo* m_Products;
};

struct extTvmGooglePlayBillingRestoreResponse {
    char* m_ErrorMsg;
    extTvmGooglePlayBillingResult m_Status;
    int32 m_NumPurchases;
    // Points at m_NumPurchases records in a row, and is null when there are none.
    extTvmGooglePlayBillingPurchase* m_Purchases;
};

/// The slots, in the order in which the host gets them.
struct extTvmGooglePlayBillingFunctions {
    // The table is filled by position, so a slot added or moved here must be added or moved in
    // RegisterExt too.
    s3eResult (*extTvmGooglePlayBillingRegister)(extTvmGooglePlayBillingCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extTvmGooglePlayBillingUnRegister)(extTvmGooglePlayBillingCallback cbid, s3eCallback fn);
    void (*extTvmGooglePlayBillingStart)(const char* base64PublicKey);
    void (*extTvmGooglePlayBillingStop)();
    s3eResult (*extTvmGooglePlayBillingIsSupported)();
    void (*extTvmGooglePlayBillingRequestPurchase)(const char* productID, bool inApp, const char* developerPayLoad);
    // Each count gives the length of the array before it.
    void (*extTvmGooglePlayBillingRequestProductInformation)(const char** inAppProducts, int numInAppProducts,
                                                             const char** subProducts, int numSubProducts);
    void (*extTvmGooglePlayBillingRestoreTransactions)();
    void (*extTvmGooglePlayBillingConsumeItem)(const char* purchaseToken);
};
