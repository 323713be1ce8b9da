#pragma once

// In-app purchases in Amazon's store.

#include "extensions/glue/s3eTypes.h"

/// A success comes with a text, and the others with their records.
enum extTvmAmazonIAPCallback : int32 {
    EXT_TVMAMAZONIAP_CALLBACK_PURCHASESUCCESSFUL = 0,
    EXT_TVMAMAZONIAP_CALLBACK_PURCHASEFAIL = 1,
    EXT_TVMAMAZONIAP_CALLBACK_PRODUCT_DATA_CALLBACK = 2,
    EXT_TVMAMAZONIAP_CALLBACK_MAX = 3
};

enum extTvmAmazonIAPErrorStatus : int32 {
    EXT_TVMAMAZONIAP_NO_ERROR = 0,
    EXT_TVMAMAZONIAP_INVALID_SKU = 1,
    EXT_TVMAMAZONIAP_CANCELED = 2
};

struct extTvmAmazonIAPErrorData {
    const char* id;
    extTvmAmazonIAPErrorStatus errorStatus;
};

/// Each array has an element for each product.
struct extTvmAmazonIAPProductData {
    int32 num;
    char** skus;
    char** prices;
    char** desription;
    char** title;
};

/// The slots, in the order in which the host gets them.
struct extTvmAmazonIAPFunctions {
    s3eResult (*extTvmAmazonIAPRegister)(extTvmAmazonIAPCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extTvmAmazonIAPUnRegister)(extTvmAmazonIAPCallback cbid, s3eCallback fn);
    void (*extTvmAmazonIAPRequestPayment)(const char* purchaseID);
    void (*extTvmAmazonIAPRequestProductData)(const char** skus, int skusNum);
};
