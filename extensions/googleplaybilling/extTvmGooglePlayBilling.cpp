/*
 * Carries a game's billing requests to a Java class and that class's reports back to the game's
 * callbacks. RegisterExt gives the host a table of functions, most of them passed straight on to
 * Java, and names the natives through which Java answers. A handler with data builds its response
 * in an Answer, reading purchases and items through a RecordReader, and sends it under its
 * notification number.
 */
#include "extensions/googleplaybilling/extTvmGooglePlayBilling.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include "extensions/glue/java/RecordReader.h"

using namespace tessarine::extensions;

namespace {

using Purchase = extTvmGooglePlayBillingPurchase;
using Item = extTvmGooglePlayBillingItemInfo;
using Status = extTvmGooglePlayBillingResult;

// With 32-bit pointers, nine members of four bytes make 36 and seven make 28, so a member added to
// either struct needs its number changed here.
static_assert(has32BitSize<Purchase>(36) && has32BitSize<Item>(28));

// The names use JNI's form, with slashes between packages and a dollar sign before a nested class.
// They serve both for looking up the classes and, through Object, as parameter types of the
// natives.
constexpr Name kClass = "com/ideaworks3d/marmalade/extTvmGooglePlayBilling/extTvmGooglePlayBilling";
constexpr Name kPurchaseClass = kClass + "$S3eBillingPurchase";
constexpr Name kItemClass = kClass + "$S3eBillingItemInfo";

// The member's type picks the Java type that is looked up: m_PurchaseTime is a uint32 and so needs
// a long, m_PurchaseState an int, and the others a String. Changing a member's type therefore
// changes which Java field is found.
constexpr Field<Purchase> kPurchaseFields[] = {{"m_OrderID", &Purchase::m_OrderID},
                                               {"m_PackageID", &Purchase::m_PackageID},
                                               {"m_ProductId", &Purchase::m_ProductId},
                                               {"m_PurchaseTime", &Purchase::m_PurchaseTime},
                                               {"m_PurchaseState", &Purchase::m_PurchaseState},
                                               {"m_PurchaseToken", &Purchase::m_PurchaseToken},
                                               {"m_DeveloperPayload", &Purchase::m_DeveloperPayload},
                                               {"m_JSON", &Purchase::m_JSON},
                                               {"m_Signature", &Purchase::m_Signature}};

// Each of these is a String in Java, the price in micros included.
constexpr Field<Item> kItemFields[] = {{"m_ProductID", &Item::m_ProductID},
                                       {"m_Type", &Item::m_Type},
                                       {"m_Price", &Item::m_Price},
                                       {"m_Title", &Item::m_Title},
                                       {"m_Description", &Item::m_Description},
                                       {"m_PriceAmountMicros", &Item::m_PriceAmountMicros},
                                       {"m_PriceCurrencyCode", &Item::m_PriceCurrencyCode}};

// The Java method is called as one that returns an int, while the slot returns nothing, so the
// result is dropped here.
void start(const char* publicKey) {
    callJava<"extTvmGooglePlayBillingStart", int>(publicKey);
}

// Joins each array with its count, so that the four arguments of the slot become two for Java.
void requestProductInformation(const char** products, int productCount, const char** subscriptions,
                               int subscriptionCount) {
    callJava<"extTvmGooglePlayBillingRequestProductInformation">(TextList{products, productCount},
                                                                 TextList{subscriptions, subscriptionCount});
}

// The notification is a template argument because a native's entry point captures nothing and has
// no other way to know it. Setup and consumption share this handler, as their responses are the
// same type.
template <extTvmGooglePlayBillingCallback notification>
void onStatus(Jni jni, Status status, jstring error) {
    Answer answer(jni);
    answer.sendRecord(notification, extTvmGooglePlayBillingSetupFinishedResponse{answer.text(error), status});
}

// A null purchase gives null details, so a report may carry only its status and message.
void onPurchase(Jni jni, Status status, jstring error, Object<kPurchaseClass> purchase) {
    Answer answer(jni);
    Purchase* details = RecordReader<Purchase>(answer, kPurchaseClass.text, kPurchaseFields).readOne(purchase);
    answer.sendRecord(EXT_TVMGOOGLEPLAYBILLING_PURCHASE_CALLBACK,
                      extTvmGooglePlayBillingPurchaseResponse{answer.text(error), status, details});
}

// The count and the list come from the same array. An empty one gives 0 and a null list.
void onProducts(Jni jni, Status status, jstring error, Array<Object<kItemClass>> products) {
    Answer answer(jni);
    Item* list = RecordReader<Item>(answer, kItemClass.text, kItemFields).readAll(products);
    answer.sendRecord(EXT_TVMGOOGLEPLAYBILLING_LIST_PRODUCTS_CALLBACK,
                      extTvmGooglePlayBillingSkuResponse{answer.text(error), status, jni.length(products), list});
}

// Uses the field table of onPurchase, so a restored purchase is filled in just like a new one.
void onRestore(Jni jni, Status status, jstring error, Array<Object<kPurchaseClass>> purchases) {
    Answer answer(jni);
    Purchase* list = RecordReader<Purchase>(answer, kPurchaseClass.text, kPurchaseFields).readAll(purchases);
    answer.sendRecord(EXT_TVMGOOGLEPLAYBILLING_RESTORE_CALLBACK,
                      extTvmGooglePlayBillingRestoreResponse{answer.text(error), status, jni.length(purchases), list});
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // The slots are filled by position. Two of the same type, such as stop and restore, could be
    // swapped without an error from the compiler.
    const extTvmGooglePlayBillingFunctions table{
        registerCallback,
        unregisterCallback,
        start,
        forward<"extTvmGooglePlayBillingStop">,
        forward<"extTvmGooglePlayBillingIsSupported">,
        forward<"extTvmGooglePlayBillingRequestPurchase">,
        requestProductInformation,
        forward<"extTvmGooglePlayBillingRestoreTransactions">,
        forward<"extTvmGooglePlayBillingConsumeItem">,
    };
    // These natives do not ask whether a callback is registered, so each report is built and
    // queued regardless. Their names must match the native methods of the Java class, and each
    // handler's parameters must match the Java declaration.
    registerBridge(
        funcs, {"extTvmGooglePlayBilling", 0x15BF113A, EXT_TVMGOOGLEPLAYBILLING_CALLBACK_MAX, "TVMGOOGLEPLAYBILLING"},
        table,
        {.javaClass = kClass.text,
         .instanceField = "m_Activity",
         .natives = {native<onStatus<EXT_TVMGOOGLEPLAYBILLING_SETUP_FINISHED_CALLBACK>>(
                         "native_SETUP_FINISHED_CALLBACK"),
                     native<sendNothing<EXT_TVMGOOGLEPLAYBILLING_SERVICE_DISCONNECTED_CALLBACK>>(
                         "native_SERVICE_DISCONNECTED_CALLBACK"),
                     native<onPurchase>("native_PURCHASE_CALLBACK"),
                     native<onProducts>("native_LIST_PRODUCTS_CALLBACK"), native<onRestore>("native_RESTORE_CALLBACK"),
                     native<onStatus<EXT_TVMGOOGLEPLAYBILLING_CONSUME_CALLBACK>>("native_CONSUME_CALLBACK")},
         .traces = {{InitStep::NativesRefused, "TVMGOOGLEPLAYBILLING RegisterNatives failed error:%d"},
                    {InitStep::Succeeded, "TVMGOOGLEPLAYBILLING init success"},
                    {InitStep::ExceptionLeft, "extTvmGooglePlayBilling: One or more java methods could not be found",
                     "extTvmGooglePlayBilling"}}});
}
