#include "extensions/appirater/extAndroidAppirater.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"

using namespace tessarine::extensions;

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extAndroidAppiraterFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"AppiraterInit">,
        forward<"AppiraterEventOccured">,
    };
    registerBridge(
        funcs, {"extAndroidAppirater", 0xF598D199, EXT_ANDROIDAPPIRATER_CALLBACK_MAX, "ANDROIDAPPIRATER"}, table,
        {.javaClass = "extAndroidAppirater",
         .natives = {native<sendValue<EXT_ANDROIDAPPIRATER_BUTTON_CLICK, jint>>("native_onButtonClickCallback")},
         .traces = {{InitStep::Succeeded, "ANDROIDAPPIRATER init success"}}});
}
