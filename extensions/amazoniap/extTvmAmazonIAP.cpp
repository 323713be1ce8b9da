#include "extensions/amazoniap/extTvmAmazonIAP.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include "extensions/glue/java/RecordReader.h"

using namespace tessarine::extensions;

namespace {

constexpr Name kProductClass = "amazoninappbilling/TvmAmazonPurchasingListener$TvmProductData";

struct Product {
    char* sku;
    char* price;
    char* description;
    char* title;
};

constexpr Field<Product> kProductFields[] = {{"sku", &Product::sku},
                                             {"price", &Product::price},
                                             {"desription", &Product::description},
                                             {"title", &Product::title}};

void requestProductData(const char** skus, int count) {
    callJava<"extTvmAmazonIAPRequestProductData">(TextList{skus, count}, std::max(count, 0));
}

void onSuccess(Jni jni, jstring response) {
    Answer answer(jni);
    const char* text = answer.text(response);
    trace("extTvmAmazonIAPAppPurchaseSuccessCallback:%s", printable(text));
    answer.onRelease([text] { trace("TVMAMAZONIAP extTvmAmazonIAPReleaseStringCallback:%s", printable(text)); });
    answer.sendText(EXT_TVMAMAZONIAP_CALLBACK_PURCHASESUCCESSFUL, text);
}

void onFailure(Jni jni, jstring product, extTvmAmazonIAPErrorStatus status) {
    Answer answer(jni);
    const char* id = answer.text(product);
    trace("TVMAMAZONIAP extTvmAmazonIAPAppPurchaseFailCallback:%s error%d", printable(id), status);
    answer.onRelease([id] { trace("TVMAMAZONIAP extTvmAmazonIAPErrorDataCallback:%s", printable(id)); });
    answer.sendRecord(EXT_TVMAMAZONIAP_CALLBACK_PURCHASEFAIL, extTvmAmazonIAPErrorData{id, status});
}

void onProductData(Jni jni, Array<Object<kProductClass>> products, jint count) {
    count = std::clamp(count, 0, jni.length(products));
    Answer answer(jni);
    const extTvmAmazonIAPProductData data{count, answer.make<char*>(count), answer.make<char*>(count),
                                          answer.make<char*>(count), answer.make<char*>(count)};
    const RecordReader<Product> reader(answer, kProductClass.text, kProductFields);
    for (int index = 0; index < count; ++index) {
        const Product product = reader.read(jni.element(products, index));
        data.skus[index] = product.sku;
        data.prices[index] = product.price;
        data.desription[index] = product.description;
        data.title[index] = product.title;
    }
    trace("TVMAMAZONIAP extTvmAmazonIAPAppProductDataCallback:dataNum - %d", count);
    answer.onRelease([count] { trace("TVMAMAZONIAP extTvmAmazonIAPAppProductDataCallbackRelease:%d", count); });
    answer.sendRecord(EXT_TVMAMAZONIAP_CALLBACK_PRODUCT_DATA_CALLBACK, data);
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extTvmAmazonIAPFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extTvmAmazonIAPRequestPayment">,
        requestProductData,
    };
    registerBridge(funcs, {"extTvmAmazonIAP", 0x85A445C6, EXT_TVMAMAZONIAP_CALLBACK_MAX, "TVMAMAZONIAP"}, table,
                   {.javaClass = "com/ideaworks3d/marmalade/extTvmAmazonIAP/extTvmAmazonIAP",
                    .instanceField = "m_Activity",
                    .natives = {nativeIfRegistered<EXT_TVMAMAZONIAP_CALLBACK_PURCHASESUCCESSFUL, onSuccess>(
                                    "extTvmAmazonIAPAppPurchaseSuccessCallback"),
                                nativeIfRegistered<EXT_TVMAMAZONIAP_CALLBACK_PURCHASEFAIL, onFailure>(
                                    "extTvmAmazonIAPAppPurchaseFailCallback"),
                                nativeIfRegistered<EXT_TVMAMAZONIAP_CALLBACK_PRODUCT_DATA_CALLBACK, onProductData>(
                                    "extTvmAmazonIAPAppProductDataCallback")},
                    .traces = {{InitStep::Begun, "TVMAMAZONIAP init start"},
                               {InitStep::NativesRefused, "TVMAMAZONIAP RegisterNatives failed error:%d"},
                               {InitStep::Succeeded, "TVMAMAZONIAP init success"}},
                    .terminate = releaseInstance});
}
