#include "extensions/samsungiap/extSamsungInAppPurchasing.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

namespace {

using Item = extSamsungInAppPurchasingItemData;

static_assert(has32BitSize<Item>(56));

constexpr Name kClass = "com/ideaworks3d/marmalade/extSamsungInAppPurchasing/extSamsungInAppPurchasing";
constexpr Name kNativesRefused = Name("RegisterNatives: Problem registering natives for class ") + kClass.text;
constexpr Name kItemPackage = "com/samsung/android/sdk/iap/lib/vo/";

s3eResult init(const char* itemGroupId, s3eBool showProgressDialog) {
    return initBridge() == S3E_RESULT_SUCCESS
               ? callJava<"extSamsungInAppPurchasingInit", s3eResult>(itemGroupId, showProgressDialog)
               : S3E_RESULT_ERROR;
}

template <Name name, typename... Arguments>
int itemCall(Arguments... arguments) {
    const bool sdkAvailable = javaInstance() != nullptr;
    return sdkAvailable ? static_cast<int>(callJava<name, IntOrMinusOne>(arguments...))
                        : EXT_SAMSUNGINAPPPURCHASING_UNAVAILABLE;
}

/// A getter that is missing or throws leaves its field empty.
void copyItemData(Answer& answer, jobject object, const char* classPath, extSamsungInAppPurchasingCallback kind,
                  Item& item) {
    const Jni& jni = answer.jni();
    const Local<jclass> type = jni.findClass(classPath);
    const auto text = [&](const char* getter) {
        return answer.text(callMethod<Local<jstring>>(jni, object, type, getter));
    };
    item.m_itemId = text("getItemId");
    item.m_itemName = text("getItemName");
    item.m_currencyUnit = text("getCurrencyUnit");
    const auto price = callMethod<Local<Object<"java/lang/Double">>>(jni, object, type, "getItemPrice");
    item.m_itemPrice = callMethod<double>(jni, price, jni.findClass("java/lang/Double"), "doubleValue");
    item.m_itemPriceString = text("getItemPriceString");
    item.m_itemDescription = text("getItemDesc");
    item.m_itemDownloadUrl = text("getItemDownloadUrl");
    item.m_itemImageUrl = text("getItemImageUrl");
    if (kind != EXT_SAMSUNGINAPPPURCHASING_ITEM_DATA_RESPONSE) {
        item.m_paymentId = text("getPaymentId");
        item.m_purchaseDate = text("getPurchaseDate");
    }
    if (kind == EXT_SAMSUNGINAPPPURCHASING_ENTITLEMENT_RESPONSE)
        item.m_subscriptionEndDate = text("getSubscriptionEndDate");
}

template <extSamsungInAppPurchasingCallback kind, Name classPath>
void onItem(Jni jni, extSamsungInAppPurchasingTransactionStatus status, Object<classPath> object) {
    constexpr const char* kHandlers[] = {"ItemData", "Entitlement", "PurchaseFinished"};
    trace("extSamsungInAppPurchasing_%sCallback", kHandlers[kind]);
    Answer answer(jni);
    Item item{{status}};
    if (status == EXT_SAMSUNGINAPPPURCHASING_STATUS_SUCCESSFUL)
        copyItemData(answer, object, classPath.text, kind, item);
    answer.onRelease([] {
        trace("extSamsungInAppPurchasing_Release%sItemDataCallback",
              kind == EXT_SAMSUNGINAPPPURCHASING_ITEM_DATA_RESPONSE ? "" : "Purchased");
        trace("extSamsungInAppPurchasing_ReleaseItemData");
    });
    answer.sendRecord(kind, item);
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    setBridge(
        {.javaClass = kClass.text,
         .natives = {native<onItem<EXT_SAMSUNGINAPPPURCHASING_ITEM_DATA_RESPONSE, kItemPackage + "ItemVo">>(
                         "native_itemDataCallback"),
                     native<onItem<EXT_SAMSUNGINAPPPURCHASING_ENTITLEMENT_RESPONSE, kItemPackage + "InboxVo">>(
                         "native_entitlementCallback"),
                     native<onItem<EXT_SAMSUNGINAPPPURCHASING_PURCHASE_FINISHED_RESPONSE, kItemPackage + "PurchaseVo">>(
                         "native_purchaseFinishedCallback")},
         .traces = {{InitStep::MethodMissing, "GetMethodIDs: Java methods not found %s %s"},
                    {InitStep::LookupFailed, kMethodsMissing},
                    {InitStep::NativesRefused, kNativesRefused.text},
                    {InitStep::ExceptionLeft, nullptr}}});
    // Until the start has found the Java object, a forwarded call does nothing.
    const extSamsungInAppPurchasingFunctions table{
        registerCallback,
        unregisterCallback,
        init,
        forward<"extSamsungInAppPurchasingTerminate">,
        always<true>, // IsAvailable
        itemCall<"extSamsungInAppPurchasingGetItemData">,
        itemCall<"extSamsungInAppPurchasingEnumerateEntitlements">,
        itemCall<"extSamsungInAppPurchasingPurchaseItem">,
        forward<"extSamsungInAppPurchasingSetDeveloperState">,
    };
    registerTable(
        funcs,
        {"extSamsungInAppPurchasing", 0xED6A7FBA, EXT_SAMSUNGINAPPPURCHASING_CALLBACK_MAX, "SAMSUNGINAPPPURCHASING"},
        table, nullptr, nullptr);
}
