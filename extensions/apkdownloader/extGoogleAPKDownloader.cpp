#include "extensions/apkdownloader/extGoogleAPKDownloader.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extGoogleAPKDownloaderFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extGoogleAPKDownloaderInitialize">,
        forward<"extGoogleAPKDownloaderCancelDownload">,
    };
    registerBridge(
        funcs, {"extGoogleAPKDownloader", 0xFABC8138, EXT_GOOGLEAPKDOWNLOADER_CALLBACK_MAX, "GOOGLEAPKDOWNLOADER"},
        table,
        {.javaClass = "com/zazidezadaz/extGoogleAPKDownloader/extGoogleAPKDownloader",
         .instanceField = "m_Activity",
         .natives = {native<sendValue<EXTGOOGLEAPKDOWNLOADER_RESPONSE, jint>>("native_onResponseCallback"),
                     native<sendValue<EXTGOOGLEAPKDOWNLOADER_DOWNLOAD_UPDATE, jfloat>>("native_onDownloadUpdate"),
                     native<sendText<EXTGOOGLEAPKDOWNLOADER_DOWNLOAD_COMPLETE>>("native_onDownloadCompleteCallback")},
         .traces = {{InitStep::Succeeded, "GOOGLEAPKDOWNLOADER init success"}}});
}
