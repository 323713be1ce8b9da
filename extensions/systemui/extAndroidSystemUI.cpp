/*
 * Registers a table whose one slot forwards the flag and its on or off state to Java; Java gets no
 * native methods to call back.
 */
#include "extensions/systemui/extAndroidSystemUI.h"

#include "extensions/glue/java/Calls.h"

using namespace tessarine::extensions;

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extAndroidSystemUIFunctions table{forward<"extAndroidSystemUISetVisibility">};
    registerBridge(
        funcs, {.name = "extAndroidSystemUI", .channel = "ANDROIDSYSTEMUI"}, table,
        {.javaClass = "extAndroidSystemUI", .traces = {{InitStep::Succeeded, "ANDROIDSYSTEMUI init success"}}});
}
