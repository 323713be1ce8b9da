#pragma once

// Fetches a game's expansion file from Google Play.

#include "extensions/glue/s3eTypes.h"

/// They come with an `int32`, a `float` and the file's path.
enum extGoogleAPKDownloaderCallback : int32 {
    EXTGOOGLEAPKDOWNLOADER_RESPONSE = 0,
    EXTGOOGLEAPKDOWNLOADER_DOWNLOAD_UPDATE = 1,
    EXTGOOGLEAPKDOWNLOADER_DOWNLOAD_COMPLETE = 2,
    EXT_GOOGLEAPKDOWNLOADER_CALLBACK_MAX = 3
};

/// The slots, in the order in which the host gets them.
struct extGoogleAPKDownloaderFunctions {
    s3eResult (*extGoogleAPKDownloaderRegister)(extGoogleAPKDownloaderCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extGoogleAPKDownloaderUnRegister)(extGoogleAPKDownloaderCallback cbid, s3eCallback fn);
    void (*extGoogleAPKDownloaderInitialize)(int versionCode, int packSize, bool allowCellular);
    void (*extGoogleAPKDownloaderCancelDownload)();
};
