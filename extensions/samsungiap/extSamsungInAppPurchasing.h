#pragma once

// In-app purchases in Samsung's store. The game starts and ends it itself, through two of its slots.

#include "extensions/glue/s3eTypes.h"

/// Each comes once for each item.
enum extSamsungInAppPurchasingCallback : int32 {
    EXT_SAMSUNGINAPPPURCHASING_ITEM_DATA_RESPONSE = 0,
    EXT_SAMSUNGINAPPPURCHASING_ENTITLEMENT_RESPONSE = 1,
    EXT_SAMSUNGINAPPPURCHASING_PURCHASE_FINISHED_RESPONSE = 2,
    EXT_SAMSUNGINAPPPURCHASING_CALLBACK_MAX = 3
};

enum extSamsungInAppPurchasingResult : int32 {
    EXT_SAMSUNGINAPPPURCHASING_RESULT_OK = 0,
    EXT_SAMSUNGINAPPPURCHASING_RESULT_ERROR = -1,
    EXT_SAMSUNGINAPPPURCHASING_UNAVAILABLE = -2
};

enum extSamsungInAppPurchasingDeveloperState : int32 {
    EXT_SAMSUNGINAPPPURCHASING_DEVELOPER_STATE_DISABLED = 0,
    EXT_SAMSUNGINAPPPURCHASING_DEVELOPER_STATE_ACTIVE = 1,
    EXT_SAMSUNGINAPPPURCHASING_DEVELOPER_STATE_ACTIVE_ALWAYS_FAIL = -1
};

enum extSamsungInAppPurchasingTransactionStatus : int32 {
    EXT_SAMSUNGINAPPPURCHASING_STATUS_SUCCESSFUL = 0,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_CANCELLED = 1,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_ERRORINITIALIZATION = 2,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_ERRORNEEDAPPUPGRADE = 3,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_ERRORALREADYPURCHASED = 4,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_ERRORWHILERUNNING = 5,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_PRODUCTDOESNOTEXIST = 6,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_PROCESSERROR = 7,
    EXT_SAMSUNGINAPPPURCHASING_STATUS_FINISHED = 8
};

struct extSamsungInAppPurchasingCallbackData {
    extSamsungInAppPurchasingTransactionStatus m_status;
};

/// Holds more than the status only when that is a success.
struct extSamsungInAppPurchasingItemData : extSamsungInAppPurchasingCallbackData {
    char* m_currencyUnit;
    char* m_itemDescription;
    char* m_itemDownloadUrl;
    char* m_itemId;
    char* m_itemImageUrl;
    char* m_itemName;
    double m_itemPrice;
    char* m_itemPriceString;
    /// These two for entitlements and purchases.
    char* m_paymentId;
    char* m_purchaseDate;
    /// For entitlements.
    char* m_subscriptionEndDate;
};

/// The slots, in the order in which the host gets them.
struct extSamsungInAppPurchasingFunctions {
    s3eResult (*extSamsungInAppPurchasingRegister)(extSamsungInAppPurchasingCallback cbid, s3eCallback fn,
                                                   void* userData);
    s3eResult (*extSamsungInAppPurchasingUnRegister)(extSamsungInAppPurchasingCallback cbid, s3eCallback fn);
    s3eResult (*extSamsungInAppPurchasingInit)(const char* itemGroupId, s3eBool showProgressDialog);
    void (*extSamsungInAppPurchasingTerminate)();
    s3eBool (*extSamsungInAppPurchasingIsAvailable)();
    int (*extSamsungInAppPurchasingGetItemData)(int startNum, int endNum);
    int (*extSamsungInAppPurchasingEnumerateEntitlements)(int startNum, int endNum);
    int (*extSamsungInAppPurchasingPurchaseItem)(const char* itemId);
    void (*extSamsungInAppPurchasingSetDeveloperState)(extSamsungInAppPurchasingDeveloperState state);
};
